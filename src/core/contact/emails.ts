const longestEmail = 120
/** Longer than any address with its owner's name. */
const longestWritten = 1000

/** The form in which e-mails are stored as keys and compared. A Turkish keyboard begins "ipek@…" with an "İ". */
export function toLowerTrimmed(value: unknown): string {
  const text = value ? String(value).toLowerCase().trim() : ''
  // Asked of every client in every list, where looking first is half the price.
  return text.includes('\u0307') ? text.replaceAll('i\u0307', 'i') : text
}

export function poprawnyEmail(email: string | null | undefined): boolean {
  return !!email && email.length <= longestEmail && /^[^\s@]+@[^\s@]+\.[^\s@]{2,}$/.test(email)
}

/** Characters that nobody sees, and that mail programs drop. */
const withoutInvisible = (written: unknown) =>
  String(written ?? '')
    .slice(0, longestWritten)
    .replace(/\p{Cf}/gu, '')

/**
 * The address to which a mail program would write, and by which we know who has left or refused. Empty for anything but
 * one address. Accounts are compared by `toLowerTrimmed`.
 */
export function readAddress(written: unknown): string {
  const text = withoutInvisible(written)
  const plain = (/<([^<>]*)>/.exec(text)?.[1] ?? text)
    .trim()
    .replace(/^mailto:/i, '')
    .replace(/(@[^?]*)\?.*$/, '$1')
    .replace(/\.+$/, '')
  const [, name = '', domain = ''] = /^([^@]+)@([^@/\\?#%]+)$/.exec(toLowerTrimmed(plain)) ?? []
  if (!domain) return ''
  const address = `${name}@${hostOf(domain)}`
  return poprawnyEmail(address) && !/[,;:<>"()]/.test(address) ? address : ''
}

function hostOf(domain: string): string {
  try {
    return new URL(`http://${domain}`).host
  } catch {
    return ''
  }
}

/** All that a stored field holds: a card may have two. */
export function addressesIn(written: unknown): string[] {
  const parts = withoutInvisible(written)
    .split(/[\s,;|:<>()"]+/)
    .flatMap((part) => (part.split('@').length > 2 ? part.split('/') : part))
  return [...new Set(parts.map(readAddress))].filter(Boolean)
}

/** Where a letter to a client goes; empty where his card holds no address. */
export function firstAddress(written: unknown): string {
  return addressesIn(written)[0] ?? ''
}

/**
 * Whether one of two addresses is the other with a slip: a letter that is wrong, missing or too many, or two that have
 * changed places. "jan2@…" and "jan.nowak@…" are addresses that somebody may really have beside "jan1@…" and "jannowak@…".
 */
export function areSlipsApart(one: string, other: string): boolean {
  const [[name, domain], [otherName, otherDomain]] = [one, other].map((address) => address.split('@'))
  if (domain !== otherDomain || name === otherName) return false
  let start = 0
  while (start < name.length && name[start] === otherName[start]) start++
  let end = 0
  while (end < Math.min(name.length, otherName.length) - start && name.at(-1 - end) === otherName.at(-1 - end)) end++
  const [rest, otherRest] = [name, otherName].map((text) => text.slice(start, text.length - end))
  // Of a couple, "a.nowak@…" and "j.nowak@…" are two people.
  if (start === 0 || !/^\p{L}+$/u.test(rest + otherRest)) return false
  return (
    Math.max(rest.length, otherRest.length) === 1 || (rest.length === 2 && rest === [...otherRest].reverse().join(''))
  )
}

/** A contact's key in the profile's `aliases`. A dot would split the field path. */
export function contactAliasKey(email: string | null | undefined): string {
  return toLowerTrimmed(email).replaceAll('.', '_')
}
