import { randomInt } from 'node:crypto'

/** Anybody can register, so the number is too long to hit an office's id, even a deleted one's, by trying. */
export function newOfficeId(officeName: string): string {
  const letters = officeName.toLowerCase().replace(/[^a-z0-9]/g, '')
  // `ind_…` would count as no office at all.
  return `${letters === 'ind' ? 'biuro' : letters.slice(0, 40)}_${randomInt(1e11, 1e12)}`
}
