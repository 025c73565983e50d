import { Info, Megaphone, TriangleAlert, Zap } from 'lucide-react'
import { dateFormat } from '@/core/texts/intlFormats'
import { languageOf } from '@/core/texts/languages'
import { odczytajCzasMs } from '@/core/time/readTimes'
import type { SystemAnnouncement } from '@/core/records/systemConfig'
import type { Icon } from '@/ui/icon'
import type { Tone } from '@/ui/tones'

interface Look {
  icon: Icon
  tone: Tone
}

const looks = new Map<string, Look>([
  ['info', { icon: Info, tone: 'info' }],
  ['warning', { icon: TriangleAlert, tone: 'warning' }],
  ['update', { icon: Zap, tone: 'success' }],
  ['danger', { icon: TriangleAlert, tone: 'danger' }],
])

export function announcementLook(type: string): Look {
  return looks.get(type) ?? { icon: Megaphone, tone: 'accent' }
}

const dayFormat = dateFormat({})

export function announcementDay({ createdAt }: SystemAnnouncement, language: string): string {
  const time = odczytajCzasMs(createdAt)
  return time ? dayFormat(languageOf(language).locale).format(time) : ''
}
