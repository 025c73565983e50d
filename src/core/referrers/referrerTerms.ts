// A referrer's reward in the words of his agreement, which is always Polish.
import { formatKwotyZl, formatProcentu } from '../amounts/formatAmounts'
import { liczbaZTekstu, readMoney } from '../amounts/readAmounts'
import type { WynagrodzeniePolecajacego } from '../records/referrer'
import { oczyscTekst } from '../texts/textTools'

type Terms = Partial<WynagrodzeniePolecajacego> | null | undefined

/** Złoty or per cent; null when neither can be read. */
export function rewardValue(terms: Terms): number | null {
  if (!terms?.typ?.startsWith('procent_')) return readMoney(terms?.wartosc)
  const percent = liczbaZTekstu(terms.wartosc)
  return Number.isNaN(percent) ? null : percent
}

export function zdanieWynagrodzenia(terms: Terms): string {
  const amount = rewardValue(terms)
  switch (terms?.typ) {
    case 'kwota_za_kontakt':
      return `${formatKwotyZl(amount)} za każdy przekazany kontakt, który nie był wcześniej znany biuru`
    case 'kwota_za_sprzedaz':
      return `${formatKwotyZl(amount)} od każdej zawartej umowy ubezpieczenia`
    case 'procent_prowizji':
      return `${formatProcentu(amount)} prowizji agenta od każdej zawartej umowy ubezpieczenia`
    case 'procent_skladki':
      return `${formatProcentu(amount)} rocznej składki z każdej zawartej umowy ubezpieczenia`
    case 'indywidualne':
      return oczyscTekst(terms.opis) || 'wynagrodzenie według indywidualnego ustalenia'
    default:
      return ''
  }
}

export function zdanieWarunku(terms: Terms): string {
  if (!terms || terms.typ === 'kwota_za_kontakt') return ''
  if (terms.warunek === 'po_oplaceniu_1_skladki') return 'po opłaceniu przez klienta pierwszej składki'
  return terms.warunek === 'po_zawarciu' ? 'po zawarciu przez klienta umowy ubezpieczenia' : ''
}

export function pelneZdanieWynagrodzenia(terms: Terms): string {
  const reward = zdanieWynagrodzenia(terms)
  return reward && [reward, zdanieWarunku(terms)].filter(Boolean).join(', ')
}
