/*
 * Gives each trainer mode its label key and icon; Record turns a mode without an entry into a type
 * error.
 */
import { Headphones, Mic, MonitorSpeaker } from 'lucide-react'
import type { TrainerMode } from '@/core/records/trainer'
import type { Icon } from '@/ui/icon'

export const modeLabelKeys: Record<TrainerMode, string> = {
  record: 'trenerAI.modeRecord',
  meeting: 'sek.TrenerAI.spotkanieOnline',
  live: 'trenerAI.modeLive',
}

export const modeIcons: Record<TrainerMode, Icon> = { record: Mic, meeting: MonitorSpeaker, live: Headphones }
