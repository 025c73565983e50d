import { expect, test } from 'vitest'
import { grupujCeleWgMiesiaca } from './goalsByMonth'

test("the office's goal and its agents' goals meet in their month", () => {
  const goals = grupujCeleWgMiesiaca([
    { typ: 'agent', agentUid: 'u1', miesiac: '2026-03', skladka: 100, ustawil: 'u1' },
    { typ: 'biuro', agentUid: null, miesiac: '2026-03', skladka: 900, ustawil: 'm' },
    { typ: 'agent', agentUid: 'u1', miesiac: '2026-04', skladka: 0, ustawil: 'm' },
  ])
  expect(goals).toEqual({
    '2026-03': { agenci: { u1: 100 }, wlasne: ['u1'], biuro: 900 },
    '2026-04': { agenci: { u1: 0 }, wlasne: [], biuro: null },
  })
})
