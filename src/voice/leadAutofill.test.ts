/*
 * Runs `onVoiceAutofill` against a fake server that gives the model's answer, and checks both the
 * form and the returned reason.
 */
import { expect, test, vi } from 'vitest'
import { emptyNewLead } from '@/leads/emptyForms'
import { fakeServer, modelSays } from '@/platform/fakeDevice'
import { onVoiceAutofill } from './leadAutofill'

vi.mock('@/platform/accounts/currentAccount', () => ({ idToken: async () => 'token', checkAccount: () => {} }))

// The second answer parses and even has a client type, yet with an empty name it must leave the
// form untouched.
test.each([
  ['{}', 0],
  ['{"error":"Nie mogę pomóc.","clientType":"Osoba","name":""}', 0],
  ['{"name":"Ewa Gajda"}', 1],
])('what a model makes of a description fills the form, or is told as not understood: %s', async (answer, filled) => {
  fakeServer(modelSays(answer))
  const setNewLead = vi.fn()
  const deps = { newLead: emptyNewLead, givenUpLead: null, setAiToast() {}, setNewLead, setGivenUpLead() {} }
  // The identity function stands in for `whileShown`, so the answer arrives as if the form had
  // stayed open.
  const reason = await onVoiceAutofill(deps, 'Ewa Gajda, księgowa', (answer) => answer)
  expect([setNewLead.mock.calls.length, reason]).toEqual([filled, filled ? '' : '⚠️ AI nie zrozumiało danych.'])
})
