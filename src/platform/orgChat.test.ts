import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { callFunction } from './callFunction'
import { pobierzKsiazkeAdresowa, pobierzObecnosc, wyslijOgloszenie } from './orgChat'

vi.mock('./callFunction', () => ({ callFunction: vi.fn() }))

function serverAnswers(status: number, answer: object) {
  vi.mocked(callFunction).mockResolvedValue({ status, ok: status === 200, answer, response: new Response() })
}

beforeEach(() => {
  vi.clearAllMocks()
  vi.useFakeTimers()
})
afterEach(() => void vi.useRealTimers())

test('presence is asked for once a minute for each person', async () => {
  const obecnosc = { 'ewa@inne.pl': '2026-01-05T10:00:00Z' }
  serverAnswers(200, { ok: true, obecnosc })
  expect(await Promise.all([pobierzObecnosc('ada'), pobierzObecnosc('ada')])).toEqual([obecnosc, obecnosc])
  expect(callFunction).toHaveBeenCalledTimes(1)

  serverAnswers(200, { ok: true })
  vi.advanceTimersByTime(59_999)
  expect([await pobierzObecnosc('ada'), await pobierzObecnosc('ola')]).toEqual([obecnosc, {}])
  vi.advanceTimersByTime(1)
  expect(await pobierzObecnosc('ada')).toEqual({})
})

test('the address book is asked for again after a failure, and on demand', async () => {
  serverAnswers(500, {})
  await expect(pobierzKsiazkeAdresowa('ada')).rejects.toThrow('HTTP 500')
  serverAnswers(200, { ok: true, strukturaNazwa: 'Stara' })
  await pobierzKsiazkeAdresowa('ada')

  serverAnswers(200, { ok: true, strukturaNazwa: 'Nowa' })
  const books = [await pobierzKsiazkeAdresowa('ada'), await pobierzKsiazkeAdresowa('ada', { odswiez: true })]
  expect(books.map(({ strukturaNazwa }) => strukturaNazwa)).toEqual(['Stara', 'Nowa'])
})

test.each([
  [200, { ok: false, message: 'Za długie.', error: 'inny' }, 'Za długie.'],
  [403, { error: 'Brak uprawnień.' }, 'Brak uprawnień.'],
])('an announcement answered with %i %j fails with the reason', async (status, answer, reason) => {
  serverAnswers(status, answer)
  await expect(wyslijOgloszenie('Zebranie')).rejects.toThrow(reason)
  expect(callFunction).toHaveBeenCalledWith('czatOrganizacji', { akcja: 'ogloszenie', tekst: 'Zebranie' })
})
