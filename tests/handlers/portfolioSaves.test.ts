// The portfolio's window is opened on a client, one small thing is done there, and he is saved. Whatever else his record
// holds stays as it was, wherever he came from, and so does all that was sold to him.
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { sameValue } from '@/core/database/storedValues'
import { newId } from '@/core/database/ids'
import { leadPath, leadsCollection } from '@/core/database/paths'
import { clientPolicies, isPaidByHead, samePolicy } from '@/core/policies/policies'
import { portfolioTotals } from '@/core/policies/portfolioTotals'
import { followsPeople } from '@/portfolio/policy/policyForm'
import { countedSales } from '@/core/policies/sales'
import type { Lead } from '@/core/records/lead'
import type { PolicyCategoryId } from '@/core/records/policy'
import { isoDateInDays } from '@/core/time/today'
import { handleImportFile } from '@/leads/importExport/importLeads'
import { handleConfirmSale } from '@/leads/sale/confirmSale'
import {
  type ChangeForm,
  changeMembers,
  currentPolicy,
  editPolicy,
  openClientForm,
  setContact,
  switchPolicy,
  typeInstalment,
  withId,
} from '@/portfolio/client/clientForm'
import { addPanelEntry, emptyPanel } from '@/portfolio/client/panelEntry'
import { saveClient } from '@/portfolio/client/saveClient'
import type { TestPerson } from '@server/testing/startTestServer'
import { closeTabsAnd, openPageAs } from '../support/officeTabs'
import { page } from '../support/pageDatabase'
import { startTestOffice, type TestOffice } from '../support/testOffice'

// The support module is imported inside the factory because Vitest lifts the mock above the
// imports, where an ordinary import would not be ready. `original` lets the page's version build
// on the real module.
vi.mock('@/platform/database', async (original) => (await import('../support/pageDatabase')).withPageDatabase(original))

let server: TestOffice
let agent: TestPerson
let root: ReturnType<typeof openPageAs>
/**
 * The agent's stored preferences, the opened forms and the totals all use these same rates. If
 * they differed, a save could change figures for a reason the test is not after.
 */
const rates = { commissionPercent: '30', bonusUpfront: '10', groupCommissionPercent: '20' }

beforeAll(async () => {
  server = await startTestOffice()
  agent = await server.addPerson('agent', { financialPreferences: rates })
  const user = { uid: agent.uid, email: agent.email, orgId: 'biuro', role: 'Doradca' }
  root = openPageAs(server.url, agent, { user, apkUst: {}, setApkPoSprzedazy() {}, setImportReport() {} })
})
afterAll(() => closeTabsAnd(server))

/**
 * Each change is a function from one form to the next, applied in order to a form opened on
 * `lead`. That record may be older than the stored one, which is how the test saves over a
 * colleague's change.
 */
async function save(lead: Lead, changes: readonly ChangeForm[], isNew = false): Promise<void> {
  const form = changes.reduce((now, change) => change(now), openClientForm(lead, rates, { isNew }))
  expect(await saveClient(page.db, form, { email: agent.email, orgId: 'biuro', owner: agent })).toBe(true)
}

// Where clients come from

type ClientType = NonNullable<Lead['clientType']>
type Origin = (name: string, clientType: ClientType, kinds: readonly PolicyCategoryId[]) => Promise<string>

/** Nobody knows when they were sold what they have. */
const outOfList: Origin = async (name, clientType, kinds) => {
  // The list has no column for the type of client; the tax number is all that sets an institution
  // apart here.
  const nip = clientType === 'Instytucja' ? '5260001246' : ''
  // One string fills four cells, as the rows are joined with semicolons later: `Warta;motor;Jan
  // 0;1000` is insurer, product, number and yearly premium. Several policies make several rows
  // with the same name and phone. Without a policy three cells stay empty and only the premium of
  // 2400 is given.
  const policies = kinds.map((kind, place) => `Warta;${kind};${name} ${place};1000`)
  const rows = (policies.length > 0 ? policies : [';;;2400']).map((policy) => [
    name,
    '600100200',
    nip,
    'Polisa sprzedana',
    policy,
  ])
  const header = ['Nazwa', 'Telefon', 'NIP', 'Status', 'Ubezpieczyciel', 'Produkt', 'Numer polisy', 'Składka roczna']
  // Stands in for the lookups of the import: there are no clients yet and nobody was handed over,
  // so no row meets an earlier record.
  const nobody = {
    loadLeads: async () => [],
    findHandedOver: async () => ({ gone: new Set<never>(), unclear: new Set<never>(), withPolicy: new Set<never>() }),
  }
  const file = new Blob([[header, ...rows].map((cells) => cells.join(';')).join('\n')])
  await handleImportFile({ ...root, owner: root.user, actingAs: null, ...nobody }, file)
  const leads = await server.documents.list<Lead>([leadsCollection])
  return leads.find((lead) => lead.name === name)!.id
}

