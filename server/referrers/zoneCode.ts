import { randomInt } from 'node:crypto'

/** Without i, l, o and u, which look like others or make words. */
const letters = '0123456789abcdefghjkmnpqrstvwxyz'
export const zoneCodePattern = /^[0-9a-hjkmnp-tv-z]{12}$/

/** The secret part of a referrer's links. */
export function newZoneCode(): string {
  return Array.from({ length: 12 }, () => letters[randomInt(letters.length)]).join('')
}
