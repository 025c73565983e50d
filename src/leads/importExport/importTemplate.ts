import { csvText } from '@/core/texts/csv'
import { translate } from '@/core/texts/text'
import { dzisIso } from '@/core/time/today'
import { saveFile } from '@/platform/saveFile'

/** Its headings are among those that `findColumns` knows. Two of them follow the user's language. */
function columns(): [heading: string, sample: string][] {
  return [
    [`${translate('leadCard.fullName')} Firmy`, 'Jan Kowalski'],
    ['NIP', ''],
    ['Telefon', '600100200'],
    ['E-mail', 'jan.kowalski@example.com'],
    ['Adres i Kod Pocztowy', 'Warszawa, ul. Lipowa 12'],
    ['Wiek / Data urodzenia', '1985-05-20'],
    ['Status', 'Nowy'],
    [translate('leadCard.acquiredDate'), dzisIso()],
    ['Źródło', 'Polecenie'],
    ['Interesujący Produkt', 'Ubezpieczenie na życie'],
    ['Wartość Składki', '250'],
    ['Notatka Podręczna', 'Żona i dwoje dzieci'],
    ['Zgłoszenie / Komentarz początkowy', 'Klient szuka szerokiej ochrony.'],
    ['(zostaw puste)', ''],
    ['(zostaw puste)', ''],
    ['Ubezpieczyciel (wypełnij TYLKO jeśli klient już ma polisę)', ''],
    ['Produkt polisy', ''],
    ['Numer polisy', ''],
    ['Początek polisy (RRRR-MM-DD)', ''],
    ['Koniec polisy (RRRR-MM-DD)', ''],
    ['Składka roczna', ''],
    ['Ubezpieczeni (opcjonalnie, np. Anna Kowalska (żona); Piotr Kowalski (syn))', ''],
  ]
}

export function importTemplateText(): string {
  const table = columns()
  return csvText([table.map(([heading]) => heading), table.map(([, sample]) => sample)], { lineEnd: '\n' })
}

export function downloadImportTemplate(): void {
  saveFile('szablon_importu_KELVO.csv', importTemplateText(), 'text/csv;charset=utf-8;')
}
