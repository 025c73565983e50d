/*
 * Adds candidates by hand and changes what their cards hold: contact data, documents, the
 * recommendation, the interview rating and the place on the bench. For an existing card the
 * caller's right to it is checked first, and edits that depend on its content read it again in a
 * transaction. The three forms also send what they were opened with, so `mergeTyped` can set it
 * against the present card. When it reports `zastapi`, that goes back to the screen and nothing is
 * written.
 */
import { z } from 'zod'
import { arrayUnion, removeField } from '@/core/database/documents'
import { poprawnyEmail, toLowerTrimmed } from '@/core/contact/emails'
import { candidatesCollection, userPath } from '@/core/database/paths'
import { nazwaLubEmail } from '@/core/people/people'
import { phoneDigits, shortestPhone } from '@/core/contact/phoneNumbers'
import { readMoney } from '@/core/amounts/readAmounts'
import type { Kandydat, PolecenieKandydata, WpisKandydata } from '@/core/records/recruitment'
import type { UserProfile } from '@/core/records/user'
import { normalizujZrodlo } from '@/core/recruitment/answers'
import { pytaniaOcenyRozmowy, ratingLimits, ratingToEdit } from '@/core/recruitment/interview'
import { recommendationToEdit } from '@/core/recruitment/recommendation'
import { longestNote, mostCandidateFiles } from '@/core/recruitment/limits'
import { longestText } from '@/core/limits/textLimits'
import { oczyscTekst, przytnij } from '@/core/texts/textTools'
import { nowIso } from '@/core/time/today'
import { candidateOf, offerOfOffice, officeOfCaller } from '../../../recruitment/officeOfCaller'
import { recruitmentRefusal } from '../../../recruitment/refusal'
import { addCandidateFile, readGivenFile, storeCandidate } from '../../../recruitment/storeCandidate'
import type { Call } from '../../frame/serverFunction'
import { mergeTyped, openedWith } from '../../frame/sharedForm'

const kandydatId = z.string().min(1).max(100)
/**
 * Only a ceiling for raw input. A missing field becomes an empty text, and the real lengths are
 * applied later, where the value is used.
 */
const typed = z.string().max(longestText).default('')
const person = { imie: typed, nazwisko: typed, email: typed, telefon: typed }
const file = z.object({ nazwa: typed, dane: z.string(), rodzaj: z.string().optional() })

/**
 * `Object.hasOwn` keeps inherited names such as 'toString' from passing as a criterion.
 */
const criteria = z.string().refine((id) => Object.hasOwn(pytaniaOcenyRozmowy, id))
/**
 * Too long a text is shortened, not refused.
 */
const cut = (limit: number) => z.string().transform((text) => przytnij(text, limit))

/**
 * A mark is a whole number from 1 to 5, or null where none is given.
 */
const rating = z.object({
  oceny: z.record(criteria, z.int().min(1).max(5).nullable()),
  notatki: z.record(criteria, cut(ratingLimits.note)),
  podsumowanie: cut(ratingLimits.summary),
})
/**
 * A plain object and not a schema, because the same fields describe both the action and the state
 * the form was opened with.
 */
const recommended = {
  uid: typed,
  premia: z.union([z.string(), z.number()]).default(''),
  wyplacona: z.boolean().default(false),
}

export const candidateActions = [
  z.object({
    akcja: z.literal('dodaj'),
    ...person,
    ...{ miasto: typed, ofertaId: typed, notatka: typed, zrodlo: typed },
    wyslijEmail: z.boolean().default(false),
    plik: file.optional(),
    jezyk: z.string().max(5).optional(),
  }),
  z.object({ akcja: z.literal('dane'), kandydatId, ...person, ...openedWith(z.object(person)) }),
  z.object({ akcja: z.literal('plik'), kandydatId, plik: file }),
  z.object({
    akcja: z.literal('polecenie'),
    kandydatId,
    ...recommended,
    ...openedWith(z.object(recommended)),
  }),
  z.object({
    akcja: z.literal('ocena'),
    kandydatId,
    ocena: rating,
    ...openedWith(rating),
  }),
  z.object({ akcja: z.literal('lawka_usun'), kandydatId }),
] as const

