import { translate, translateStoredValue } from '@/core/texts/text'

/** Where candidates come from, by the tag in the link. */
const zrodlaKandydatow: Record<string, string> = {
  olx: 'OLX',
  facebook: 'Facebook',
  fb: 'Facebook',
  instagram: 'Instagram',
  linkedin: 'LinkedIn',
  pracuj: 'Pracuj.pl',
  pracujpl: 'Pracuj.pl',
  polecenie: 'Polecenia',
  polecenia: 'Polecenia',
  qr: 'Kod QR',
  plakat: 'Kod QR',
  inne: 'Inne',
  google: 'Google',
  targi: 'Targi',
}

const unmarked = ['', 'strona', 'bezposrednio']

export function nazwaZrodla(code: string | undefined): string {
  const source = code ?? ''
  if (unmarked.includes(source)) return translate('sek.PanelRekrutacja.nazwaZrodla')
  return Object.hasOwn(zrodlaKandydatow, source)
    ? translateStoredValue(zrodlaKandydatow[source])
    : source.charAt(0).toUpperCase() + source.slice(1)
}