const soldHere: Origin = async (name, clientType, kinds) => {
  const id = await server.addLead(agent, { name, clientType })
  for (const policyCategory of kinds) {
    // Sales follow one another on the same card, one for each kind. The sums agree with quarterly
    // payment: four instalments of 3600 make 14400.
    await handleConfirmSale(root, id, {
      ...{ amount: '14400.00', monthlyAmount: '3600', paymentFrequency: 'quarterly', insurer: 'PZU', policyCategory },
      ...{ product: policyCategory, policyNumber: 'W toku', startDate: isoDateInDays(0), endDate: isoDateInDays(364) },
      ...{ durationLabel: '1 rok', strategicNotes: '' },
    })
  }
  return id
}

const onExchange: Origin = async (...client) => {
  const id = await soldHere(...client)
  const { status, orgId } = await server.storedLead(id)
  const listing = { status: 'strefa_wymiany', orgId: 'kelvo-lead-market', originalOwnerId: agent.uid }
  // The listing is written straight to the record, and status and office from before go into
  // `beforeListing`, read while the card still has them.
  await server.documents.update(leadPath(id), { ...listing, beforeListing: { status, orgId } })
  return id
}

/**
 * The kinds are ignored: whatever is asked for, the form saves one policy, for three people. The
 * test counts on that when it checks the number of policies.
 */
const enteredHere: Origin = async (name, clientType) => {
  const lead: Lead = { id: newId(), clientType, status: 'Polisa sprzedana' }
  const people = changeMembers(() => ['Ola', 'Ewa', 'Jan'].map((one) => withId({ name: one })))
  await save(lead, [setContact({ name, companyName: name }), people, typeInstalment('33,33')], true)
  return lead.id
}

// What is done with them

const ofActive = (lead: Lead, ...fields: string[]) => {
  // The active policy is stored twice, by itself and in the list, so a change shows at two paths.
  // With the active one in second place, `members` gives `activePolicy/members` and
  // `policies/1/members`.
  const place = clientPolicies(lead).findIndex((policy) => samePolicy(policy, lead.activePolicy))
  return fields.flatMap((field) => [`activePolicy/${field}`, `policies/${place}/${field}`])
}

const addPerson = changeMembers((all) => [...all, withId({ name: 'Ola Nowa' })])
/**
 * Takes off the last person, which undoes `addPerson` only when it comes straight after it.
 */
const removePerson = changeMembers((all) => all.slice(0, -1))

interface Thing {
  changes: ChangeForm[]
  /** The paths of all that may differ then. */
  differs: string[]
}

/**
 * Built from the record as it is now, because what may differ depends on it: the place of the
 * active policy, whether it is priced by head, whether there is another one.
 */
function smallThings(lead: Lead): Record<string, Thing> {
  const opened = openClientForm(lead, rates)
  const { currentId, policies } = opened
  const { policyCategory } = currentPolicy(opened)
  const isSumForAll = isPaidByHead(lead, lead.activePolicy) && !followsPeople(lead, lead.activePolicy ?? {})
  // Has to differ from the present kind, or putting it back would test nothing: a group policy
  // turns into motor, anything else into group.
  const otherKind = policyCategory === 'group' ? 'motor' : 'group'
  const panel = (entry: object) => addPanelEntry({ ...emptyPanel, policyId: currentId, ...entry }, agent.email)
  const always = {
    nothing: { changes: [], differs: [] },
    'a note': { changes: [panel({ note: 'Rozmowa' })], differs: ['history'] },
    'a phone': { changes: [setContact({ phone: newId().slice(0, 9) })], differs: ['history', 'phone'] },
    // Where it was the sum for all, it is one person's price from now on.
    'a premium that is put back': {
      changes: [typeInstalment('7'), typeInstalment(opened.instalment)],
      differs: isSumForAll ? ofActive(lead, 'isPricedByHead') : [],
    },
    'a kind that is put back': {
      changes: [otherKind, policyCategory].map((kind) => editPolicy({ policyCategory: kind })),
      differs: [],
    },
  }
  // Status, people and switching are tried only where the record has a policy; without one, just
  // the things above remain.
  if (clientPolicies(lead).length === 0) return always
  const isPricedByHead = !!lead.activePolicy?.isPricedByHead
  // Undefined when there is a single policy. Spreading that below adds nothing, so both looks at
  // another policy drop out.
  const other = policies.find(({ id }) => id !== currentId)?.id
  const look = (...ids: string[]) => ids.map((id) => switchPolicy(id))
  return {
    ...always,
    'a status': {
      changes: [panel({ mode: 'unpaid', comment: 'Przypomnieć' })],
      differs: ['history', ...ofActive(lead, 'policyStatus', 'activeSince')],
    },
    'a person': {
      changes: [addPerson],
      differs: [
        ...ofActive(lead, 'members', ...(isPricedByHead ? ['premium'] : [])),
        ...(isPricedByHead ? ['amount'] : []),
      ],
    },
    'a person who is taken off again': { changes: [addPerson, removePerson], differs: [] },
    ...(other && {
      'a look at another policy and back': { changes: look(other, currentId), differs: [] },
      'a look at another policy': { changes: look(other), differs: ['activePolicy', 'amount', 'policyType'] },
    }),
  }
}

