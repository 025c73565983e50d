// The answer that the briefing asks for: its keys depend on the kind of event.
import type { EventKind } from '../advice/briefingFacts'

/**
 * This name and `approach_hint` are also keys of the answer, through the shorthand properties
 * below. Renaming the constant would rename the key that the model is asked for.
 */
const pattern_alert = 'Konkretny wzorzec zachowania klienta, z liczbami z historii, albo null'
const approach_hint = 'Jak podejść do tej osoby: styl rozmowy, co ją przekonuje, czego unikać'
/**
 * Has no full stop, since each kind of event continues the sentence in its own way.
 */
const whoTheClientIs = 'Kim jest klient i co mówi jego zachowanie, z faktów, wprost do agenta'

/**
 * The values are instructions to the model, not data. A list with one entry shows that a list is
 * wanted and says what goes into it. The Record type demands an entry for each kind of event.
 */
const ownFields: Record<EventKind, Record<string, string | string[]>> = {
  phone: {
    trainer_assessment: `${whoTheClientIs}. Najwyżej 2-3 zdania`,
    pattern_alert,
    call_goal: 'Jeden konkretny cel tej rozmowy',
    key_question: 'Jedno pytanie warte zadania: kierunek, nie gotowa kwestia',
    objection_ready: 'Co zrobić, gdy klient znów odłoży decyzję: kierunek, nie skrypt',
    approach_hint,
  },
  signing: {
    trainer_assessment: `${whoTheClientIs}, oraz czy agent dobrze poprowadził ten proces`,
    pattern_alert,
    signing_checklist: ['Najwyżej 4 rzeczy do zabrania lub sprawdzenia przed wyjazdem'],
    last_minute_risk: 'Co może w ostatniej chwili zablokować podpisanie, albo null',
    approach_hint,
  },
  offer: {
    trainer_assessment: `${whoTheClientIs}, oraz czy prośba o ofertę to zainteresowanie, czy ucieczka od decyzji`,
    pattern_alert,
    offer_focus: 'Na czym oprzeć ofertę dla tego klienta',
    follow_up_plan: 'Kiedy i jak konkretnie wrócić do klienta po wysłaniu',
    approach_hint: 'Jak wysłać ofertę tej osobie i co zrobić potem',
  },
  meeting: {
    trainer_assessment: `${whoTheClientIs}. Najwyżej 2-3 zdania`,
    pattern_alert,
    meeting_goal: 'Jeden jasny cel spotkania',
    what_was_promised: 'Co zostało ustalone na to spotkanie, albo null',
    talking_points: ['2-3 tematy do poruszenia, każdy z konkretnego faktu'],
    closing_move: 'Jak domknąć to spotkanie',
    approach_hint,
  },
}

/** Below 5 points it is too early to close or to offer more. */
export function isReadyForClosing(score: number): boolean {
  // The limit itself counts: 5 is ready, 4 is not.
  return score >= 5
}

export function briefingTemplate(kind: EventKind, score: number): string {
  const fields = {
    ...ownFields[kind],
    cross_sell_hint: 'Okazja sprzedażowa, która wyraźnie wynika z historii, albo null',
    red_flag: 'Czego nie robić z tym klientem, albo null',
  }
  // Only a meeting has `closing_move`; for the other kinds that name matches nothing.
  const withheld = isReadyForClosing(score) ? [] : ['closing_move', 'cross_sell_hint']
  // A withheld field stays in the template as null instead of vanishing, so the set of keys
  // depends on the kind and not on the score. A meeting with score 4 shows `"closing_move": null`.
  return JSON.stringify(fields, (key, value: unknown) => (withheld.includes(key) ? null : value), 2)
}
