// What the panels of an office and of its people consist of.
import {
  CalendarClock,
  CircleCheck,
  FileText,
  Handshake,
  LayoutDashboard,
  Mail,
  MessageSquare,
  Moon,
  Phone,
  PhoneMissed,
  RefreshCw,
  Store,
  Target,
  TrendingDown,
  TriangleAlert,
  UserPlus,
  UserX,
  Users,
} from 'lucide-react'
import { tekstProcentu } from '@/core/amounts/formatAmounts'
import { nazwaLubEmail } from '@/core/people/people'
import type { HistoryType } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import type { TypSygnalu } from '@/reports/team/managerSignals'
import type { WynikOsoby } from '@/reports/team/personResults'
import type { Icon } from '@/ui/icon'

export type ZakladkaZespolu = 'pulpit' | 'agenci' | 'cele' | 'kandydaci' | 'polecajacy' | 'pula'

export const zakladkiZespolu: readonly { id: ZakladkaZespolu; labelKey: string; icon: Icon }[] = [
  { id: 'pulpit', labelKey: 'sek.ZespolView.zakladkaPulpit', icon: LayoutDashboard },
  { id: 'agenci', labelKey: 'sek.ZespolView.zakladkaAgenci', icon: Users },
  { id: 'cele', labelKey: 'sek.ZespolView.zakladkaCele', icon: Target },
  { id: 'kandydaci', labelKey: 'sek.ZespolView.zakladkaRekrutacja', icon: UserPlus },
  { id: 'polecajacy', labelKey: 'sek.ZespolView.zakladkaPolecajacy', icon: Handshake },
  { id: 'pula', labelKey: 'rozl.tytul', icon: Store },
]

export type ZakladkaKarty = 'wyniki' | 'aktywnosc' | 'cele' | 'portfel' | 'rozmowy' | 'uprawnienia' | 'notatki'

export const zakladkiKartyAgenta: readonly { id: ZakladkaKarty; labelKey: string }[] = [
  { id: 'wyniki', labelKey: 'sek.PanelZespolu.zakladkaWyniki' },
  { id: 'aktywnosc', labelKey: 'sek.PanelZespolu.zakladkaAktywnosc' },
  { id: 'cele', labelKey: 'sek.PanelZespolu.zakladkaCele' },
  { id: 'portfel', labelKey: 'sek.PanelZespolu.zakladkaPortfel' },
  { id: 'rozmowy', labelKey: 'sek.PanelZespolu.zakladkaRozmowy' },
  { id: 'uprawnienia', labelKey: 'sek.PanelZespolu.zakladkaUprawnienia' },
  { id: 'notatki', labelKey: 'sek.PanelZespolu.zakladkaNotatki' },
]

/** What a director sees of a person of another office. */
export const zakladkiKartyPodgladu: readonly ZakladkaKarty[] = ['wyniki', 'aktywnosc', 'cele', 'portfel']

const signalTabs: Partial<Record<TypSygnalu, ZakladkaKarty>> = {
  odejscie: 'portfel',
  odnowienia: 'portfel',
  cel: 'cele',
  dokument: 'uprawnienia',
  szkolenia: 'uprawnienia',
  rozmowa: 'rozmowy',
  podsumowanie: 'rozmowy',
}

/** Where the person's card tells more about a signal. */
export function zakladkaKartyDlaSygnalu(typ: TypSygnalu): ZakladkaKarty {
  return signalTabs[typ] ?? 'wyniki'
}

const signalIcons: Partial<Record<TypSygnalu, Icon>> = {
  odejscie: UserX,
  sprzedaz: TrendingDown,
  odnowienia: RefreshCw,
  kontakt: PhoneMissed,
  cel: Target,
  uspieni: Moon,
  kandydat: UserPlus,
}

export function ikonaSygnalu(typ: TypSygnalu): Icon {
  return signalIcons[typ] ?? TriangleAlert
}

const actionIcons: Partial<Record<HistoryType, Icon>> = {
  call: Phone,
  email: Mail,
  meeting: CalendarClock,
  sold: CircleCheck,
  status: RefreshCw,
  note: FileText,
  sms: MessageSquare,
}

export function ikonaDzialania(typ: HistoryType): Icon {
  return actionIcons[typ] ?? FileText
}

type SortValue = (person: WynikOsoby) => string | number

export const kluczeSortowaniaZespolu = {
  imie: ({ osoba }) => nazwaLubEmail(osoba).toLowerCase(),
  cel: ({ cel, skladka }) => (cel ? skladka / cel : -1),
  skladka: ({ skladka }) => skladka,
  prowizja: ({ prowizja }) => prowizja ?? 0,
  polisy: ({ polisy }) => polisy,
  konw: ({ skutecznosc }) => skutecznosc ?? -1,
  tel: ({ telefony, spotkania }) => telefony + spotkania,
  klienci: ({ klienci }) => klienci,
  odn: ({ odnBezKontaktu, odnowienia }) => odnBezKontaktu * 1000 + odnowienia.length,
} satisfies Record<string, SortValue>

const shortWeekdayKeys = ['dzienPon', 'dzienWt', 'dzienSr', 'dzienCzw', 'dzienPt']
const weekdayKeys = ['poniedzialek', 'wtorek', 'sroda', 'czwartek', 'piatek']
const inPanel = (key: string) => translate(`sek.PanelZespolu.${key}`)

/** Monday to Friday. */
export const skrotyDniRoboczych = () => shortWeekdayKeys.map(inPanel)
export const nazwyDniRoboczych = () => weekdayKeys.map(inPanel)

const stageKeys = ['sek.zespol.etap0', 'sek.zespol.etap1', 'sek.zespol.etap2', 'sek.zespol.etap3', 'sek.zespol.etap4']

export function nazwaEtapuLejka(stage: number): string {
  return translate(stageKeys[stage])
}

/** A share as whole per cent, a dash where there is none. */
export function tekstUlamka(fraction: number | null): string {
  return fraction === null ? '—' : tekstProcentu(fraction * 100)
}
