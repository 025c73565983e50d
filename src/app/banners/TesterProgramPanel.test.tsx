import { fireEvent, render, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { msPerDay } from '@/core/time/days'
import type { SessionUser } from '@/core/records/user'
import { setDocument, updateDocument } from '@/platform/database'
import { dismissSurvey, isSurveyDue } from './testerProgram'
import { TesterProgramPanel } from './TesterProgramPanel'

vi.mock('@/platform/database', () => ({
  db: {},
  onConnectionChange: () => {},
  setDocument: vi.fn(),
  updateDocument: vi.fn(),
}))

afterEach(() => localStorage.clear())

function showOnDay(day: number, profile: Partial<SessionUser> = {}) {
  const createdAt = new Date(Date.now() - (day + 0.5) * msPerDay).toISOString()
  return render(
    <TesterProgramPanel user={{ uid: 'ewa', email: 'ewa@example.com', createdAt, ...profile } as SessionUser} />,
  )
}

const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }))

test.each([
  [9, {}, /^$/],
  [10, {}, /od 10 dni/],
  [12, {}, /od 12 dni/],
  [11, { testerFeedbackSubmitted: true }, /^$/],
  [12, { testerFeedbackSubmitted: true }, /^Dziękujemy za udział/],
  [12, { testerProgramJoinedAt: 'never' }, /^$/],
])('day %i with %o shows %s', (day, profile, text) => {
  expect(showOnDay(day, profile).container.textContent).toMatch(text)
})

test('a closed invitation comes back once, a day later', () => {
  const start = 100 * msPerDay
  dismissSurvey(start)
  expect([isSurveyDue(10, start + msPerDay - 1), isSurveyDue(11, start + msPerDay)]).toEqual([false, true])
  dismissSurvey(start + msPerDay)
  expect(isSurveyDue(40, start + 30 * msPerDay)).toBe(false)
})

test('the survey wants a rating, keeps it over a failed send, and marks the profile at the end', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.mocked(setDocument).mockRejectedValueOnce(new Error('refused')).mockResolvedValue()
  vi.mocked(updateDocument).mockResolvedValue()
  showOnDay(10)
  press('Wypełnij ankietę')
  press('Wyślij opinię')
  await screen.findByText('Wybierz ocenę od 1 do 10.')
  await screen.findByRole('button', { name: 'Wyślij opinię', busy: false })
  expect(setDocument).not.toHaveBeenCalled()

  press('9')
  press('Wyślij opinię')
  await screen.findByText(/Nie udało się wysłać opinii/)
  fireEvent.click(await screen.findByRole('button', { name: 'Wyślij opinię', busy: false }))
  await screen.findByText('Dziękujemy!')
  expect(vi.mocked(setDocument).mock.lastCall?.[2]).toMatchObject({ rating: 9, missing: null, testDay: 10 })

  fireEvent.click(screen.getByText('Zamknij'))
  expect(vi.mocked(updateDocument).mock.lastCall?.[2]).toEqual({ testerFeedbackSubmitted: true })
})
