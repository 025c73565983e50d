import { zakresMiesiaca } from '@/core/time/periods'
import { nameOfMonth } from '../panel/OwnTab'

/** The director looks at the current month or the one before. */
export type Przesuniecie = 0 | -1

export function etykietaMiesiaca(teraz: number, offset: number): string {
  return nameOfMonth(zakresMiesiaca(teraz, offset).od)
}
