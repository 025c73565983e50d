/*
 * Turns the typed details of a referred person into a checked, normalized contact. The schema only
 * bounds the strings and lets a bad value through as an empty one; checkedContact then gathers the
 * errors of all fields into one Refusal, and builds the result only if there are none. The consent
 * box is judged in the same pass, so its text comes together with the others.
 */
import { z } from 'zod'
import { limityPol, tematyPolecen, walidujOsobe } from '@/core/referrers/referrers'
import { oczyscTekst } from '@/core/texts/textTools'
import { toLowerTrimmed } from '@/core/contact/emails'
import { normalizujTelefonPl } from '@/core/contact/phoneNumbers'
import { Refusal } from '../functions/frame/Refusal'
import { say } from '../say'

/**
 * A missing value, one that isn't a string or one over 2000 characters becomes '' here, so none of
 * these fields can make the parse fail.
 */
const typed = z.string().max(2000).catch('')

export const contactBody = z.object({
  imie: typed,
  nazwisko: typed,
  telefon: typed,
  email: typed,
  miejscowosc: typed,
  temat: typed,
  notatka: typed,
})

export type ReferredContact = z.output<typeof contactBody>

const texts = {
  imie: 'server.referrers.firstName',
  nazwisko: 'server.referrers.surname',
  telefon: 'server.referrers.phone',
  email: 'server.referrers.email',
}

/** The text for each wrong field of a person. */
export function personErrors(person: Parameters<typeof walidujOsobe>[0]): Record<string, string> {
  // The cast holds only while walidujOsobe reports no keys beyond those in `texts`; a new one
  // needs its text there.
  const wrong = Object.keys(walidujOsobe(person)) as (keyof typeof texts)[]
  return Object.fromEntries(wrong.map((name) => [name, say(texts[name])]))
}

export function refuseFields(pola: Record<string, string>): void {
  // An empty record passes silently, so callers needn't test it first.
  if (Object.keys(pola).length > 0) throw new Refusal(400, say('server.referrers.checkFields'), { pola })
}

/** Refuses with a text for every wrong field; `consent` is the name of the box that must be ticked. */
export function checkedContact(given: ReferredContact, consent: string, isTicked: boolean): ReferredContact {
  const notatka = given.notatka.trim()
  const miejscowosc = oczyscTekst(given.miejscowosc)
  const tooLong = say('server.referrers.tooLong')
  // Spreading `false` adds nothing, so only failed checks leave a key. Both lengths are taken
  // after trimming or cleaning.
  refuseFields({
    ...personErrors(given),
    ...(notatka.length > limityPol.notatka && { notatka: tooLong }),
    ...(miejscowosc.length > limityPol.miejscowosc && { miejscowosc: tooLong }),
    ...(!isTicked && { [consent]: say('server.referrers.consentNeeded') }),
  })
  // A topic that isn't in tematyPolecen becomes 'Inne' and is not refused.
  return {
    imie: oczyscTekst(given.imie),
    nazwisko: oczyscTekst(given.nazwisko),
    telefon: normalizujTelefonPl(given.telefon) ?? '',
    email: toLowerTrimmed(given.email),
    miejscowosc,
    temat: tematyPolecen.find((topic) => topic === given.temat) ?? 'Inne',
    notatka,
  }
}