type Action = z.output<(typeof candidateActions)[number]>

export async function manageCandidate(call: Call<'signed-in'>, action: Action): Promise<object | void> {
  const { documents, caller } = call
  // A new candidate has no card to check yet, so this leaves before `candidateOf`.
  if (action.akcja === 'dodaj') return addCandidate(call, action)

  const candidate = await candidateOf(documents, caller, action.kandydatId)
  const path = [candidatesCollection, candidate.id]
  const kiedy = nowIso()
  const noted = (co: string) => ({
    historia: arrayUnion({ kiedy, kto: caller.email, co } satisfies WpisKandydata),
    zaktualizowano: kiedy,
  })

  switch (action.akcja) {
    case 'dane':
      return documents.transaction(async (tx) => {
        const { kontoAgenta, ...now } = await candidateOf(tx, caller, candidate.id)
        // Fields absent from the card are read as empty text, the same as an empty field in the
        // form, so they do not look like a change.
        const { imie = '', nazwisko = '', email = '', telefon = '' } = now
        const edited = { imie: action.imie, nazwisko: action.nazwisko, email: action.email, telefon: action.telefon }
        const { merged, zastapi } = mergeTyped(edited, action, { imie, nazwisko, email, telefon })
        if (zastapi) return { zastapi }
        // The merged person is checked, not only what was typed, since part of it may come from
        // somebody else's edit.
        const corrected = checkedPerson(merged)
        // The account that was there already belongs to the address, and may be somebody else's.
        const isFreed = kontoAgenta?.istnialo && kontoAgenta.email !== corrected.email
        // Correcting the address unlinks only an account marked `istnialo`. One that was made for
        // the candidate stays linked, and the history entry says which of the two happened.
        tx.update(path, {
          ...corrected,
          ...noted(isFreed ? 'Poprawiono dane kontaktowe, konto w KELVO odłączone' : 'Poprawiono dane kontaktowe'),
          ...(isFreed && { kontoAgenta: removeField() }),
        })
      })
    case 'plik': {
      // The file is read before anything is stored, so a faulty one never reaches the card.
      const { file: given, fault } = await readGivenFile(action.plik)
      if (fault) throw recruitmentRefusal(fault)
      return addCandidateFile(call, candidate.id, given, async (tx, entry) => {
        const { pliki = [] } = await candidateOf(tx, caller, candidate.id)
        // Counted inside the transaction: two uploads at once could otherwise both see the last
        // free place and go over the limit.
        if (pliki.length >= mostCandidateFiles) throw recruitmentRefusal('komplet_plikow')
        // A new CV also sets `faktyCV` back to 'czeka', while other documents leave it alone.
        tx.update(path, {
          pliki: [...pliki, entry],
          ...noted(`Dodano dokument: ${entry.nazwa}`),
          ...(entry.rodzaj === 'cv' && { faktyCV: { stan: 'czeka' } }),
        })
      })
    }
    case 'polecenie':
      return documents.transaction(async (tx) => {
        const now = await candidateOf(tx, caller, candidate.id)
        const edited = { uid: action.uid, premia: action.premia, wyplacona: action.wyplacona }
        const { merged, zastapi } = mergeTyped(edited, action, recommendationToEdit(now))
        if (zastapi) return { zastapi }
        // Gets the card as read in this transaction, because a former colleague is accepted only
        // if the card names him already.
        const polecenie = await recommendation(call, now, merged)
        tx.update(path, { polecenie: polecenie ?? removeField(), zaktualizowano: kiedy })
      })
    case 'ocena':
      return documents.transaction(async (tx) => {
        const { ocenaRozmowy } = await candidateOf(tx, caller, candidate.id)
        const { merged, zastapi } = mergeTyped(action.ocena, action, ratingToEdit(ocenaRozmowy))
        if (zastapi) return { zastapi }
        // The whole rating is replaced by the merged one and signed by whoever saved last, even if
        // some of the marks were another person's.
        tx.update(path, { ocenaRozmowy: { ...merged, kiedy, kto: caller.email }, zaktualizowano: kiedy })
      })
    case 'lawka_usun':
      // Removal does not depend on what the card holds, so it needs neither a transaction nor a
      // comparison.
      return documents.update(path, { lawka: removeField(), ...noted('Zdjęty z ławki rezerwowych') })
  }
}

