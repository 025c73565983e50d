import { toLowerTrimmed } from '@/core/contact/emails'
import type { Tone } from '@/ui/tones'

const adviserTones: readonly Tone[] = ['accent', 'success', 'warning', 'info', 'danger', 'teal']

/** One colour for each person of the workspace, by his place among them. */
export function adviserTone(email: string | null | undefined, people: readonly { bossEmail: string }[]): Tone {
  const address = toLowerTrimmed(email)
  const place = people.findIndex(({ bossEmail }) => toLowerTrimmed(bossEmail) === address)
  return adviserTones[Math.max(place, 0) % adviserTones.length]
}
