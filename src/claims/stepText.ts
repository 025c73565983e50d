import { opisKroku } from '@/core/claims/claimWording'
import type { KrokPrzewodnika } from '@/core/records/claim'
import type { Translate } from '@/core/texts/text'

/** A duty from the terms brings its own words. */
export function stepText({ id, zrodlo, tekst = '' }: KrokPrzewodnika, t: Translate): string {
  const key = opisKroku(id)
  return zrodlo === 'ogolny' && key ? t(key) : tekst
}