async function recommendation(
  { documents }: Call<'signed-in'>,
  { orgId, polecenie }: Kandydat,
  { uid, premia, wyplacona }: Pick<Extract<Action, { akcja: 'polecenie' }>, keyof typeof recommended>,
): Promise<PolecenieKandydata | null> {
  // An empty uid means that nobody recommended him; the null makes the caller remove the field.
  if (!uid) return null
  const person = await documents.find<UserProfile>(userPath(uid))
  const isColleague = person?.orgId === orgId
  // Whoever has left since keeps his merit.
  if (!isColleague && polecenie?.uid !== uid) throw recruitmentRefusal('brak_uprawnien')
  // A colleague's name is taken fresh from his profile. For somebody who has left, the name stored
  // on the card is kept.
  const nazwa = isColleague ? nazwaLubEmail(person) : (polecenie?.nazwa ?? '')
  // An amount that cannot be read becomes 0, and so does a negative one: -200 is stored as 0.
  return { uid, nazwa, premia: Math.max(0, readMoney(premia) ?? 0), wyplacona, kiedy: nowIso() }
}

/**
 * Cleans the contact data first and then gathers every faulty field, so the screen can mark them
 * all at once. With the name 'A', the surname 'Nowak' and the rest empty, `pola` is ['imie']: one
 * letter is too short, while an empty phone is allowed, and so is an empty e-mail unless
 * `needsEmail` is set.
 */
function checkedPerson(given: Record<keyof typeof person, string>, needsEmail = false) {
  const imie = oczyscTekst(given.imie).slice(0, 60)
  const nazwisko = oczyscTekst(given.nazwisko).slice(0, 80)
  const email = toLowerTrimmed(given.email)
  const telefon = przytnij(given.telefon, 24)
  const pola = [
    imie.length < 2 && 'imie',
    nazwisko.length < 2 && 'nazwisko',
    (email || needsEmail) && !poprawnyEmail(email) && 'email',
    telefon && phoneDigits(telefon).length < shortestPhone && 'telefon',
  ].filter(Boolean)
  if (pola.length > 0) throw recruitmentRefusal('pola', { pola })
  return { imie, nazwisko, email, telefon }
}

async function addCandidate(
  call: Call<'signed-in'>,
  given: Extract<Action, { akcja: 'dodaj' }>,
): Promise<{ id: string }> {
  const { documents, caller } = call
  const orgId = officeOfCaller(caller)
  // The e-mail is required only when a letter is to be sent; a candidate may be added without one.
  const whoHeIs = checkedPerson(given, given.wyslijEmail)
  const offer = given.ofertaId ? await offerOfOffice(documents, orgId, given.ofertaId) : null
  // Whatever kind the screen sent, the document added here is stored as a CV.
  const cv = given.plik && (await readGivenFile({ ...given.plik, rodzaj: 'cv' }))
  if (cv?.fault) throw recruitmentRefusal(cv.fault)

  const kiedy = nowIso()
  const entry = (co: string): WpisKandydata => ({ kiedy, kto: caller.email, co })
  const notatka = przytnij(given.notatka, longestNote)
  // Everything that can be refused above is settled before this call. The offer's title, town and
  // office name are copied to the card, so later changes to the offer do not reach it.
  const id = await storeCandidate(
    call,
    {
      orgId,
      ...whoHeIs,
      miasto: przytnij(given.miasto, 80),
      zrodlo: normalizujZrodlo(given.zrodlo),
      zrodloWpisu: 'reczne',
      ...(offer && {
        stronaId: offer.id,
        oferta: { tytul: offer.tytul, miasto: offer.miasto, nazwaBiura: offer.nazwaBiura },
      }),
      ...(given.jezyk && { jezyk: given.jezyk }),
      utworzono: kiedy,
      historia: [entry('Dodany ręcznie'), ...(notatka ? [entry(`Notatka: ${notatka}`)] : [])],
    },
    { files: cv ? [cv.file] : [], sendsMail: given.wyslijEmail },
  )
  return { id }
}
