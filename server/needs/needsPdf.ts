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
} from '@/core/needs/needsCatalogues'
import { ryzykaBezPokrycia, type WersjaApk } from '@/core/needs/needsDocument'
import { dataPl } from '@/core/time/formatDates'
import { pdfWriter } from './pdfWriter'

const labelOf = (catalogue: Record<string, string>, code: string) => catalogue[code] ?? ''

/** The approved document as the client gets it, always in Polish. */
export function needsPdf({ dane, wersja, zatwierdzono }: WersjaApk): Promise<Buffer> {
  const { klient, agent, sytuacja, ryzyka, sumy, rekomendacja, odmowa, przyszlosc } = dane
  const title = 'Analiza potrzeb klienta'
  const pdf = pdfWriter({ Title: title, Author: agent.imieNazwisko })
  pdf.title(title, `Wersja ${wersja}, zatwierdzona ${dataPl(zatwierdzono)}`)

  pdf.heading('Rozmowa')
  pdf.facts([
    ['Klient', klient.imieNazwisko],
    ['Data rozmowy', dataPl(dane.dataRozmowy)],
    ['Forma rozmowy', labelOf(formyRozmowyApk, dane.forma)],
  ])
  pdf.heading('Agent')
  pdf.facts([
    ['Imię i nazwisko', agent.imieNazwisko],
    ['Numer w rejestrze agentów KNF', agent.numerRpu],
    ['Status', labelOf(statusyAgentaApk, agent.status)],
    ['W imieniu towarzystw', agent.towarzystwa],
  ])

  if (sytuacja.znaczniki.length > 0 || sytuacja.opis) pdf.heading('Sytuacja klienta')
  pdf.list(sytuacja.znaczniki.map((tag) => labelOf(sytuacjeZycioweApk, tag)))
  pdf.paragraph(sytuacja.opis)

  pdf.heading('Przed czym klient chce się ubezpieczyć')
  for (const area of obszaryRyzyk) {
    const chosen = ryzykaObszaru(area).filter(([key]) => ryzyka.includes(key))
    if (chosen.length === 0) continue
    const sum = sumy[area.id]
    pdf.facts([[area.nazwa, chosen.map(([, label]) => label).join('; ') + (sum ? `\nOczekiwana suma: ${sum}` : '')]])
  }
  pdf.facts([
    ['Na jak długo', labelOf(okresyOchronyApk, dane.okres)],
    ['Budżet', labelOf(budzetyApk, dane.budzet)],
    ['Inne potrzeby', dane.innePotrzeby],
    ['Czego klient nie chce', dane.czegoNieChce],
  ])
  if (odmowa.tak) {
    pdf.paragraph(
      'Klient nie chciał podać części informacji i wie, że bez nich nie da się w pełni dopasować ochrony.' +
        (odmowa.czego ? ` Nie podał: ${odmowa.czego}` : ''),
    )
  }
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
    pdf.heading('Na przyszłość')
    pdf.list(later)
  }

  pdf.heading('Propozycja i decyzja')
  pdf.facts([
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
  // By mail he confirms it with the link that comes with it.
  if (dane.przekazanie === 'papier') pdf.signatures(['Data i podpis agenta', 'Data i podpis klienta'])
  return pdf.finish(`${title}, ${klient.imieNazwisko}, wersja ${wersja}`)
}

function justification({ ryzyka, rekomendacja, uzasadnienie }: WersjaApk['dane']): string {
  const covered = ryzyka.filter((key) => rekomendacja.obejmuje.includes(key)).length
  const measure =
    rekomendacja.towarzystwo && ryzyka.length > 0
      ? `Proponowana umowa obejmuje ${covered} z ${ryzyka.length} wskazanych potrzeb.`
      : ''
  return [measure, uzasadnienie].filter(Boolean).join(' ')
}
