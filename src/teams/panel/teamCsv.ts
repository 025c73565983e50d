import { csvText, type CsvValue } from '@/core/texts/csv'
import { nazwaLubEmail } from '@/core/people/people'
import { section } from '@/core/texts/text'
import { saveFile } from '@/platform/saveFile'
import type { WynikOsoby } from '@/reports/team/personResults'
import type { WynikiZespolu } from '@/reports/team/teamResults'

const text = section('sek.PanelZespolu')

function columns(): [string, (person: WynikOsoby) => CsvValue][] {
  return [
    [text('agent'), ({ osoba }) => nazwaLubEmail(osoba)],
    ['E-mail', ({ osoba }) => osoba.email],
    [text('cel'), ({ cel }) => (cel ? Math.round(cel) : null)],
    [text('skladkaRoczna'), ({ skladka }) => Math.round(skladka)],
    [text('prowizjaBiura'), ({ prowizja }) => prowizja && Math.round(prowizja)],
    [text('polisy'), ({ polisy }) => polisy],
    [text('telefony'), ({ telefony }) => telefony],
    [text('spotkaniaOdbyte'), ({ spotkania }) => spotkania],
    [text('klienci'), ({ klienci }) => klienci],
    [text('nowiKlienci'), ({ nowi }) => nowi],
    [text('odnowienia30Dni'), ({ odnowienia }) => odnowienia.length],
    [text('odnowieniaBezKontaktu'), ({ odnBezKontaktu }) => odnBezKontaktu],
    [text('czekaNaKontakt'), ({ czekaNaKontakt }) => czekaNaKontakt],
  ]
}

export function teamCsv({ lista }: Pick<WynikiZespolu, 'lista'>): string {
  const cells = columns()
  return csvText([cells.map(([header]) => header), ...lista.map((person) => cells.map(([, value]) => value(person)))])
}

export function eksportujZespolCsv(wynik: WynikiZespolu, month: string): void {
  const file = new Blob([teamCsv(wynik)], { type: 'text/csv;charset=utf-8' })
  saveFile(`zespol_${month.replace(/\s+/g, '_')}.csv`, file)
}
