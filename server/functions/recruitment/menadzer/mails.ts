/*
 * Sends letters to a candidate and notes on his card what went out. The card is loaded under the
 * caller's rights, then each action goes its own way: the confirmation, a template of the office,
 * a rejection or an invitation from the bench. Sending reports a fault as a value, and `outcomeOf`
 * decides whether that refuses the request. A rejection differs: the card changes first, and a
 * letter that fails afterwards does not undo it.
 */
import { z } from 'zod'
import { arrayUnion, type Stored } from '@/core/database/documents'
import { candidatesCollection } from '@/core/database/paths'
import type { Kandydat, WpisKandydata } from '@/core/records/recruitment'
import { linkOfertyPracy } from '@/core/recruitment/jobLink'
import { mayBeConfirmed } from '@/core/recruitment/confirmation'
import { findStage, stageChange } from '@/core/recruitment/stages'
import { translateInto } from '@/core/texts/text'
import { przytnij } from '@/core/texts/textTools'
import { nowIso } from '@/core/time/today'
import { mailCandidate, type MailFault } from '../../../recruitment/candidateMail'
import { sendConfirmation } from '../../../recruitment/confirmation'
import { candidateOf, offerOfOffice } from '../../../recruitment/officeOfCaller'
import { recruitmentRefusal } from '../../../recruitment/refusal'
import { templatesOf } from '../../../recruitment/templates'
import type { Call } from '../../frame/serverFunction'

const kandydatId = z.string().min(1).max(100)

export const mailActions = [
  z.object({ akcja: z.literal('potwierdzenie'), kandydatId }),
  z.object({
    akcja: z.literal('szablon'),
    kandydatId,
    rodzaj: z.string(),
    termin: z
      .string()
      .default('')
      .transform((text) => przytnij(text, 120)),
  }),
  z.object({
    akcja: z.literal('odmowa'),
    kandydatId,
    powod: z.string().transform((text) => przytnij(text, 200)),
    email: z.boolean().default(false),
    lawka: z.boolean().default(false),
  }),
  z.object({ akcja: z.literal('lawka_zapros'), kandydatId, ofertaId: z.string() }),
] as const

type Action = z.output<(typeof mailActions)[number]>

export async function mailToCandidate(call: Call<'signed-in'>, action: Action): Promise<object | void> {
  const { documents, caller } = call
  const candidate = await candidateOf(documents, caller, action.kandydatId)
  switch (action.akcja) {
    case 'potwierdzenie': {
      const outcome = await sendConfirmation(call, candidate.id, {
        from: mayBeConfirmed,
        sender: caller.email,
      })
      // Only the confirmation can end this way, so it is dealt with before `outcomeOf`, which
      // knows mail faults alone.
      if (outcome === 'juz_wyslane') throw recruitmentRefusal(outcome)
      return outcomeOf(outcome)
    }
    case 'szablon':
      return outcomeOf(await sendTemplate(call, candidate, action.rodzaj, action.termin))
    case 'odmowa':
      return reject(call, candidate.id, action)
    case 'lawka_zapros':
      return inviteFromBench(call, candidate, action.ofertaId)
  }
}

/** A mail that only failed to go out is no refusal: the rest was done. */
function outcomeOf(fault: MailFault | null): object | void {
  // These two refuse the request. Any other fault is answered with `ok: false` and its code, and
  // no fault gives an empty answer.
  if (fault === 'limit' || fault === 'brak_emaila') throw recruitmentRefusal(fault)
  if (fault) return { ok: false, success: false, kod: fault }
}

