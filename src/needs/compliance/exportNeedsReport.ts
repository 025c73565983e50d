import { dzienZTekstu, etykietaStanuApk, type podsumowanieApk, type SprzedazApk } from '@/core/leads/needsState'
import { translate } from '@/core/texts/text'
import { dataPL } from '@/core/time/formatDates'
import { warsawToday } from '@/core/time/today'
import { errorMessage } from '@/core/texts/userError'
import { saveFile } from '@/platform/saveFile'
import { writeWorkbook } from '@/platform/spreadsheet'
import { setAiToast } from '@/ui/aiToast'

type Agents = ReturnType<typeof podsumowanieApk>['agenci']

const columns: [titleKey: string, width: number, value: (sale: SprzedazApk) => string | number | undefined][] = [
  ['sek.Apk.kolKlient', 30, ({ lead }) => lead.name || lead.companyName],
  ['sek.Apk.kolDataSprzedazy', 16, ({ dzien }) => dataPL(dzien)],
  ['sek.Apk.kolStanApk', 26, ({ stan }) => etykietaStanuApk(stan)],
  ['sek.Apk.kolDataRozmowy', 20, ({ analiza }) => dataPL(dzienZTekstu(analiza.dataRozmowy))],
  ['sek.Apk.kolPrzekazana', 20, ({ analiza }) => translate(analiza.wyslano ? 'sek.Apk.tak' : 'sek.Apk.nie')],
  ['sek.Apk.kolWersja', 8, ({ analiza }) => analiza.wersja],
]

/** One row a sale, in the order of the screen. */
export async function exportNeedsReport(agents: Agents, nameOf: (agentKey: string) => string): Promise<void> {
  const titles = ['sek.Apk.kolAgent', ...columns.map(([titleKey]) => titleKey)].map((key) => translate(key))
  const rows = agents.flatMap(({ klucz, klienci }) =>
    klienci.map((sale) => [nameOf(klucz), ...columns.map(([, , value]) => value(sale) ?? '')]),
  )
  const sheet = { name: 'APK', rows: [titles, ...rows], columnWidths: [26, ...columns.map(([, width]) => width)] }
  try {
    saveFile(`analizy-potrzeb-${warsawToday()}.xlsx`, await writeWorkbook([sheet]))
  } catch (error) {
    const message = translate('sek.eksportImport.eksportNieudany', { powod: errorMessage(error) })
    setAiToast({ type: 'error', message })
  }
}
