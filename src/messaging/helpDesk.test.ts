/*
 * Runs sendChatMessage and the help desk behind it, with the model, the alarm, the toast and the
 * database replaced by mocks. Messages are observed through the batch's create call, whose second
 * argument is the stored message. The answer is produced after sendChatMessage has returned, so
 * the tests wait for it and do not read it at once.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { SessionUser } from '@/core/records/user'
import { supportAddress } from '@/core/settings'
import { postAi } from '@/platform/aiGateway'
import { runBatch } from '@/platform/database'
import { wyslijAlarm } from '@/platform/orgChat'
import { setAiToast } from '@/ui/aiToast'
import { sendChatMessage } from './sendChatMessage'

/**
 * vi.mock calls are hoisted above ordinary constants, so the spy that the database factory uses
 * has to be hoisted too.
 */
const { create } = vi.hoisted(() => ({ create: vi.fn() }))
// Only the request is faked; the rest of the module stays real, so the answer's text is still
// extracted by the real code.
vi.mock('@/platform/aiGateway', async (original) => ({ ...(await original<object>()), postAi: vi.fn() }))
vi.mock('@/platform/orgChat', () => ({ wyslijAlarm: vi.fn(async () => ({})) }))
vi.mock('@/ui/aiToast', () => ({ setAiToast: vi.fn() }))
vi.mock('@/platform/database', () => ({
  db: {},
  serverTime: () => null,
  runBatch: vi.fn(async (_db: object, write: (batch: object) => void) => write({ create })),
}))
// Clears the recorded calls, without which the counts of stored messages and alarms would run on
// from test to test.
beforeEach(() => void vi.clearAllMocks())

const user = { uid: 'ja', email: 'ja@biuro.pl', name: 'Jan', orgId: 'biuro' } as SessionUser
const stored = () => create.mock.calls.map(([, message]) => message)

function answerWith(text: string) {
  const answer = { candidates: [{ content: { parts: [{ text }] } }] }
  vi.mocked(postAi).mockResolvedValue({ ok: true, status: 200, answer })
}

// Each row holds the model's answer, the text stored and the number of alarms. An answer that is
// only the tag is stored as an empty text and still raises one alarm; an empty answer becomes the
// apology and raises none.
test.each([
  ['Wzywam specjalistę. [TRANSFER_TO_HUMAN]', 'Wzywam specjalistę.', 1],
  ['[TRANSFER_TO_HUMAN]', '', 1],
  ['Otwórz Kalendarz.', 'Otwórz Kalendarz.', 0],
  ['', expect.stringContaining('straciłem połączenie'), 0],
])('the help desk answers %j', async (answer, text, alarms) => {
  answerWith(answer)
  expect(await sendChatMessage(user, { conversation: supportAddress, text: 'Gdzie "to" jest?' })).toBe(true)
  // Two messages are expected: the question first, then the answer.
  await vi.waitFor(() => expect(stored()).toHaveLength(2))
  expect(stored()[1]).toMatchObject({ text, senderEmail: supportAddress, recipientEmail: user.email, orgId: 'biuro' })
  await vi.waitFor(() => expect(wyslijAlarm).toHaveBeenCalledTimes(alarms))
})

test('a message that is refused is reported as unsent, and asks for no answer', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Refuses just one batch, the one with the user's message.
  vi.mocked(runBatch).mockRejectedValueOnce(new Error('odmowa'))
  expect(await sendChatMessage(user, { conversation: supportAddress, text: 'Pomocy' })).toBe(false)
  expect(setAiToast).toHaveBeenCalledWith({ type: 'error', message: 'Błąd wysyłania: odmowa' })
  expect(postAi).not.toHaveBeenCalled()
})

test('a visitor keeps the capital form of his id', async () => {
  await sendChatMessage(user, { conversation: 'GUEST_a1', text: 'Dzień dobry' })
  // Matching against a list of one also proves that a visitor's conversation gets no automatic
  // answer.
  expect(stored()).toMatchObject([{ recipientEmail: 'guest_a1', guestId: 'GUEST_A1' }])
})
