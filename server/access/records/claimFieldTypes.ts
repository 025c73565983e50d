/*
 * Describes the allowed shape of a stored claim, one field type per key, so that data can be
 * checked at run time when TypeScript's own types are gone. The helper types and the shared quote
 * come first because the exported map uses them as the module loads. Nested objects go through
 * record, repeated ones through listOf, and keys that may be absent sit inside optional. Partner,
 * zgodaNaPrzekazanie, portfelRef and the entries of przekazaniaHistoria are declared as anything,
 * so this map says nothing about what they hold.
 */
import type { CytatOwu, SprawaSzkody } from '@/core/records/claim'
import {
  anything,
  type FieldTypes,
  flag,
  listOf,
  longTexts,
  mapOf,
  number,
  numbers,
  oneOf,
  optional,
  record,
  text,
  texts,
  typed,
} from '../fieldTypes'

/**
 * Gives the type of one element of a list on the claim, so Item<'wyplaty'> is a single payout
 * rather than the array. NonNullable comes first because an optional list also has undefined in
 * its type, and the array match would otherwise yield a union with never. A key that holds no list
 * resolves to never.
 */
type Item<K extends keyof SprawaSzkody> = NonNullable<SprawaSzkody[K]> extends (infer T)[] ? T : never
type Part<K extends keyof SprawaSzkody> = NonNullable<SprawaSzkody[K]>

/**
 * Shared by the policies in polisy and the steps in przewodnik, so a change here alters both. The
 * quoted tekst takes long text, while dokument is ordinary text.
 */
const quote = record<CytatOwu>({ ...texts('dokument'), ...longTexts('tekst'), strona: number })

/**
 * The key zrodlo appears four times with a different set of values each time, and rodzaj twice, so
 * a new value belongs only in the list at its own level. In zmienne the union passed to typed is
 * erased when the code runs, which leaves anything as the actual check.
 */
export const claimFieldTypes: FieldTypes<SprawaSzkody> = {
  ...texts('leadId', 'leadName', 'orgId', 'agentUid', 'agentEmail', 'dataZdarzenia', 'towarzystwo'),
  ...longTexts('opis'),
  ...texts('numerSzkodyTU', 'dataZgloszeniaTU', 'kanalZgloszenia', 'dataWyjasnienia', 'dataDecyzji'),
  ...texts('dataReklamacji', 'ostatniaWyplata', 'createdAt', 'createdBy', 'updatedAt', 'zamknietoAt'),
  ...longTexts('trybPowod'),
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
    ...texts('k'),
    ...longTexts('pl'),
    zmienne: mapOf(typed<string | number | null | undefined>(anything)),
  }),
  terminy: listOf(
    record<Item<'terminy'>>({
      ...texts('id', 'data', 'deadlineId'),
      ...optional({ zamkniety: flag, przesuniety: text }),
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
  wyplaty: listOf(
    record<Item<'wyplaty'>>({
      ...texts('data'),
      ...longTexts('opis'),
      kwota: number,
      ...optional({ decyzja: flag, polisa: text }),
    }),
  ),
  partner: anything,
  zgodaNaPrzekazanie: anything,
  portfelRef: anything,
  przekazaniaHistoria: listOf(anything),
  ...optional({
    ...texts('podrodzaj', 'miejsce'),
    poszkodowany: record<Part<'poszkodowany'>>(texts('klucz', 'imie')),
    polisy: listOf(
      record<Item<'polisy'>>({
        ...texts('klucz', 'towarzystwo', 'produkt', 'numer', 'owuProductId'),
        ...longTexts('uzasadnienie'),
        zrodlo: oneOf('portfel', 'reczna'),
        ocena: oneOf('objete', 'mozliwe', 'nieobjete', 'brak_owu'),
        wybrana: flag,
        ...optional({ polisaId: text, cytat: quote }),
      }),
    ),
    przewodnik: listOf(
      record<Item<'przewodnik'>>({
        id: text,
        zrodlo: oneOf('ogolny', 'owu'),
        zrobione: flag,
        ...optional({ ...texts('dokument', 'kto', 'kiedy'), ...longTexts('tekst'), cytat: quote }),
      }),
    ),
    braki: listOf(record<Item<'braki'>>({ ...texts('id', 'dokumentId'), wymagany: flag })),
    zgodaMedyczna: record<Part<'zgodaMedyczna'>>({
      ...texts('data', 'wersjaTekstu', 'kto'),
      ...longTexts('zakres'),
      jest: flag,
      zrodlo: oneOf('oswiadczenie_agenta'),
      ...optional({ cofnieta: text }),
    }),
  }),
}
