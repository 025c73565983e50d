import { CalendarOff, FileWarning, Hourglass, PhoneMissed, RefreshCw, Trophy } from 'lucide-react'
import type { UprawnieniaAgenta } from '@/core/records/team'
import { section } from '@/core/texts/text'
import { dataPl } from '@/core/time/formatDates'
import { parsujDate } from '@/core/time/readTimes'
import { alertyUprawnien, nieobecnoscW } from '@/reports/team/alertyUprawnien'
import type { WynikOsoby } from '@/reports/team/personResults'
import type { Icon } from '@/ui/icon'
import type { Tone } from '@/ui/tones'

export interface Plakietka {
  icon: Icon
  tone: Tone
  text: string
}

/** Signs that only some hosts know of, such as an absence. */
export type MoreBadges = (person: WynikOsoby) => Plakietka[]

const text = section('sek.PanelZespolu')

/** What stands out about a person, for his row among the agents. Of who is switched off only his clients matter. */
export function plakietkiAgenta(person: WynikOsoby, moreBadges?: MoreBadges): Plakietka[] {
  const { osoba, dniBezSprzedazy, czekaNaKontakt, odnBezKontaktu, rekord } = person
  const badges = (!osoba.isBlocked && moreBadges?.(person)) || []
  const add = (icon: Icon, tone: Tone, words: string) => badges.push({ icon, tone, text: words })

  if (!osoba.isBlocked && dniBezSprzedazy !== null && dniBezSprzedazy >= 14) {
    add(Hourglass, 'danger', text('dniBezSprzedazy', { a: dniBezSprzedazy }))
  }
  if (czekaNaKontakt >= 5) add(PhoneMissed, 'warning', text('nowychKlientowCzeka', { a: czekaNaKontakt }))
  if (odnBezKontaktu > 0) add(RefreshCw, 'danger', text('odnowienBezKontaktu', { a: odnBezKontaktu }))
  if (rekord) add(Trophy, 'warning', text('rekordMiesiaca'))
  return badges
}

/** An absence, in words. */
export function absenceText({ powod, do: end }: { powod: string; do: string }): string {
  return `${powod} ${text('do2')} ${dataPl(parsujDate(end))}`
}

/** Whether the person is away today, and which of his papers run out. */
export function licenceBadges(licences: UprawnieniaAgenta | undefined, teraz: number): Plakietka[] {
  const absence = nieobecnoscW(licences, teraz)
  const alerts = alertyUprawnien(licences, teraz)
  const badges: Plakietka[] = []
  if (absence) badges.push({ icon: CalendarOff, tone: 'teal', text: absenceText(absence) })
  if (alerts.length > 0) {
    const tone = alerts[0].dni < 0 ? 'danger' : 'warning'
    badges.push({ icon: FileWarning, tone, text: alerts.map(({ tytul }) => tytul).join(', ') })
  }
  return badges
}
