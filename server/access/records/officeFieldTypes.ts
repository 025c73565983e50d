/*
 * Describes the stored settings of an office, with its client offer, its needs-analysis settings
 * and its commission fields as separate pieces. The first two are placed inside the office map;
 * the commission fields are not used there but are exported for the rates kept on a sold policy.
 * Limits on the offer come from offerLimits, both for text lengths and for how many entries its
 * lists hold.
 */
import type {
  OfertaKlienta,
  Organization,
  PartnerOferty,
  PozycjaWlasna,
  StawkiProwizji,
  UstawieniaApk,
} from '@/core/records/organization'
import { offerLimits } from '@/core/limits/offerLimits'
import {
  anything,
  type FieldTypes,
  flag,
  flags,
  listOf,
  mapOf,
  number,
  oneOf,
  optional,
  record,
  secureLink,
  text,
  texts,
  textUpTo,
} from '../fieldTypes'

/**
 * No key is optional, so a partner must be complete. The link goes through secureLink with its own
 * limit instead of a plain text type.
 */
const partner = record<PartnerOferty>({
  id: text,
  nazwa: textUpTo(offerLimits.partnerName),
  opis: textUpTo(offerLimits.partnerText),
  telefon: textUpTo(offerLimits.partnerPhone),
  link: secureLink(offerLimits.partnerLink),
  zakres: oneOf('kancelaria', 'rzeczoznawca', 'warsztat', 'lekarz', 'notariusz', 'inne'),
  rodzaje: listOf(text),
})

/** The client panel shows it to strangers, so links and lengths are checked too. */
export const clientOffer = record<OfertaKlienta>(
  optional({
    ...flags('kredytHipoteczny', 'kredytGotowkowy', 'leasing', 'inwestycje', 'nieruchomosci', 'fotowoltaika'),
    wlasne: listOf(record<PozycjaWlasna>({ id: text, nazwa: textUpTo(offerLimits.ownName) }), offerLimits.own),
    partnerzy: listOf(partner, offerLimits.partners),
    oswiadczenieKnf: record<NonNullable<OfertaKlienta['oswiadczenieKnf']>>(texts('data', 'kto')),
  }),
)

/**
 * Any of these settings may be absent, so readers need to handle a missing pilnuj.
 */
export const needsWatch = record<UstawieniaApk>(
  optional({ ...flags('pilnuj', 'uznajDrukTU'), ...texts('odKiedy', 'zmieniono', 'zmienil') }),
)

/**
 * Rates are kept as text and the map is not wrapped in optional; the policy record does that
 * itself. A key added here therefore also becomes allowed in ratesAtSale.
 */
export const commissionRates: FieldTypes<StawkiProwizji> = {
  ...texts('commissionPercent', 'bonusUpfront', 'inkasoPercent', 'inkasoBonus'),
  ...texts('groupCommissionPercent', 'groupBonusUpfront', 'groupInkasoPercent', 'groupInkasoBonus'),
}

/**
 * PolitykaStruktury stands outside the optional group, the only key that does. StawkaProwizjiBiura
 * and the values in dawneStawkiProwizji are numbers, unlike the text rates above.
 */
export const officeFieldTypes: FieldTypes<Organization> = {
  ...optional({
    ...texts('name', 'companyName', 'nip', 'createdAt', 'ownerEmail', 'deletionRequestedAt', 'deletedBy'),
    ...texts('logoMenuTlo'),
    ...flags('aiEnabled', 'require2FA', 'ochronaDanychAgentow', 'polecajacyWylaczone', 'polecajacyTylkoMenadzer'),
    status: oneOf('active', 'deletion_requested', 'closed'),
    aiFunctions: mapOf(flag),
    leadDistribution: mapOf(anything),
    stawkaProwizjiBiura: number,
    dawneStawkiProwizji: mapOf(number),
    ofertaKlienta: clientOffer,
    apk: needsWatch,
    ...texts('stawkaProwizjiOd', 'strukturaId', 'strukturaNazwa', 'apiKey', 'apiKeyKoniec'),
  }),
  politykaStruktury: anything,
}
