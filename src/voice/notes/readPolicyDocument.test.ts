/*
 * Pins when a document reaches the model, which answers count as a policy and what is kept of a
 * long text. The gateway is a mock throughout, so each answer or failure is set by the test
 * itself.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { callAiGateway } from '@/platform/aiGateway'
import { readPolicyDocument, shortenDocument } from './readPolicyDocument'

vi.mock('@/platform/aiGateway')
const gateway = vi.mocked(callAiGateway)
// With `void` the hook returns nothing. Vitest would call a returned function as cleanup, and
// mockReset returns the mock.
beforeEach(() => void gateway.mockReset())

test('a text of 79 characters costs no question, and one of 80 is read', async () => {
  gateway.mockResolvedValue('{"insurer":"PZU"}')
  expect(await readPolicyDocument('x'.repeat(79))).toBeNull()
  expect(gateway).not.toHaveBeenCalled()
  expect(await readPolicyDocument('x'.repeat(80))).toEqual({ insurer: 'PZU' })
})

test('of a document that is no policy nothing else is taken, and a failure is not taken for one', async () => {
  gateway.mockResolvedValue('{"isPolicy":false,"insurer":"PZU"}')
  expect(await readPolicyDocument('x'.repeat(80))).toEqual({ isPolicy: false })
  gateway.mockResolvedValue('{}')
  await expect(readPolicyDocument('x'.repeat(80))).rejects.toThrow('no record')
  gateway.mockRejectedValue(new Error('502'))
  await expect(readPolicyDocument('x'.repeat(80))).rejects.toThrow('502')
})

test('a long document keeps its beginning and the pieces about the cover', () => {
  // The telling piece is 18 + 1482 = 1500 characters and starts at 26,400, just behind eight whole
  // dull pieces, so one slice holds it exactly.
  const [head, dull, telling] = ['a'.repeat(14_400), 'b'.repeat(12_000), `Suma ubezpieczenia${'c'.repeat(1482)}`]
  expect(shortenDocument(head + dull + telling + dull)).toBe(`${head} ${telling}`)
  expect(shortenDocument(head + dull)).toBe(head)
})
