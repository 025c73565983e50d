import { expect, test } from 'vitest'
import { changesEntry } from '@/core/leads/changesEntry'
import type { LeadFields } from '@/core/records/lead'
import { withCompanysNewName } from './withCompanysNewName'

const company: LeadFields = { clientType: 'Instytucja', name: 'Budomax', companyName: 'Budomax' }
const renamed = { ...company, companyName: 'Budimax SA' }
const typed = (day: number, before: LeadFields, changes: LeadFields) => ({
  ...changesEntry(before, changes, 'ewa@biuro.pl')!,
  date: `2026-05-0${day}T10:00:00.000Z`,
})
const misspelt = { companyName: 'Budimaks' }
const inPortfolio = typed(1, { name: 'Budo', companyName: 'Budo' }, company)
const toNewName = [typed(2, company, misspelt), typed(3, misspelt, { companyName: 'Budimax SA' })]
const backInLists = typed(4, { name: 'Budimax SA' }, { name: 'Budomax' })

test.each<[string, LeadFields | null, LeadFields, string]>([
  ['renamed', company, renamed, 'Budimax SA'],
  ['renamed when lists did not follow', null, { ...renamed, history: toNewName }, 'Budimax SA'],
  ['renamed so after a change of both names', null, { ...renamed, history: [inPortfolio, ...toNewName] }, 'Budimax SA'],
  ['then called otherwise there', null, { ...renamed, history: [...toNewName, backInLists] }, 'Budomax'],
  ['given a name for lists together with its new one', company, { ...renamed, name: 'Jan Lis' }, 'Jan Lis'],
  ['known by its contact person', { ...company, name: 'Jan Lis' }, { ...renamed, name: 'Jan Lis' }, 'Jan Lis'],
  ['whose new name was emptied', company, { ...company, companyName: '' }, 'Budomax'],
  ['of a private person', { ...company, clientType: 'Osoba' }, { ...renamed, clientType: 'Osoba' }, 'Budomax'],
])('lists show a company that was %s by the right name', (_what, before, after, name) => {
  expect(withCompanysNewName(before, after).name).toBe(name)
})
