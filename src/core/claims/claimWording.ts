// The keys of the texts that name kinds, statuses, documents and deadlines of claims. Records hold ids, never labels.
import { type DocumentKindId, grupaRodzaju, type GrupaSzkody, rodzajSzkody, type StepId } from './claimKinds'
import type {
  ClaimEventType,
  ClaimKindId,
  ClaimStatus,
  OcenaPokrycia,
  TrybSzkody,
  ZdarzenieSprawy,
} from '../records/claim'
import type { Translate } from '../texts/text'

type Keys<Id extends string> = Readonly<Record<Id, string>>

const kindLabels: Keys<ClaimKindId> = {
  komunikacja: 'szkody.rodzaj.komunikacja',
  mieszkanie_dom: 'szkody.rodzaj.mieszkanie_dom',
  nnw: 'szkody.rodzaj.nnw',
  zdrowie_szpital: 'szkody.rodzaj.zdrowie_szpital',
  powazne_zachorowanie: 'szkody.rodzaj.powazne_zachorowanie',
  zgon: 'szkody.rodzaj.zgon',
  zycie_zdarzenie: 'szkody.rodzaj.zycie_zdarzenie',
  podroz: 'szkody.rodzaj.podroz',
  leczenie_za_granica: 'szkody.rodzaj.leczenie_za_granica',
  oc_prywatne: 'szkody.rodzaj.oc_prywatne',
  firma: 'szkody.rodzaj.firma',
  rolne: 'szkody.rodzaj.rolne',
  inne: 'szkody.rodzaj.inne',
}

export function etykietaRodzaju(kind: string | null | undefined): string {
  return kindLabels[rodzajSzkody(kind).id]
}

const stepTexts: Keys<StepId> = {
  administracja: 'szkody.krok.administracja',
  aktUrodzenia: 'szkody.krok.aktUrodzenia',
  assistance: 'szkody.krok.assistance',
  centrumAlarmowe: 'szkody.krok.centrumAlarmowe',
  dniSzpital: 'szkody.krok.dniSzpital',
  dokumentacjaMedyczna: 'szkody.krok.dokumentacjaMedyczna',
  ksiegowosc: 'szkody.krok.ksiegowosc',
  leczenie: 'szkody.krok.leczenie',
  nieWyrzucac: 'szkody.krok.nieWyrzucac',
  ograniczSzkode: 'szkody.krok.ograniczSzkode',
  oswiadczenie: 'szkody.krok.oswiadczenie',
  policja: 'szkody.krok.policja',
  przewoznik: 'szkody.krok.przewoznik',
  rachunki: 'szkody.krok.rachunki',
  rolne: 'szkody.krok.rolne',
  sasiad: 'szkody.krok.sasiad',
  swiadkowie: 'szkody.krok.swiadkowie',
  uposazeni: 'szkody.krok.uposazeni',
  uszczerbek: 'szkody.krok.uszczerbek',
  wszystkiePolisy: 'szkody.krok.wszystkiePolisy',
  zdjecia: 'szkody.krok.zdjecia',
  zglosSwiadczenie: 'szkody.krok.zglosSwiadczenie',
  zglosTU: 'szkody.krok.zglosTU',
  zglosZgon: 'szkody.krok.zglosZgon',
  zgodaRodo: 'szkody.krok.zgodaRodo',
}

/** The text of a general step of the guide. */
export function opisKroku(step: string): string | undefined {
  return (stepTexts as Partial<Record<string, string>>)[step]
}

/** Where a group has no word of its own, the next one's holds: death and family, then health, then property. */
const words = {
  sprawa: {
    majatek: 'szkody.slowa.sprawa.majatek',
    zdrowie: 'szkody.slowa.sprawa.zdrowie',
    zgon: 'szkody.slowa.sprawa.zgon',
    rodzina: 'szkody.slowa.sprawa.rodzina',
  },
  numer: { majatek: 'szkody.slowa.numer.majatek', zdrowie: 'szkody.slowa.numer.zdrowie' },
  poszkodowany: {
    majatek: 'szkody.slowa.poszkodowany.majatek',
    zdrowie: 'szkody.slowa.poszkodowany.zdrowie',
    zgon: 'szkody.slowa.poszkodowany.zgon',
  },
  polisaSpoza: {
    majatek: 'szkody.slowa.polisaSpoza.majatek',
    zdrowie: 'szkody.slowa.polisaSpoza.zdrowie',
    zgon: 'szkody.slowa.polisaSpoza.zgon',
  },
  coTerazZglos: {
    majatek: 'szkody.coTeraz.zglos',
    zdrowie: 'szkody.coTeraz.zglosSwiadczenie',
    zgon: 'szkody.coTeraz.zglosZgon',
  },
  terminZgloszenia: { majatek: 'szkody.termin.zgloszenie_tu', zdrowie: 'szkody.termin.zgloszenie_tuSwiadczenie' },
  statusOgledziny: {
    majatek: 'szkody.status.ogledziny',
    zdrowie: 'szkody.status.ogledzinyZdrowie',
    zgon: 'szkody.status.ogledzinyDokumenty',
    rodzina: 'szkody.status.ogledzinyDokumenty',
  },
  statusWyplata: { majatek: 'szkody.status.wyplata', zdrowie: 'szkody.status.wyplataSwiadczenia' },
} satisfies Record<string, Partial<Record<GrupaSzkody, string>> & { majatek: string }>

/** The word for something in a claim of that kind. */
export function slowoRodzaju(word: keyof typeof words, kind: string | null | undefined): string {
  const ofGroups: Partial<Record<GrupaSzkody, string>> & { majatek: string } = words[word]
  const group = grupaRodzaju(kind)
  return ofGroups[group] ?? (group === 'majatek' ? undefined : ofGroups.zdrowie) ?? ofGroups.majatek
}

