// The template and the import are one format: a column here is that column there.
import { csvText } from '@/core/csv'
import { translate } from '@/core/text'
import { dzisIso } from '@/core/time/today'
import { saveFile } from '@/platform/saveFile'

function columns() {
  return [
    ['name', `${translate('leadCard.fullName')} Firmy`, 'Jan Kowalski'],
    ['nip', 'NIP', ''],
    ['phone', 'Telefon', '600100200'],
    ['email', 'E-mail', 'jan.kowalski@example.com'],
    ['address', 'Adres i Kod Pocztowy', 'Warszawa, ul. Lipowa 12'],
    ['birthdate', 'Wiek / Data urodzenia', '1985-05-20'],
    ['status', 'Status', 'Nowy'],
    ['unread', translate('leadCard.acquiredDate'), dzisIso()],
    ['unread', 'Źródło', 'Polecenie'],
    ['needs', 'Interesujący Produkt', 'Ubezpieczenie na życie'],
    ['amount', 'Wartość Składki', '250'],
    ['stickyNote', 'Notatka Podręczna', 'Żona i dwoje dzieci'],
    ['message', 'Zgłoszenie / Komentarz początkowy', 'Klient szuka szerokiej ochrony.'],
    ['unread', '(zostaw puste)', ''],
    ['unread', '(zostaw puste)', ''],
    ['insurer', 'Ubezpieczyciel (wypełnij TYLKO jeśli klient już ma polisę)', ''],
    ['product', 'Produkt polisy', ''],
    ['number', 'Numer polisy', ''],
    ['startDate', 'Początek polisy (RRRR-MM-DD)', ''],
    ['endDate', 'Koniec polisy (RRRR-MM-DD)', ''],
    ['premium', 'Składka roczna', ''],
    ['members', 'Ubezpieczeni (opcjonalnie, np. Anna Kowalska (żona); Piotr Kowalski (syn))', ''],
  ] as const
}

export type ImportRow = Record<ReturnType<typeof columns>[number][0], string>

/** The trimmed cells of each row by the names of their columns. */
export function namedRows(rows: string[][]): ImportRow[] {
  const names = columns().map(([name]) => name)
  return rows.map(
    (cells) => Object.fromEntries(names.map((name, place) => [name, cells[place]?.trim() ?? ''])) as ImportRow,
  )
}

export function importTemplateText(): string {
  return csvText([columns().map(([, header]) => header), columns().map(([, , sample]) => sample)], { lineEnd: '\n' })
}

export function downloadImportTemplate(): void {
  saveFile('szablon_importu_KELVO.csv', importTemplateText(), 'text/csv;charset=utf-8;')
}
