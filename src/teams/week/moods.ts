import type { Nastroj } from '@/core/records/team'
import { type Translate, translate } from '@/core/texts/text'

const moodKeys: Record<Nastroj, string> = {
  1: 'sek.TydzienAgenta.nastrojCiezko',
  2: 'sek.TydzienAgenta.nastrojSlabo',
  3: 'sek.TydzienAgenta.nastrojTakSobie',
  4: 'sek.TydzienAgenta.nastrojDobrze',
  5: 'sek.TydzienAgenta.nastrojSwietnie',
}

export const nastroje: readonly Nastroj[] = [1, 2, 3, 4, 5]

export function etykietaNastroju(mood: Nastroj | null | undefined, t: Translate = translate): string {
  const key = mood && moodKeys[mood]
  return key ? t(key) : ''
}
