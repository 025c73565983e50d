/*
 * Builds the prompt that asks a model to sort an agent's spoken sentence into one or several
 * intents, each with a payload and a short feedback. intentDefinitions is the one source of the
 * intents: its keys give both the VoiceIntent type and the printed list of actions. The status
 * names come from the list that the voice actions keep, so the prompt follows it.
 * voiceCommandPrompt puts the language rule first and the utterance last, with the time, the rules
 * and the JSON pattern in between.
 */
import { saidWords } from '@/core/ai/personalData'
import { intlLocale } from '@/core/texts/text'
import { localDateKey } from '@/core/time/today'
import { spokenStatuses } from '../actions/spokenStatus'
import { languageOverride } from './promptParts'

/**
 * Must stand above intentDefinitions, whose template strings read it while the module loads.
 * NIESTANDARDOWY is left out so that the model isn't offered it as an answer.
 */
const statusNames = spokenStatuses
  .filter((status) => status !== 'NIESTANDARDOWY')
  .map((status) => `"${status}"`)
  .join(', ')

/**
 * Each key is the exact word expected back as "intent", and the text beside it is what the model
 * chooses by. The texts draw the line between close cases: "remind me about him in three days" is
 * FOLLOW_UP_LATER with days 3, moving a meeting is RESCHEDULE_EVENT, and dropping it with no new
 * date is CANCEL_MEETING.
 */
const intentDefinitions = {
  CREATE_CHECKLIST:
    'any list, checklist or enumeration of items to buy, do or bring. Trigger words in any language: list, checklist, liste, lijst, elenco, lista, λίστα, список, zoznam, seznam, Checkliste, todo, to-do.',
  SCHEDULE_EVENT:
    'a new calendar event with a date or time, personal appointments included (hairdresser, fryzjer, Friseur, coiffeur, doctor, lekarz, Arzt, dentist, dentysta, gym, siłownia). Any event with a time or date is this intent. Always return the time as HH:MM: "7 rano", "7h du matin", "7 in the morning", "um 7 Uhr" give "07:00"; "15" or "15h" give "15:00".',
  RESCHEDULE_EVENT:
    'moving an existing meeting or private event to a new date or time. date and time say where it stands now, newDate and newTime where it goes.',
  CANCEL_MEETING: 'cancelling or removing an existing meeting or private event entirely, with no new date given.',
  CREATE_TASK: 'a single task with a deadline.',
  CREATE_LEAD:
    'adding a brand-new client dictated on the spot. clientName is required, phone and product are optional.',
  FOLLOW_UP_LATER:
    'snooze: remind later about a client without a specific date ("in three days", "in a week"). days is the number of days from today; a specific date goes into date instead.',
  SEND_SMS: 'send or write an SMS to a client.',
  CALL_CLIENT: 'call a client.',
  FIND_CLIENT: 'find or open a client card.',
  UPDATE_LEAD_STATUS: `change a client's stage or status. status must be one of ${statusNames}, never translated.`,
  READ_SCHEDULE: 'show the calendar for today or tomorrow.',
  FILTER_DATA: `show or filter clients by a status. filterStatus must be one of ${statusNames}, never translated.`,
  UPDATE_PROFILE: `update a client's monthly premium and/or product (a spoken premium of 150 gives premium "150").`,
  SAVE_NOTE:
    'a plain note or piece of information. When the note is about a specific client (for example a recap of a conversation), always set clientName exactly as spoken.',
}

/**
 * Taken from the keys, so the type and the list printed for the model can't drift apart.
 */
export type VoiceIntent = keyof typeof intentDefinitions

/**
 * A pattern to be read, not parsed: `0.0 to 1.0` isn't JSON, and the strings describe what belongs
 * in them. "days" and "date" are alternatives, since "days" is wanted only when no date was given.
 */
const singleAnswer = `{
  "intent": "one of the actions above",
  "confidence": 0.0 to 1.0,
  "payload": {
    "clientName": "the client's name as mentioned; for notes exactly as spoken",
    "phone": "phone number if given",
    "date": "YYYY-MM-DD",
    "time": "HH:MM",
    "newDate": "YYYY-MM-DD, for a reschedule",
    "newTime": "HH:MM, for a reschedule",
    "message": "SMS body if given",
    "title": "descriptive title in the interface language",
    "content": "note content in the interface language",
    "listItems": ["single item", "single item"],
    "status": "the new status",
    "filterStatus": "status to filter the clients by",
    "premium": "new monthly premium, digits only",
    "product": "new product or insurance type",
    "days": "whole number of days from today, only when no date was given"
  },
  "feedback": "short confirmation in the interface language"
}`

/**
 * `now` defaults to the moment of the call; a test passes its own to fix the clock.
 */
export function voiceCommandPrompt(utterance: string, now = new Date()): string {
  // Given in words for the weekday, while localDateKey below adds the YYYY-MM-DD form that the
  // answer must use. These and getFullYear go by the local zone, so they agree on the day and the
  // year even just after midnight on New Year.
  const day = now.toLocaleDateString(intlLocale(), { dateStyle: 'full' })
  const time = now.toLocaleTimeString(intlLocale(), { timeStyle: 'short' })
  // Gives lines such as "- CALL_CLIENT: call a client.", in the order in which the object lists
  // them.
  const actions = Object.entries(intentDefinitions).map(([intent, meaning]) => `- ${intent}: ${meaning}`)

  // Two of the rules by example. If today is 2026-07-26, "25 lipca" has passed and gives
  // 2027-07-25, while "3 září" gives 2026-09-03. A recap that mentions a price and a call on
  // Friday gives three actions with the same clientName: SAVE_NOTE with the whole recap,
  // UPDATE_LEAD_STATUS with "Umówiony", and SCHEDULE_EVENT.
  return `${languageOverride()}
Every text value of your answer (title, content, feedback, listItems) must be written in that interface language.

You are the voice command centre of KELVO, working for an insurance agent. Recognise the intent of a natural spoken utterance.

TIME CONTEXT: Today: ${day} (${localDateKey(now)}), ${time}.

AVAILABLE ACTIONS:
${actions.join('\n')}

RULES:
- For a checklist, listItems must be a list of single items and the title descriptive (a shopping list is titled so), never a generic "Checklist".
- For SMS and calls, clientName is the name mentioned and message is the SMS body when one was given.
- Compute relative dates ("tomorrow", "next week", "on Friday", "za miesiąc", "za tydzień" and the like) into YYYY-MM-DD. A day with a month name in any language ("25 lipca", "3 září", "15 août") takes the current year, ${now.getFullYear()}, and the next year when that day has already passed this year.
- When one utterance asks for several actions (a note and a calendar entry, for example), return an "actions" list with one element per requested action, each with its own intent, payload and feedback. Never pick only one. A single action may come in either form.
- Call summary: split a free recap of a conversation with a client into several actions with the same clientName: one SAVE_NOTE holding the whole recap as content, plus an UPDATE_LEAD_STATUS only when clearly implied (a price or interest mentioned gives "Umówiony"), plus a SCHEDULE_EVENT when a concrete follow-up date or time was said. Never invent a status change or a date that was not said.

RETURN CLEAN JSON, either for one action:
${singleAnswer}
or for several:
{ "actions": [{ "intent": "...", "payload": { ... }, "feedback": "..." }] }

AGENT UTTERANCE: "${saidWords(utterance)}"`
}
