import { expect, test } from 'vitest'
import { matches } from '../database/query'
import { leadVisibility } from './leadAccess'

test('an assistant of a whole office sees the clients of every adviser whom she serves', () => {
  const servedBossUids = Array.from({ length: 12 }, (_, index) => `adviser${index}`)
  const condition = leadVisibility({ uid: 'assistant', email: 'assistant@biuro.pl', servedBossUids })
  const isShown = (agentUid: string) => matches(condition, { agentUid }, 'lead')
  expect([...servedBossUids, 'stranger'].filter(isShown)).toEqual(servedBossUids)
})
