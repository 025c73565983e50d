import { type GrupaStanuApk, grupaStanuApk, type StanApk } from '@/core/leads/needsState'
import type { Tone } from '@/ui/tones'

const tones: Record<GrupaStanuApk, Tone> = { ok: 'success', uwaga: 'warning', brak: 'danger' }

/** How the list, the client's card and the report colour a sale's needs analysis. */
export function needsTone(state: StanApk): Tone {
  return tones[grupaStanuApk(state)]
}
