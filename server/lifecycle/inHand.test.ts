import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Data } from '@/core/database/documents'
import type { LeadFields } from '@/core/records/lead'
import { mail, ofAgent, openSampleWorld, pathOf, type SampleWorld } from '../access/testing/sampleWorld'
import { couldDo } from './inHand'
import type { Need } from './lifecycle'

let world: SampleWorld
beforeAll(async () => {
  world = await openSampleWorld()
})
afterAll(() => world.close())

const withdrawn = { secretariatMode: 'private' } as const
const sold = { agentUid: 'colleague', agentEmail: mail('colleague') }

const colleagues = ['assistant', 'manager', 'colleague']

/** Who could do it, of an adviser's assistant, her manager, a colleague, a partner of his elsewhere and a stranger. */
test.each<[string, Need, Partial<LeadFields>, string, Data | null, string[]]>([
  ['an order', 'adviser', {}, '', {}, ['assistant']],
  ['an order about whom he keeps to himself', 'adviser', withdrawn, '', {}, ['assistant']],
  ['an answer about whom he keeps to himself', 'answer', withdrawn, '', {}, ['assistant']],
  ["an answer about a colleague's client", 'answer', sold, '', {}, []],
  ['the same, as she manages the office, too', 'answer', sold, 'assistant', { role: 'Manager Zespołu' }, ['assistant']],
  ['a call', 'client', {}, '', {}, ['assistant', 'manager']],
  ['a call to whom he keeps to himself', 'client', withdrawn, '', {}, ['manager']],
  ["a call to a colleague's client by now", 'client', sold, '', {}, ['manager', 'colleague']],
  ['a request', 'office', {}, '', {}, ['assistant', 'manager', 'colleague']],
  ['a request of whom he keeps to himself', 'office', withdrawn, '', {}, ['manager', 'colleague']],
  ["a request of a colleague's client by now", 'office', sold, '', {}, ['manager', 'colleague']],
  ['a call, while she is switched off', 'client', {}, 'assistant', { isBlocked: true }, ['manager']],
  ['a call, once he manages no more', 'client', {}, 'manager', { role: 'Doradca' }, ['assistant']],
  ['a request, once she is elsewhere', 'office', {}, 'colleague', { orgId: 'other' }, ['assistant', 'manager']],
  ['a loan', 'loan', {}, '', {}, ['assistant', 'manager', 'colleague', 'partner']],
  ['a loan, once they are partners no more', 'loan', {}, 'agent', { externalContacts: [] }, colleagues],
  [
    'a loan of whoever has kept him in a former office',
    'loan',
    { orgId: 'former' },
    '',
    {},
    [...colleagues, 'partner'],
  ],
  ['an order, without her account', 'adviser', {}, 'assistant', null, []],
])('%s', async (_what, needs, client, changed, profile, able) => {
  const { documents } = world
  const path = pathOf(`D/users/${changed}`)
  const stored = changed ? await documents.find<Data>(path) : null
  if (stored) await (profile ? documents.update(path, profile) : documents.delete(path))
  const matter = { needs, adviserUid: 'agent', orgId: 'biuro', client: { ...ofAgent, ...client } }
  const people = [...colleagues, 'partner', 'stranger']
  for (const nameOf of [(name: string) => name, mail]) {
    const answers = await Promise.all(people.map((name) => couldDo(documents, nameOf(name), matter)))
    expect(people.filter((_, n) => answers[n])).toEqual(able)
  }
  if (stored) await documents.set(path, stored)
})
