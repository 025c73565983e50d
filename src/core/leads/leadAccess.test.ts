import { expect, test } from 'vitest'
import { matches } from '../database/query'
import { leadVisibility, possibleOwners } from './leadAccess'

test('an assistant of a whole office sees the clients of every adviser whom she serves', () => {
  const servedBossUids = Array.from({ length: 12 }, (_, index) => `adviser${index}`)
  const condition = leadVisibility({ uid: 'assistant', email: 'assistant@biuro.pl', servedBossUids })
  const isShown = (agentUid: string) => matches(condition, { agentUid }, 'lead')
  expect([...servedBossUids, 'stranger'].filter(isShown)).toEqual(servedBossUids)
})

test('a client is given to nobody who is switched off, and whoever has him already stays named', () => {
  const people = [{ uid: 'anna' }, { uid: 'gone', isBlocked: true }].map((one) => ({
    ...one,
    email: `${one.uid}@b.pl`,
  }))
  const namesFor = (agentUid?: string) => possibleOwners(people, { agentUid }).map(({ uid }) => uid)
  expect(namesFor('anna')).toEqual(['anna'])
  expect(namesFor('gone')).toEqual(['anna', 'gone'])
  expect(namesFor()).toEqual(['anna'])
})
