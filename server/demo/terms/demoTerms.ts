/*
 * Defines how invented insurance terms are written down and derives their structured parameters.
 * Each provision pairs its sentence with an optional meaning, so text and parameters come from one
 * source. `parametersOf` collects the meanings and attaches the sentence and page to each, while
 * `pageText` joins the sentences into the page itself. A quotation is therefore found word for
 * word in the page text.
 */
import type { DaneParametrow, WierszTabeliOwu, WpisPolaOwu, ZakresOwu } from '@/core/records/terms'

type Tables = 'operacjeTabela' | 'powazneZachorowania' | 'zlamaniaTabela' | 'uszczerbekTabela'

/** What a provision says in the words of the library. */
interface Meaning extends Partial<Record<Tables, WierszTabeliOwu>> {
  zakresy?: ZakresOwu[]
  /** Common to all claims. */
  wspolne?: Record<string, WpisPolaOwu>
  /** Of life and health. */
  pola?: Record<string, WpisPolaOwu>
  /**
   * The category of the exclusion; its description is taken from the provision's own sentence.
   */
  wylaczenie?: string
}

/**
 * Without a meaning, as with a heading, the text appears on the page but yields no parameters.
 */
export type Provision = readonly [text: string, meaning?: Meaning]

/** An invented product of an invented insurer. */
export interface DemoTerms {
  id: string
  company: string
  name: string
  symbol: string
  segment: string
  grupowy?: boolean
  warianty?: string[]
  /** Its parameters wait for a person. */
  isUnchecked?: boolean
  /** The first days of its versions, the newest last. */
  versions: readonly string[]
  pages: readonly (readonly Provision[])[]
}

/**
 * The type does not exist at run time, so the names are repeated here. A table added to `Tables`
 * but not to this list would compile and be left out of the parameters.
 */
const tableNames: readonly Tables[] = ['operacjeTabela', 'powazneZachorowania', 'zlamaniaTabela', 'uszczerbekTabela']

/** The parameters that a reader would find in the text, each with its quotation. */
export function parametersOf({ name, symbol, versions, warianty = [], pages }: DemoTerms): DaneParametrow {
  // Flattens the pages while keeping the number of each, counted from 1. A missing meaning becomes
  // an empty object, so the code below can read its fields directly.
  const provisions = pages.flatMap((page, index) =>
    page.map(([cytat, says = {}]) => ({ says, quoted: { cytat, strona: index + 1 } })),
  )
  // Groups entries by field name. When two provisions speak of the same field, both are kept in
  // `wpisy` in the order of the text.
  const fields = (part: 'wspolne' | 'pola') => {
    const found: Record<string, { wpisy: WpisPolaOwu[] }> = {}
    for (const { says, quoted } of provisions)
      for (const [field, entry] of Object.entries(says[part] ?? {}))
        (found[field] ??= { wpisy: [] }).wpisy.push({ ...entry, ...quoted })
    return found
  }
  // Each table holds one row per provision that mentions it, and an empty list if none does.
  const tables = tableNames.map((table) => [
    table,
    provisions.flatMap(({ says, quoted }) => (says[table] ? [{ ...says[table], ...quoted }] : [])),
  ])
  // `quoted` is spread last throughout, so the quotation and page win over equally named fields of
  // a meaning. The version date is that of the newest version.
  return {
    nazwaZDokumentu: name,
    wersjaOwu: { kod: symbol, dataOd: versions.at(-1) },
    warianty,
    naglowek: { warianty },
    wspolne: fields('wspolne'),
    zycieZdrowie: { pola: fields('pola'), ...Object.fromEntries(tables) },
    zakresy: provisions.flatMap(({ says, quoted }) => (says.zakresy ?? []).map((scope) => ({ ...scope, ...quoted }))),
    wylaczenia: provisions.flatMap(({ says, quoted }) =>
      says.wylaczenie ? [{ kategoria: says.wylaczenie, opis: quoted.cytat, ...quoted }] : [],
    ),
  }
}

/**
 * Provisions are separated by a single line break, which `writePdf` relies on when it spaces them
 * out.
 */
export function pageText(page: readonly Provision[]): string {
  return page.map(([text]) => text).join('\n')
}

/** How claims are reported, which the invented insurers word alike. */
export function reporting(days: number, contact: string): Provision[] {
  return [
    ['ZGŁOSZENIE ROSZCZENIA'],
    [
      `Zdarzenie należy zgłosić niezwłocznie, nie później niż w ciągu ${days} dni od jego zajścia lub od wyjścia ze szpitala.`,
      { wspolne: { terminZgloszeniaSzkody: { liczba: days, jednostka: 'dni', wartosc: `${days} dni` } } },
    ],
    [
      `Roszczenie można zgłosić telefonicznie, na stronie internetowej albo u agenta. Likwidacja szkód: ${contact}.`,
      {
        wspolne: {
          sposobZgloszenia: { wartosc: 'telefon, strona internetowa, agent' },
          kontaktLikwidacja: { wartosc: contact },
        },
      },
    ],
    [
      'Ubezpieczony ma obowiązek niezwłocznie poddać się leczeniu i zachować całą dokumentację medyczną.',
      { wspolne: { obowiazkiPoZdarzeniu: { wartosc: 'leczenie bez zwłoki, zachowanie dokumentacji' } } },
    ],
    [
      'Jeżeli zgłoszenie było spóźnione z winy umyślnej lub rażącego niedbalstwa, świadczenie może zostać odpowiednio zmniejszone.',
      { wspolne: { skutekNiedopelnieniaObowiazkow: { wartosc: 'świadczenie może zostać zmniejszone' } } },
    ],
    [
      'Do wypłaty potrzebne są: wniosek, dokument tożsamości oraz karta informacyjna z leczenia albo odpis aktu stanu cywilnego.',
      {
        wspolne: { dokumentyDoWyplaty: { wartosc: 'wniosek, dokument tożsamości, karta informacyjna lub odpis aktu' } },
      },
    ],
    [
      'Na reklamację odpowiadamy w ciągu 30 dni od jej otrzymania.',
      { wspolne: { trybReklamacji: { liczba: 30, jednostka: 'dni' } } },
    ],
  ]
}
