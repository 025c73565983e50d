// What a needs analysis says. Its document and the client's copy of his data tell the same, always in Polish.
import { dataPl } from '../time/formatDates'
import {
  budzetyApk,
  decyzjeApk,
  etykietyRyzykApk,
  formyRozmowyApk,
  obszaryRyzyk,
  okresyOchronyApk,
  przekazanieApk,
  ryzykaObszaru,
  statusyAgentaApk,
  stanyPrzyszlosciApk,
  sytuacjeZycioweApk,
} from './needsCatalogues'
import { type DokumentApk, ryzykaBezPokrycia } from './needsDocument'

/** Whoever writes it down leaves out what has no value. */
export interface ContentWriter {
  heading(text: string): void
  paragraph(text: string): void
  /**
   * A value may hold a line break, as the one with an expected sum does.
   */
  facts(rows: readonly [label: string, value: string][]): void
  list(items: readonly string[]): void
}

/**
 * A code that the catalogue lacks gives '', which the writer leaves out, instead of the word
 * "undefined".
 */
const labelOf = (catalogue: Record<string, string>, code: string) => catalogue[code] ?? ''

/**
 * Sends the content to `writer` in the order in which it is to be read. Empty values are passed on
 * for the writer to drop, but a heading cannot tell whether anything follows it, so the optional
 * sections are checked here before theirs is written.
 */
export function writeNeeds(writer: ContentWriter, dane: DokumentApk): void {
  const { klient, agent, sytuacja, ryzyka, sumy, rekomendacja, odmowa, przyszlosc } = dane
  writer.heading('Rozmowa')
  writer.facts([
    ['Klient', klient.imieNazwisko],
    ['Data rozmowy', dataPl(dane.dataRozmowy)],
    ['Forma rozmowy', labelOf(formyRozmowyApk, dane.forma)],
  ])
  writer.heading('Agent')
  writer.facts([
    ['Imię i nazwisko', agent.imieNazwisko],
    ['Numer w rejestrze agentów KNF', agent.numerRpu],
    ['Status', labelOf(statusyAgentaApk, agent.status)],
    ['W imieniu towarzystw', agent.towarzystwa],
  ])

  // Either the ticked tags or the description is enough for the heading.
  if (sytuacja.znaczniki.length > 0 || sytuacja.opis) writer.heading('Sytuacja klienta')
  writer.list(sytuacja.znaczniki.map((tag) => labelOf(sytuacjeZycioweApk, tag)))
  writer.paragraph(sytuacja.opis)

  writer.heading('Przed czym klient chce się ubezpieczyć')
  for (const area of obszaryRyzyk) {
    // Filtering the catalogue, and not `ryzyka`, gives its order and passes over keys that it does
    // not know.
    const chosen = ryzykaObszaru(area).filter(([key]) => ryzyka.includes(key))
    if (chosen.length === 0) continue
    // Reached only for an area with a chosen risk, so a sum left in another area is not printed.
    const sum = sumy[area.id]
    writer.facts([[area.nazwa, chosen.map(([, label]) => label).join('; ') + (sum ? `\nOczekiwana suma: ${sum}` : '')]])
  }
  writer.facts([
    ['Na jak długo', labelOf(okresyOchronyApk, dane.okres)],
    ['Budżet', labelOf(budzetyApk, dane.budzet)],
    ['Inne potrzeby', dane.innePotrzeby],
    ['Czego klient nie chce', dane.czegoNieChce],
  ])
  if (odmowa.tak) {
    writer.paragraph(
      'Klient nie chciał podać części informacji i wie, że bez nich nie da się w pełni dopasować ochrony.' +
        (odmowa.czego ? ` Nie podał: ${odmowa.czego}` : ''),
    )
  }
  // An area without an entry gives an empty list and vanishes. A month such as '2027-05' is turned
  // round to '05.2027'; an empty one stays '' and is filtered out together with an empty place, so
  // no stray comma remains.
  const later = obszaryRyzyk.flatMap(({ id, nazwa }) => {
    const need = przyszlosc[id]
    return need
      ? [
          [`${nazwa}: ${stanyPrzyszlosciApk[need.stan]}`, need.kiedy.split('-').reverse().join('.'), need.gdzie]
            .filter(Boolean)
            .join(', '),
        ]
      : []
  })
  if (later.length > 0) {
    writer.heading('Na przyszłość')
    writer.list(later)
  }

  writer.heading('Propozycja i decyzja')
  // What the contract does not cover is listed only once an insurer is named; until then that row
  // gets ''.
  writer.facts([
    ['Towarzystwo', rekomendacja.towarzystwo],
    ['Produkt', rekomendacja.produkt],
    ['Suma', rekomendacja.suma],
    ['Składka', rekomendacja.skladka],
    ['Umowa obejmuje', rekomendacja.obejmuje.map((key) => labelOf(etykietyRyzykApk, key)).join('; ')],
    [
      'Umowa nie obejmuje',
      rekomendacja.towarzystwo &&
        ryzykaBezPokrycia(dane)
          .map((key) => labelOf(etykietyRyzykApk, key))
          .join('; '),
    ],
    ['Główne wyłączenia', rekomendacja.wylaczenia],
    ['Uzasadnienie', justification(dane)],
    ['Rozważone inne rozwiązania', dane.alternatywy],
    ['Decyzja', labelOf(decyzjeApk, dane.decyzja)],
    ['Uwagi klienta', dane.uwagiKlienta],
    ['Dokument przekazany', labelOf(przekazanieApk, dane.przekazanie)],
  ])
}

/**
 * Puts a measured sentence before the agent's own words. It needs a named insurer and at least one
 * chosen need, so "0 z 0" cannot appear.
 */
function justification({ ryzyka, rekomendacja, uzasadnienie }: DokumentApk): string {
  // Counted over the chosen needs, so a covered key that is not among them adds nothing. Two needs
  // with one of them covered give "1 z 2".
  const covered = ryzyka.filter((key) => rekomendacja.obejmuje.includes(key)).length
  const measure =
    rekomendacja.towarzystwo && ryzyka.length > 0
      ? `Proponowana umowa obejmuje ${covered} z ${ryzyka.length} wskazanych potrzeb.`
      : ''
  return [measure, uzasadnienie].filter(Boolean).join(' ')
}
