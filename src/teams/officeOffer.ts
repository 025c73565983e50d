// What an office can offer in the client panel beside insurance. The lists are in display order.
import type { OfertaKlienta, PartnerOferty } from '@/core/records/organization'

export const uslugiOfertyKlienta = [
  'kredytHipoteczny',
  'kredytGotowkowy',
  'leasing',
  'inwestycje',
  'nieruchomosci',
  'fotowoltaika',
] as const satisfies (keyof OfertaKlienta)[]

export const zakresyPartnerow: readonly PartnerOferty['zakres'][] = [
  'kancelaria',
  'rzeczoznawca',
  'warsztat',
  'lekarz',
  'notariusz',
  'inne',
]

export const nowyPartnerOferty: Omit<PartnerOferty, 'id'> = {
  nazwa: '',
  zakres: 'kancelaria',
  opis: '',
  telefon: '',
  link: '',
  rodzaje: [],
}
