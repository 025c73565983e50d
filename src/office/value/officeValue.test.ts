/*
 * Checks the counting on small records against a fixed moment, so the edges of the window don't
 * depend on the day of the run.
 */
import { expect, test } from 'vitest'
import { officeValue, type OfficeWork } from './officeValue'

const now = Date.parse('2026-03-10T08:00:00Z')
const nothing = { calls: [], requests: [], tasks: [], contacts: [], mails: [] }
/**
 * The address has a capital letter, while the records spell it in lower case: the two must still
 * match.
 */
const summary = (work: object, days = 7) =>
  officeValue({ ...nothing, ...work } as OfficeWork, 'Doradca@biuro.pl', days, now)

// Seven days back is 3 March at 08:00, yet the call at midnight that day counts and the one a
// second earlier doesn't. One of each activity gives 6 + 4 + 12 + 8 = 30 minutes. The adviser's
// own call adds no minutes but is still counted as unanswered.
test('only what others did counts, from the first day of the window on', () => {
  const call = { timestamp: '2026-03-03T00:00:00Z', performedBy: 'ala@biuro.pl', wynik: 'odebral' }
  const mail = { createdAt: '2026-03-09T10:00:00Z', createdBy: 'ala@biuro.pl', status: 'error' }
  expect(
    summary({
      calls: [
        call,
        { ...call, timestamp: '2026-03-02T23:59:59Z' },
        { ...call, performedBy: 'doradca@biuro.pl', wynik: 'nieodebral' },
      ],
      tasks: [
        { status: 'done', doneAt: '2026-03-09T10:00:00Z' },
        { status: 'rejected', doneAt: '2026-03-09T10:00:00Z' },
      ],
      contacts: [
        { outcome: 'handled', handledAt: '2026-03-09T10:00:00Z' },
        { outcome: 'scheduled', handledAt: '2026-03-09T10:00:00Z' },
      ],
      mails: [mail, { ...mail, createdBy: 'doradca@biuro.pl' }],
    }),
  ).toMatchObject({ rozmowy: 1, zlecenia: 1, przychodzace: 1, maile: 1, minuty: 30, nieodebrane: 1 })
})

test('decisions count by the day on which they were asked for, and the oldest question is named whatever its age', () => {
  const requests = [
    { status: 'open', createdAt: '2025-11-01T10:00:00Z', question: 'stare' },
    { status: 'open', createdAt: '2026-03-09T10:00:00Z' },
    { status: 'approved', createdAt: '2026-03-09T10:00:00Z', decidedAt: '2026-03-09T10:30:00Z' },
    { status: 'rejected', createdAt: '2026-03-09T10:00:00Z', decidedAt: '2026-03-09T11:30:00Z' },
    { status: 'approved', createdAt: '2026-02-20T10:00:00Z', decidedAt: '2026-03-09T11:30:00Z' },
    { status: 'withdrawn', createdAt: '2026-03-09T10:00:00Z', decidedAt: '2026-03-09T11:30:00Z' },
    { status: 'approved', createdAt: 'wczoraj', decidedAt: '2026-03-09T11:30:00Z' },
  ]
  // Within 7 days the answers took 30 and 90 minutes, on average 60. The withdrawn request and the
  // one without a readable date give no delay.
  expect(summary({ requests })).toMatchObject({
    decyzji: 2,
    sredniaMs: 3_600_000,
    otwartych: 2,
    czekaNajdluzej: { question: 'stare' },
  })
  // Thirty days reach back to 8 February and take in the request of 20 February.
  expect(summary({ requests }, 30).decyzji).toBe(3)
  expect(summary({}).sredniaMs).toBeNull()
})
