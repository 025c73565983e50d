import type { SprawaSzkody } from '@/core/records/claim'
import {
  anything,
  flag,
  listOf,
  mapOf,
  number,
  numbers,
  oneOf,
  optional,
  record,
  text,
  texts,
  typed,
  type FieldTypes,
} from '../fieldTypes'

type Item<K extends keyof SprawaSzkody> = NonNullable<SprawaSzkody[K]> extends (infer T)[] ? T : never
type Part<K extends keyof SprawaSzkody> = NonNullable<SprawaSzkody[K]>

export const claimFieldTypes: FieldTypes<SprawaSzkody> = {
  ...texts('leadId', 'leadName', 'orgId', 'agentUid', 'agentEmail', 'dataZdarzenia', 'opis', 'towarzystwo'),
  ...texts('numerSzkodyTU', 'dataZgloszeniaTU', 'kanalZgloszenia', 'dataWyjasnienia', 'dataDecyzji'),
  ...texts('dataReklamacji', 'trybPowod', 'ostatniaWyplata', 'createdAt', 'createdBy', 'updatedAt', 'zamknietoAt'),
  ...texts('usunacDanePo'),
  osobowa: flag,
  ocKomunikacyjne: flag,
  deleted: flag,
  dniNaZgloszenie: number,
  rodzaj: oneOf(
    'komunikacja',
    'mieszkanie_dom',
    'oc_prywatne',
    'firma',
    'rolne',
    'podroz',
    'leczenie_za_granica',
    'nnw',
    'zdrowie_szpital',
    'powazne_zachorowanie',
    'zgon',
    'zycie_zdarzenie',
    'inne',
  ),
  status: oneOf(
    'robocza',
    'zgloszona',
    'dokumenty',
    'ogledziny',
    'decyzja',
    'wyplata',
    'reklamacja',
    'odmowa',
    'zamknieta',
  ),
  tryb: oneOf('agent_reprezentowane', 'agent_inne_tu', 'broker', ''),
  zrodlo: oneOf('kreator', 'portfel_migracja'),
  coTeraz: record<SprawaSzkody['coTeraz']>({
    ...texts('k', 'pl'),
    zmienne: mapOf(typed<string | number | null | undefined>(anything)),
  }),
  terminy: listOf(
    record<Item<'terminy'>>({
      ...texts('id', 'data', 'deadlineId'),
      rodzaj: oneOf(
        'zgloszenie_tu',
        'informacja_tu',
        'wyplata_30',
        'wyplata_po_wyjasnieniu',
        'bezsporna_30',
        'oc_90',
        'reklamacja_30',
        'przedawnienie',
      ),
    }),
  ),
  kwoty: record<Part<'kwoty'>>({ ...numbers('zadana', 'wyplacona', 'doplata'), waluta: text }),
  wyplaty: listOf(record<Item<'wyplaty'>>({ ...texts('data', 'opis'), kwota: number })),
  partner: anything,
  zgodaNaPrzekazanie: anything,
  portfelRef: anything,
  przekazaniaHistoria: listOf(anything),
  ...optional({
    ...texts('podrodzaj', 'miejsce'),
    poszkodowany: record<Part<'poszkodowany'>>(texts('klucz', 'imie')),
    polisy: listOf(
      record<Item<'polisy'>>({
        ...texts('klucz', 'towarzystwo', 'produkt', 'numer', 'owuProductId', 'uzasadnienie'),
        zrodlo: oneOf('portfel', 'reczna'),
        ocena: oneOf('objete', 'mozliwe', 'nieobjete', 'brak_owu'),
        wybrana: flag,
        ...optional({
          polisaId: text,
          cytat: record<NonNullable<Item<'polisy'>['cytat']>>({ ...texts('tekst', 'dokument'), strona: number }),
        }),
      }),
    ),
    przewodnik: listOf(
      record<Item<'przewodnik'>>({
        id: text,
        zrodlo: oneOf('ogolny', 'owu'),
        zrobione: flag,
        ...optional(texts('tekst', 'dokument', 'kto', 'kiedy')),
      }),
    ),
    braki: listOf(record<Item<'braki'>>({ ...texts('id', 'dokumentId'), wymagany: flag })),
    zgodaMedyczna: record<Part<'zgodaMedyczna'>>({
      ...texts('data', 'zakres', 'wersjaTekstu', 'kto'),
      jest: flag,
      zrodlo: oneOf('oswiadczenie_agenta'),
    }),
  }),
}