async function sendTemplate(
  call: Call<'signed-in'>,
  candidate: Stored<Kandydat>,
  kind: string,
  termin = '',
): Promise<MailFault | null> {
  const { documents, caller } = call
  const templates = await templatesOf(documents, candidate.orgId, candidate.jezyk)
  // The kind is free text from the request, so only the templates' own keys count, not names
  // inherited from Object.
  if (!Object.hasOwn(templates, kind)) throw recruitmentRefusal('szablon')
  const { nazwa, temat, tresc } = templates[kind]
  // Refused before sending, since the candidate would otherwise get a letter with a gap where the
  // date belongs.
  if (!termin && `${temat}${tresc}`.includes('{termin}')) throw recruitmentRefusal('brak_terminu')

  const fault = await mailCandidate(call, candidate, { subject: temat, text: tresc, termin, sender: caller.email })
  // After 'przerwano' the letter may have gone out, so it is noted with that doubt. Other faults
  // leave no trace in the history.
  const doubt = fault === 'przerwano' ? ': wysyłanie przerwane, mógł już wyjść' : ''
  // For the template 'Rozmowa' and the date 'wtorek 10:00' the entry is 'E-mail: Rozmowa (wtorek
  // 10:00)'; without a date the brackets go too.
  if (!fault || doubt) await note(call, candidate.id, `E-mail: ${nazwa}${termin && ` (${termin})`}${doubt}`)
  return fault
}

function note({ documents, caller }: Call<'signed-in'>, id: string, co: string): Promise<void> {
  const kiedy = nowIso()
  const entry: WpisKandydata = { kiedy, kto: caller.email, co }
  return documents.update([candidatesCollection, id], { historia: arrayUnion(entry), zaktualizowano: kiedy })
}

async function reject(
  call: Call<'signed-in'>,
  id: string,
  { powod, email, lawka }: Extract<Action, { akcja: 'odmowa' }>,
): Promise<object> {
  const { documents, caller } = call
  const candidate = await documents.transaction(async (tx) => {
    const found = await candidateOf(tx, caller, id)
    // Checked inside the transaction, so of two managers rejecting at once only one succeeds and
    // only one letter is sent.
    if (found.etap === 'odrzucony') throw recruitmentRefusal('juz_odrzucony')
    const kiedy = nowIso()
    const { fields, entry } = stageChange(found, findStage('odrzucony')!, { kto: caller.email, kiedy, powod })
    // The bench needs both the manager's wish and the candidate's consent. Without the consent he
    // is still rejected, just not put on the bench.
    const joinsBench = lawka && found.zgody?.przyszle === true
    tx.update([candidatesCollection, id], {
      ...fields,
      historia: arrayUnion(entry),
      ...(joinsBench && { lawka: { od: kiedy } }),
    })
    // The card as it was before the rejection; the letter needs only his details from it.
    return found
  })
  if (!email) return { email: 'bez' }
  // The rejection is already saved, so an error here must not look like a failed request. It is
  // logged and reported as 'szablon', for example when the template wants a date, which is not
  // passed here.
  const fault = await sendTemplate(call, candidate, 'odmowa').catch((error: unknown) => {
    call.log.warn({ fault: String(error) }, 'a rejected candidate was not told')
    return 'szablon'
  })
  return fault ? { email: 'blad', kod: fault } : { email: 'wyslany' }
}

async function inviteFromBench(
  call: Call<'signed-in'>,
  candidate: Stored<Kandydat>,
  offerId: string,
): Promise<object | void> {
  const { documents, caller } = call
  const offer = await offerOfOffice(documents, candidate.orgId, offerId)
  if (!offer.aktywna) throw recruitmentRefusal('nie_znaleziono')
  // Consent is looked at again when inviting, not only when he was put on the bench.
  if (!candidate.lawka || candidate.zgody?.przyszle !== true) throw recruitmentRefusal('lawka')

  // A card without a language gets the letter in Polish.
  const language = candidate.jezyk ?? 'pl'
  const fault = await mailCandidate(call, candidate, {
    offer,
    subject: translateInto(language, 'server.recruitment.benchSubject'),
    text: translateInto(language, 'server.recruitment.benchText'),
    link: {
      address: linkOfertyPracy(offer.id),
      label: translateInto(language, 'server.recruitment.benchLink'),
    },
    sender: caller.email,
  })
  if (!fault) {
    const title = offer.tytul
    // Dotted keys leave `lawka.od` in place. A later invitation replaces the title here, while the
    // history keeps an entry for both.
    await documents.update([candidatesCollection, candidate.id], {
      'lawka.zaproszono': nowIso(),
      'lawka.oferta': title,
    })
    await note(call, candidate.id, `E-mail: zaproszenie do oferty „${title}”`)
  }
  return outcomeOf(fault)
}
