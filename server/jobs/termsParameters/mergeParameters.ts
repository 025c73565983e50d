// Keeps of a model's answers what the terms bear out, in the form of the library.
import { foldAccents, normalizujTekstOwu } from '@/core/texts/foldText'
import type { DaneParametrow, FragmentOwu, PoleOwu, PolaOwu, WpisPolaOwu } from '@/core/records/terms'

type Said = Record<string, unknown>

const isObject = (value: unknown): value is Said => typeof value === 'object' && value !== null && !Array.isArray(value)
const objectsIn = (value: unknown): Said[] => (Array.isArray(value) ? value.filter(isObject) : [])

const blocks = ['zycieZdrowie', 'majatek', 'komunikacja', 'podroz'] as const
const numberFields = new Set(
  'liczba procent procentOd procentDo procentSumy kwota karencjaDni okresPrzezyciaDni'.split(' '),
)
const shortestQuote = 8

/** Finds the page on which a quotation stands, whatever page the model has named; undefined when it is invented. */
function pageFinder(chunks: readonly FragmentOwu[]) {
  const pages = new Map<number, string>()
  for (const { pageNumber, norm } of chunks) pages.set(pageNumber, `${pages.get(pageNumber) ?? ''} ${norm ?? ''}`)
  return (quote: unknown) => {
    const wanted = normalizujTekstOwu(quote)
    if (wanted.length < shortestQuote) return undefined
    const whole = [...pages].find(([, text]) => text.includes(wanted))
    return (whole ?? [...pages].find(([page, text]) => goesOver(wanted, text, pages.get(page + 1))))?.[0]
  }
}

/** Footnotes and headings stand where a page ends and the next one begins. */
const edgeOfPage = 800

function goesOver(wanted: string, page: string, next = ''): boolean {
  const [end, start] = [page.slice(-edgeOfPage), next.slice(0, edgeOfPage)]
  const words = wanted.split(' ')
  return words.some(
    (_, index) =>
      index > 0 && end.includes(words.slice(0, index).join(' ')) && start.includes(words.slice(index).join(' ')),
  )
}

/** Texts and numbers only; an empty value says nothing. */
function plainFields(said: Said): Said {
  const fields = Object.entries(said).flatMap(([name, value]): [string, unknown][] => {
    if (numberFields.has(name)) {
      const amount = typeof value === 'string' && value.trim() ? Number(value.replace(',', '.')) : value
      return typeof amount === 'number' && Number.isFinite(amount) ? [[name, amount]] : []
    }
    if (typeof value === 'number') return [[name, String(value)]]
    return typeof value === 'string' && value.trim() ? [[name, value.trim()]] : []
  })
  return Object.fromEntries(fields)
}

const daysIn: [RegExp, number][] = [
  [/^godz/, 1 / 24],
  [/^tyg/, 7],
  [/^(?:mies|msc)/, 30],
]

/** The deadline for reporting is reckoned in days. */
export function inDays(entry: WpisPolaOwu): WpisPolaOwu {
  const unit = foldAccents(entry.jednostka ?? '').trim()
  const days = daysIn.find(([pattern]) => pattern.test(unit))?.[1]
  return days && entry.liczba ? { ...entry, liczba: Math.ceil(entry.liczba * days), jednostka: 'dni' } : entry
}

export function mergeParameters(answers: readonly unknown[], chunks: readonly FragmentOwu[]): DaneParametrow {
  const pageOf = pageFinder(chunks)
  const said = answers.filter(isObject)
  const firstText = (read: (answer: Said) => unknown) =>
    String(said.map(read).find((value) => typeof value === 'string' && value.trim()) ?? '')

  const quoted = (entries: unknown) =>
    objectsIn(entries).flatMap((entry) => {
      const strona = pageOf(entry.cytat)
      return strona === undefined
        ? []
        : [{ ...plainFields(entry), ...(strona > 0 ? { strona } : { strona: undefined }) }]
    })
  const rows = (read: (answer: Said) => unknown) => said.flatMap((answer) => quoted(read(answer)))

  function fieldMap(read: (answer: Said) => unknown): PolaOwu {
    const fields: Record<string, PoleOwu & { wpisy: WpisPolaOwu[] }> = {}
    for (const map of said.map(read).filter(isObject)) {
      for (const [name, field] of Object.entries(map)) {
        const entries: WpisPolaOwu[] = isObject(field) ? quoted(field.wpisy) : []
        if (entries.length > 0) (fields[name] ??= { wpisy: [] }).wpisy.push(...entries)
      }
    }
    return fields
  }

  const version = (name: string) => firstText(({ wersjaOwu }) => isObject(wersjaOwu) && wersjaOwu[name])
  const variants = said.flatMap(({ warianty }) => (Array.isArray(warianty) ? warianty : []))
  const warianty = [...new Set(variants.filter((name) => typeof name === 'string' && name.trim()))] as string[]
  const wspolne = fieldMap((answer) => answer.wspolne)
  const reporting = wspolne.terminZgloszeniaSzkody
  if (reporting) reporting.wpisy = reporting.wpisy?.map(inDays)

  const covered = blocks.flatMap((name) => {
    const parts = said.map((answer) => answer[name]).filter(isObject)
    const tables = [...new Set(parts.flatMap((part) => Object.keys(part)))].filter((table) => table !== 'pola')
    const block = {
      pola: fieldMap((answer) => isObject(answer[name]) && answer[name].pola),
      ...Object.fromEntries(
        tables.map((table) => [table, rows((answer) => isObject(answer[name]) && answer[name][table])]),
      ),
    }
    const isEmpty = Object.values(block).every((part) => Object.keys(part).length === 0)
    return isEmpty ? [] : [[name, block]]
  })

  return {
    nazwaZDokumentu: firstText((answer) => answer.nazwaZDokumentu),
    wersjaOwu: { kod: version('kod'), dataOd: version('dataOd'), uchwala: version('uchwala') },
    warianty,
    naglowek: { warianty },
    uwagi: firstText((answer) => answer.uwagi),
    wspolne,
    ...Object.fromEntries(covered),
    zakresy: rows((answer) => answer.zakresy).filter((scope) => 'kod' in scope) as unknown as DaneParametrow['zakresy'],
    wylaczenia: rows((answer) => answer.wylaczenia),
  }
}
