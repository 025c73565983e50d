/*
 * Builds the contact inputs of a form and later picks the same seven values out of its submitted
 * data. Field names link the two halves: the name given to each input is the key read back by
 * contactOf.
 */
import { choice, element, field } from '@/ui/plainPage/plainPage'

type Names = 'imie' | 'nazwisko' | 'telefon' | 'email' | 'miejscowosc' | 'temat' | 'notatka'

/**
 * The key order here is the order of the inputs on the page. The topic and the note are left out
 * because they aren't plain inputs and are appended separately.
 */
const attributes: Record<Exclude<Names, 'temat' | 'notatka'>, Record<string, string>> = {
  imie: { maxlength: '40' },
  nazwisko: { maxlength: '60' },
  telefon: { type: 'tel', inputmode: 'tel', maxlength: '20' },
  email: { type: 'email', maxlength: '120' },
  miejscowosc: { maxlength: '80' },
}
const ownerFields = {
  imie: 'given-name',
  nazwisko: 'family-name',
  telefon: 'tel',
  email: 'email',
  miejscowosc: 'address-level2',
}

/** The browser fills in only what a person writes about himself. */
export function contactFields(labels: Record<Names, string>, topics: readonly string[], isOwn: boolean): HTMLElement[] {
  const inputs = Object.keys(attributes) as (keyof typeof attributes)[]
  return [
    ...inputs.map((name) => {
      // For one's own data the first name gets 'given-name'; for someone else's, each input gets
      // 'off'.
      const autocomplete = isOwn ? ownerFields[name] : 'off'
      return field(name, labels[name], element('input', '', '', { ...attributes[name], autocomplete }))
    }),
    field('temat', labels.temat, choice(topics)),
    field('notatka', labels.notatka, element('textarea', '', '', { rows: '3', maxlength: '300' })),
  ]
}

/** The server tests them as typed. */
export function contactOf(values: Record<string, string | boolean>) {
  // Names each field so that other form values, such as consents, stay out of the contact.
  const { imie, nazwisko, telefon, email, miejscowosc, temat, notatka } = values
  return { imie, nazwisko, telefon, email, miejscowosc, temat, notatka }
}
