import { expect, test } from 'vitest'
import { grupujCeleWgMiesiaca } from './goalsByMonth'

test("the office's goal and its agents' goals meet in their month", () => {
  const goals = grupujCeleWgMiesiaca([
    { typ: 'agent', agentUid: 'u1', miesiac: '2026-03', skladka: 100 },
    { typ: 'biuro', agentUid: null, miesiac: '2026-03', skladka: 900 },
    { typ: 'agent', agentUid: 'u1', miesiac: '2026-04', skladka: 0 },
  ])
  expect(goals).toEqual({
    '2026-03': { agenci: { u1: 100 }, biuro: 900 },
    '2026-04': { agenci: { u1: 0 }, biuro: null },
  })
})
