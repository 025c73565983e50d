import { writeNeeds } from '@/core/needs/needsContent'
import type { WersjaApk } from '@/core/needs/needsDocument'
import { dataPl } from '@/core/time/formatDates'
import { pdfWriter } from './pdfWriter'

/** The approved document as the client gets it, always in Polish. */
export function needsPdf({ dane, wersja, zatwierdzono }: WersjaApk): Promise<Buffer> {
  const { klient, agent, przekazanie } = dane
  const title = 'Analiza potrzeb klienta'
  const pdf = pdfWriter({ Title: title, Author: agent.imieNazwisko })
  pdf.title(title, `Wersja ${wersja}, zatwierdzona ${dataPl(zatwierdzono)}`)
  writeNeeds(pdf, dane)
  // By mail he confirms it with the link that comes with it.
  if (przekazanie === 'papier') pdf.signatures(['Data i podpis agenta', 'Data i podpis klienta'])
  return pdf.finish(`${title}, ${klient.imieNazwisko}, wersja ${wersja}`)
}