const statusLabels: Keys<Exclude<ClaimStatus, 'ogledziny' | 'wyplata'>> = {
  robocza: 'szkody.status.robocza',
  zgloszona: 'szkody.status.zgloszona',
  dokumenty: 'szkody.status.dokumenty',
  decyzja: 'szkody.status.decyzja',
  reklamacja: 'szkody.status.reklamacja',
  odmowa: 'szkody.status.odmowa',
  zamknieta: 'szkody.status.zamknieta',
}

/** Here a doctor judges, not the papers. */
const kindsWithExaminer = ['nnw', 'powazne_zachorowanie']

export function etykietaStatusu(status: string, kind: string | null | undefined): string {
  if (status === 'ogledziny')
    return kindsWithExaminer.includes(kind ?? '')
      ? 'szkody.status.ogledzinyOrzecznik'
      : slowoRodzaju('statusOgledziny', kind)
  if (status === 'wyplata') return slowoRodzaju('statusWyplata', kind)
  return (statusLabels as Partial<Record<string, string>>)[status] ?? statusLabels.robocza
}

export const ocenyPokrycia: Keys<OcenaPokrycia> = {
  objete: 'szkody.ocena.objete',
  mozliwe: 'szkody.ocena.mozliwe',
  nieobjete: 'szkody.ocena.nieobjete',
  brak_owu: 'szkody.ocena.brak_owu',
}

export const trybySzkody: Readonly<Record<TrybSzkody, { labelKey: string; descriptionKey: string }>> = {
  agent_reprezentowane: {
    labelKey: 'szkody.tryb.agent_reprezentowane',
    descriptionKey: 'szkody.tryb.agent_reprezentowaneOpis',
  },
  agent_inne_tu: { labelKey: 'szkody.tryb.agent_inne_tu', descriptionKey: 'szkody.tryb.agent_inne_tuOpis' },
  broker: { labelKey: 'szkody.tryb.broker', descriptionKey: 'szkody.tryb.brokerOpis' },
}

const documentLabels: Keys<DocumentKindId> = {
  zdjecia: 'szkody.dok.zdjecia',
  faktury: 'szkody.dok.faktury',
  kosztorys: 'szkody.dok.kosztorys',
  policja: 'szkody.dok.policja',
  oswiadczenie: 'szkody.dok.oswiadczenie',
  dowodRej: 'szkody.dok.dowodRej',
  protokolAdm: 'szkody.dok.protokolAdm',
  wlasnosc: 'szkody.dok.wlasnosc',
  kartaInf: 'szkody.dok.kartaInf',
  wypis: 'szkody.dok.wypis',
  wyniki: 'szkody.dok.wyniki',
  rachunkiLeczenie: 'szkody.dok.rachunkiLeczenie',
  aktZgonu: 'szkody.dok.aktZgonu',
  kartaZgonu: 'szkody.dok.kartaZgonu',
  dokUposazonego: 'szkody.dok.dokUposazonego',
  potwierdzeniePrzewoznika: 'szkody.dok.potwierdzeniePrzewoznika',
  ksiegowe: 'szkody.dok.ksiegowe',
  decyzjaTU: 'szkody.dok.decyzjaTU',
  korespondencja: 'szkody.dok.korespondencja',
  aktUrodzenia: 'szkody.dok.aktUrodzenia',
  inne: 'szkody.dok.inne',
}

export function etykietaDokumentu(kind: string): string {
  return (documentLabels as Partial<Record<string, string>>)[kind] ?? documentLabels.inne
}

/** The headings of the case's log. */
export const typyZdarzen: Keys<ClaimEventType> = {
  utworzona: 'szkody.zdarzenie.utworzona',
  status: 'szkody.zdarzenie.status',
  zgloszonoTU: 'szkody.zdarzenie.zgloszonoTU',
  krok: 'szkody.zdarzenie.krok',
  dokument: 'szkody.zdarzenie.dokument',
  dokumentMedyczny: 'szkody.zdarzenie.dokumentMedyczny',
  wyplata: 'szkody.zdarzenie.wyplata',
  notatka: 'szkody.zdarzenie.notatka',
  zgoda: 'szkody.zdarzenie.zgoda',
  migracja: 'szkody.zdarzenie.migracja',
  zamknieta: 'szkody.zdarzenie.zamknieta',
}

/** What happened in a claim of that kind, in the words that its log leaves of it. */
export function eventInWords(
  { typ, meta = {}, opis }: ZdarzenieSprawy,
  kind: string | null | undefined,
  t: Translate,
): string {
  const { status, numer, kwota, data, poprawka, usunieta, cofnieta, dataZdarzenia } = meta
  if (typ === 'dokument' && usunieta) return t('app.toastFileDeleted')
  return [
    poprawka ? `${t('szkody.zdarzenie.poprawka')} · ` : '',
    dataZdarzenia ? t('szkody.kreator.dataZdarzenia') : typyZdarzen[typ] ? t(typyZdarzen[typ]) : typ,
    status ? `: ${t(etykietaStatusu(String(status), kind))}` : '',
    numer ? ` ${String(numer)}` : '',
    kwota ? ` ${String(kwota)}` : '',
    poprawka && (data || dataZdarzenia) ? ` · ${String(data || dataZdarzenia)}` : '',
    typ !== 'zamknieta' && usunieta ? ` · ${t('szkody.zdarzenie.usunieto')}` : '',
    cofnieta ? `: ${t('szkody.zdarzenie.cofnieta')}` : '',
    opis && `: ${opis}`,
  ].join('')
}

/** What the agent reads to the client. Whoever changes the text gives it a new version. */
export const tekstZgody = 'szkody.zgoda.tekst'
export const wersjaZgody = '2026-10-18'
