import { expect, test } from 'vitest'
import { arrayUnion } from '@/core/database/documents'
import { collectWrites } from '@/core/database/query'
import {
  callEventsCollection,
  candidatesCollection,
  dataPath,
  leadPath,
  messagesCollection,
} from '@/core/database/paths'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { clientOfWrites, refusedWords } from './refusedWords'

const note = makeHistoryEntry('note', 'Pyta o dom', 'anna@kelvo.example')
const items = [{ id: 'a', text: 'Polisa', completed: false }]

test.each<[string, object, string]>([
  ['a note on a card', { history: arrayUnion(note), status: 'Kontakt', leadScore: 60 }, 'Pyta o dom'],
  ['a list, without what it was made on', { items, over: { content: 'stare' } }, 'Polisa'],
  [
    'an appointment',
    { meetings: arrayUnion({ id: 'm', date: '2027-01-05', time: '10:00', topic: 'Kawa' }) },
    '2027-01-05\n10:00\nKawa',
  ],
  ['a switch', { isPinned: true, labels: ['pilne'] }, ''],
])('of %s the person gets back his own words', (_case, changes, words) => {
  const { writes, update } = collectWrites()
  update(leadPath('jan'), { ...changes })
  expect(refusedWords(writes)).toBe(words)
  expect(clientOfWrites(writes)).toEqual({ leadId: 'jan' })
})

test('a record beside the card names its client itself', () => {
  const { writes, create } = collectWrites()
  create([callEventsCollection, 'one'], { leadId: 'jan', leadName: 'Jan Sobol', day: '2027-01-05' })
  expect(clientOfWrites(writes)).toEqual({ leadId: 'jan', leadName: 'Jan Sobol' })
  expect(refusedWords(writes)).toBe('')
})

test('a note about a candidate is given back', () => {
  const { writes, update } = collectWrites()
  const entry = { kiedy: '2027-01-05T10:00:00.000Z', kto: 'anna@kelvo.example', co: 'Notatka: Dzwonić po 16' }
  update([candidatesCollection, 'ewa'], { historia: arrayUnion(entry), zaktualizowano: entry.kiedy })
  expect(refusedWords(writes)).toBe('Notatka: Dzwonić po 16')
})

test('a message that nobody can read is named by the address that it was written to', () => {
  const { writes, create } = collectWrites()
  create(dataPath(messagesCollection, 'one'), { text: 'Dzień dobry', recipientEmail: 'jan@example.com' })
  expect(clientOfWrites(writes)).toEqual({ leadName: 'jan@example.com' })
  expect(refusedWords(writes)).toBe('Dzień dobry')
})
