// Finds the text keys in source code. It can, because keys are always literals.

type Texts = Record<string, string>

const matches = (source: string, pattern: RegExp) => [...source.matchAll(pattern)]

/** The literals that the first argument of each call of that function can be: `'key'` or `test ? 'one' : 'other'`. */
function keysGivenTo(name: string, source: string): string[] {
  const calls = matches(source, new RegExp(`(?<![\\w.])${name}\\(\\s*([^,()]*)`, 'g'))
  return calls.flatMap(([, argument]) =>
    matches(argument, /(?:^|[?:]\s*)'([\w.-]+)'(?!\s*[=!?])/g).map(([, key]) => key),
  )
}

/** Each lookup function of the file, with the prefixes it is bound to. */
function lookupsOf(source: string): Map<string, string[]> {
  const lookups = new Map([['translate', ['']]])
  const bindings = [
    ...matches(source, /\{[^{}]*?\bt\b(?:: (\w+))?[^{}]*\} = useText\((?:'([\w.]+)')?\)/g),
    ...matches(source, /const (\w+) = section\('([\w.]+)'\)/g),
  ]
  for (const [, name = 't', section] of bindings) {
    lookups.set(name, [...(lookups.get(name) ?? []), section ? `${section}.` : ''])
  }
  return lookups
}

export function missingKeys(source: string, texts: Texts): string[] {
  const missing = new Set<string>()
  const relativeKeys = new Set<string>()
  for (const [name, prefixes] of lookupsOf(source)) {
    for (const key of keysGivenTo(name, source)) {
      relativeKeys.add(key)
      if (!prefixes.some((prefix) => prefix + key in texts)) missing.add(prefixes[0] + key)
    }
  }

  // Keys in tables are known by their namespace.
  const { namespaces, sections } = outlineOf(texts)
  for (const [, key, namespace] of matches(source, /'((\w+)(?:\.\w+)+)'/g)) {
    const isKey = namespaces.has(namespace) && !sections.has(key) && !relativeKeys.has(key)
    if (isKey && !(key in texts)) missing.add(key)
  }
  return [...missing]
}

/** Fields of records that share their name with a namespace: a dotted path into them is no text key. */
const recordFields = ['lifeProfile']

const outlines = new WeakMap<Texts, { namespaces: Set<string>; sections: Set<string> }>()

function outlineOf(texts: Texts) {
  const known = outlines.get(texts)
  if (known) return known

  const keys = Object.keys(texts).map((key) => key.split('.'))
  const outline = {
    namespaces: new Set(keys.map(([namespace]) => namespace).filter((name) => !recordFields.includes(name))),
    sections: new Set(keys.flatMap((segments) => segments.map((_, end) => segments.slice(0, end).join('.')))),
  }
  outlines.set(texts, outline)
  return outline
}
