/*
 * Pins down how a model's raw text becomes actions: which shapes are accepted, which are refused,
 * and what is cleaned or left out on the way.
 */
import { expect, test } from 'vitest'
import { readVoiceAnswer } from './readVoiceAnswer'

test.each([
  ['one action in a fenced block', '```json\n{"intent":"CALL_CLIENT"}\n```', ['CALL_CLIENT']],
  ['a list beside an intent', '{"intent":"A","actions":[{"intent":"B"},{"intent":"C"}]}', ['B', 'C']],
  ['an empty list', '{"actions":[]}', ['']],
])('%s', (_case, answer, intents) => {
  // In the last row the empty list makes the answer itself the single action, and its missing
  // intent reads as an empty string.
  expect(readVoiceAnswer(answer).actions.map(({ intent }) => intent)).toEqual(intents)
})

// The first three hold no usable object. The last is valid JSON, but has neither an intent nor a
// list of actions.
test.each(['', 'null', '{"intent":', '{"feedback":"Zrobione"}'])('%j is no answer', (answer) => {
  expect(() => readVoiceAnswer(answer)).toThrow(Error)
})

test('values are brought into form, and the model can neither confirm an action nor choose a lead', () => {
  const payload = {
    time: 9,
    newTime: '9.30',
    date: 'YYYY-MM-DD',
    premium: 150,
    listItems: ['a', '', {}],
    __leadId: 'x',
  }
  const answer = { intent: 'CANCEL_MEETING', payload, __confirmed: true, __target: { id: 'x' } }
  const [action] = readVoiceAnswer(JSON.stringify(answer)).actions
  // A bare 9 gains its minutes and 9.30 its colon, a date pattern copied from the prompt counts as
  // no date, and list items without text drop out.
  expect(action.payload).toMatchObject({ time: '09:00', newTime: '09:30', date: '', premium: '150', listItems: ['a'] })
  expect(JSON.stringify(action)).not.toContain('__')
})
