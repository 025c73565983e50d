// What an office can offer in the client panel beside insurance. The lists are in display order.
import { slugNazwy } from '@/core/texts/foldText'
import { httpLink } from '@/core/texts/links'
import { offerLimits } from '@/core/limits/offerLimits'
import type { OfertaKlienta, PartnerOferty, PozycjaWlasna } from '@/core/records/organization'
import { przytnij } from '@/core/texts/textTools'
import { nowIso } from '@/core/time/today'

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

export type NowyPartner = Omit<PartnerOferty, 'id'>

export const pustyPartner: NowyPartner = {
  nazwa: '',
  zakres: 'kancelaria',
  opis: '',
  telefon: '',
  link: '',
  rodzaje: [],
}

/** Names in letters other than Latin ones give no id of their own. */
function idOf(name: string, now: number): string {
  return slugNazwy(name) || `p${now.toString(36)}`
}

/** The list with one more item; the same list where it is there already, is full, or the name says nothing. */
export function withOwnItem(
  items: readonly PozycjaWlasna[],
  typed: string,
  now = Date.now(),
): readonly PozycjaWlasna[] {
  const nazwa = przytnij(typed, offerLimits.ownName)
  const id = idOf(nazwa, now)
  const isAnswerable = /[\p{L}\p{N}]/u.test(nazwa)
  const isKnown = items.some((item) => item.id === id || item.nazwa === nazwa)
  return !isAnswerable || isKnown || items.length >= offerLimits.own ? items : [...items, { id, nazwa }]
}

/** What keeps a partner from being added, or null. */
export function partnerFault({ nazwa, telefon, link }: NowyPartner): 'brak' | 'linkZly' | null {
  if (!nazwa.trim() || !(telefon.trim() || link.trim())) return 'brak'
  return link.trim() && !httpLink(link).startsWith('https:') ? 'linkZly' : null
}

/** A partner of the same name is replaced. */
export function withPartner(
  partners: readonly PartnerOferty[],
  draft: NowyPartner,
  now = Date.now(),
): readonly PartnerOferty[] {
  const nazwa = przytnij(draft.nazwa, offerLimits.partnerName)
  const partner: PartnerOferty = {
    id: idOf(nazwa, now),
    nazwa,
    zakres: draft.zakres,
    opis: przytnij(draft.opis, offerLimits.partnerText),
    telefon: draft.telefon.trim(),
    link: draft.link.trim(),
    rodzaje: draft.rodzaje,
  }
  return [...partners.filter(({ id }) => id !== partner.id), partner]
}

/** The stored offer as the form starts from it. Lists beyond the limits are cut at the next save. */
export function offerToEdit(stored: OfertaKlienta | null | undefined): OfertaKlienta {
  const listIn = <T>(list: T[] | undefined) => (Array.isArray(list) ? list : [])
  return {
    ...servicesOf(stored),
    wlasne: listIn(stored?.wlasne).slice(0, offerLimits.own),
    partnerzy: listIn(stored?.partnerzy).slice(0, offerLimits.partners),
    ...(stored?.oswiadczenieKnf && { oswiadczenieKnf: stored.oswiadczenieKnf }),
  }
}

function servicesOf(offer: OfertaKlienta | null | undefined): OfertaKlienta {
  return Object.fromEntries(uslugiOfertyKlienta.map((service) => [service, offer?.[service] === true]))
}

/** With mortgages comes the statement on the register of intermediaries; without them it goes. */
export function offerToSave(offer: OfertaKlienta, email: string, now = Date.now()): OfertaKlienta {
  const { oswiadczenieKnf, ...rest } = offer
  return offer.kredytHipoteczny
    ? { ...rest, oswiadczenieKnf: oswiadczenieKnf ?? { data: nowIso(now), kto: email } }
    : rest
}