/** All values by their paths. Of a first sale the record holds no list yet. */
function valuesOf(lead: Lead): Record<string, unknown> {
  // The stored list is set aside and `clientPolicies` used in its place, so a first sale is
  // comparable before and after its list is written. Policies are taken apart one level deep:
  // `policies/0/premium` is a path, while `members` is compared as a whole.
  const { activePolicy, policies: _, ...fields } = lead
  const listed = clientPolicies(lead).map((policy, place) => [`policies/${place}`, policy] as const)
  const inPolicies = [['activePolicy', activePolicy ?? {}] as const, ...listed].flatMap(([path, policy]) =>
    Object.entries(policy).map(([field, value]) => [`${path}/${field}`, value]),
  )
  return { ...fields, ...Object.fromEntries(inPolicies) }
}

function differences(before: Lead, after: Lead): string[] {
  const [old, now] = [valuesOf(before), valuesOf(after)]
  // The keys of both records are joined, so a field that appeared or vanished counts as a
  // difference too.
  return Object.keys({ ...old, ...now }).filter((path) => !sameValue(old[path], now[path]))
}

const figuresOf = (lead: Lead) => [
  countedSales(lead).map(({ time, seller, premium }) => [time, seller, premium]),
  portfolioTotals(lead, rates),
]

test.each<[origin: string, from: Origin, kinds: PolicyCategoryId[]]>([
  ['out of a list, without a policy', outOfList, []],
  ['out of a list', outOfList, ['motor']],
  ['out of a list, with three policies', outOfList, ['motor', 'property', 'group']],
  ['sold here', soldHere, ['group']],
  ['sold here three times', soldHere, ['motor', 'life', 'group']],
  ['on the exchange', onExchange, ['life']],
  ['on the exchange, with three policies', onExchange, ['life', 'motor', 'group']],
  ['entered in the portfolio', enteredHere, []],
])('of a client %s, a save changes one thing', async (origin, from, kinds) => {
  for (const clientType of ['Osoba', 'Instytucja'] as const) {
    const id = await from(`${origin} ${clientType}`, clientType, kinds)
    expect(clientPolicies(await server.storedLead(id))).toHaveLength(from === enteredHere ? 1 : kinds.length)
    // The names are collected once, but each round builds its thing anew from the card just read,
    // since earlier saves have changed it.
    for (const name of Object.keys(smallThings(await server.storedLead(id)))) {
      for (const isChangedElsewhere of [false, true]) {
        const opened = await server.storedLead(id)
        const { changes, differs } = smallThings(opened)[name]
        // The colleague writes after the card was opened and before `before` is read. The form is
        // then out of date, and losing his notes on saving would show up as a difference.
        if (isChangedElsewhere) await changeElsewhere(opened)
        const before = await server.storedLead(id)
        await save(opened, changes)
        const after = await server.storedLead(id)
        // Paths are matched by their beginning, so `activePolicy` allows every field below it.
        const others = differences(before, after).filter((path) => !differs.some((one) => path.startsWith(one)))
        const what = `${clientType}, ${name}${isChangedElsewhere ? ', changed elsewhere' : ''}`
        // `what` stands on both sides just to name the case when the check fails.
        expect([what, others]).toEqual([what, []])
        // Works both ways: where nothing may differ the records must be equal, and where something
        // may, the save must really have changed something.
        expect([what, differs.length > 0]).toEqual([what, !sameValue(before, after)])
        if (!differs.includes('amount')) expect(figuresOf(after)).toEqual(figuresOf(before))
      }
    }
  }
})

/** A colleague notes something on the client, and on his first policy. */
async function changeElsewhere(lead: Lead): Promise<void> {
  // After a first sale there may be no list. `first` is then undefined, the active policy is
  // compared with itself, and the note goes there alone. Where a list exists, its first policy
  // gets the note, and the active copy too if it is the same one, so that the two stay alike.
  const [first, ...others] = lead.policies ?? []
  const notes = newId()
  const isActive = samePolicy(first ?? lead.activePolicy, lead.activePolicy)
  await server.documents.update(leadPath(lead.id), {
    stickyNote: notes,
    ...(first && { policies: [{ ...first, notes }, ...others] }),
    ...(isActive && lead.activePolicy && { activePolicy: { ...lead.activePolicy, notes } }),
  })
}
