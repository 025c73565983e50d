/*
 * Turns the model's raw text into voice actions with a fixed set of fields. The text is parsed as
 * JSON, one action or a list is picked from it, and each is rebuilt field by field with the
 * readers from answerValues instead of being copied. Anything the model adds beyond these fields
 * is therefore lost here, and later code can rely on text, day and time having one form.
 */
import { parseAiJson } from '@/core/ai/aiText'
import type { VoiceAction, VoicePayload } from '@/core/ai/voiceCommands'
import { dayOf, fieldsOf, listOf, textOf, timeOf } from '../answerValues'

/** Takes only what the prompt asks for, so that no answer can mark an action as confirmed. Throws on any other text. */
export function readVoiceAnswer(text: string): { actions: VoiceAction[]; feedback: string } {
  const answer = fieldsOf(parseAiJson(text))
  // An empty list passes this check even without an intent. It then gives one action with an empty
  // intent, which the executor does not know and turns into a note.
  if (!answer.intent && !Array.isArray(answer.actions)) throw new Error('No intent in AI response')
  const listed = listOf(answer.actions)
  // A list with entries wins over an intent beside it. Without one, the answer object itself is
  // read as the only action.
  return { actions: (listed.length > 0 ? listed : [answer]).map(actionOf), feedback: textOf(answer.feedback) }
}

/**
 * Names its two keys instead of spreading the value, which keeps out marks such as __confirmed and
 * __target. Those may only be set by the program.
 */
function actionOf(value: unknown): VoiceAction {
  const { intent, payload } = fieldsOf(value)
  return { intent: textOf(intent), payload: payloadOf(payload) }
}

function payloadOf(value: unknown): VoicePayload {
  const given = fieldsOf(value)
  return {
    clientName: textOf(given.clientName),
    phone: textOf(given.phone),
    date: dayOf(given.date),
    time: hourOrTimeOf(given.time),
    newDate: dayOf(given.newDate),
    newTime: hourOrTimeOf(given.newTime),
    message: textOf(given.message),
    title: textOf(given.title),
    content: textOf(given.content),
    listItems: listOf(given.listItems).map(textOf).filter(Boolean),
    status: textOf(given.status),
    filterStatus: textOf(given.filterStatus),
    premium: textOf(given.premium),
    product: textOf(given.product),
    days: textOf(given.days),
  }
}

function hourOrTimeOf(value: unknown): string {
  // A bare hour gets its minutes first: "9" and "9h" become "9:00", which timeOf brings to
  // "09:00". Text such as "9.30" does not match and reaches timeOf as it is.
  return timeOf(textOf(value).replace(/^(\d{1,2})h?$/, '$1:00'))
}
