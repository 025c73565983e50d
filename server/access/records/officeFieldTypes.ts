import type {
  OfertaKlienta,
  Organization,
  PartnerOferty,
  PozycjaWlasna,
  StawkiProwizji,
  UstawieniaApk,
} from '@/core/records/organization'
import {
  anything,
  flag,
  flags,
  listOf,
  mapOf,
  number,
  oneOf,
  optional,
  record,
  text,
  texts,
  type FieldTypes,
} from '../fieldTypes'

const partner = record<PartnerOferty>({
  ...texts('id', 'nazwa', 'opis', 'telefon', 'link'),
  zakres: oneOf('kancelaria', 'rzeczoznawca', 'warsztat', 'lekarz', 'notariusz', 'inne'),
  rodzaje: listOf(text),
})

export const clientOffer = record<OfertaKlienta>(
  optional({
    ...flags('kredytHipoteczny', 'kredytGotowkowy', 'leasing', 'inwestycje', 'nieruchomosci', 'fotowoltaika'),
    wlasne: listOf(record<PozycjaWlasna>(texts('id', 'nazwa'))),
    partnerzy: listOf(partner),
    oswiadczenieKnf: record<NonNullable<OfertaKlienta['oswiadczenieKnf']>>(texts('data', 'kto')),
  }),
)

export const needsWatch = record<UstawieniaApk>(
  optional({ ...flags('pilnuj', 'uznajDrukTU'), ...texts('odKiedy', 'zmieniono', 'zmienil') }),
)

export const commissionRates: FieldTypes<StawkiProwizji> = {
  ...texts('commissionPercent', 'bonusUpfront', 'inkasoPercent', 'inkasoBonus'),
  ...texts('groupCommissionPercent', 'groupBonusUpfront', 'groupInkasoPercent', 'groupInkasoBonus'),
}

export const officeFieldTypes: FieldTypes<Organization> = {
  ...optional({
    ...texts(
      'name',
      'companyName',
      'nip',
      'createdAt',
      'ownerEmail',
      'deletionRequestedAt',
      'deletedBy',
      'logoMenuTlo',
    ),
    ...flags('aiEnabled', 'require2FA', 'ochronaDanychAgentow', 'polecajacyWylaczone', 'polecajacyTylkoMenadzer'),
    status: oneOf('active', 'deletion_requested'),
    aiFunctions: mapOf(flag),
    leadDistribution: mapOf(anything),
    stawkaProwizjiBiura: number,
    ofertaKlienta: clientOffer,
    apk: needsWatch,
    ...texts('strukturaId', 'strukturaNazwa', 'apiKey', 'apiKeyKoniec'),
  }),
  politykaStruktury: anything,
}
