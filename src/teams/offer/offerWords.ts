/*
 * Text keys for the services and partner scopes of an offer, as whole paths for an unscoped
 * `useText`. Both records are typed by the values they cover, so a new service or scope does not
 * compile until it has a key here.
 */
import type { PartnerOferty } from '@/core/records/organization'
import type { uslugiOfertyKlienta } from './officeOffer'

export const serviceKeys: Record<(typeof uslugiOfertyKlienta)[number], string> = {
  kredytHipoteczny: 'panelKlienta.oferta.kredytHipoteczny',
  kredytGotowkowy: 'panelKlienta.oferta.kredytGotowkowy',
  leasing: 'panelKlienta.oferta.leasing',
  inwestycje: 'panelKlienta.oferta.inwestycje',
  nieruchomosci: 'panelKlienta.oferta.nieruchomosci',
  fotowoltaika: 'panelKlienta.oferta.fotowoltaika',
}

export const scopeKeys: Record<PartnerOferty['zakres'], string> = {
  kancelaria: 'panelKlienta.partner.kancelaria',
  rzeczoznawca: 'panelKlienta.partner.rzeczoznawca',
  warsztat: 'panelKlienta.partner.warsztat',
  lekarz: 'panelKlienta.partner.lekarz',
  notariusz: 'panelKlienta.partner.notariusz',
  inne: 'panelKlienta.partner.inne',
}
