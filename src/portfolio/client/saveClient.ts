import { changesEntry } from '@/core/leads/changesEntry'
import { foldForMatch } from '@/core/foldText'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { isNews } from '@/core/mergeForm'
import { leadPath } from '@/core/paths'
import { officeIdOf } from '@/core/people/roles'
import { isGroupClient, isGroupPolicy, mainMember, policyMembers } from '@/core/policies/policies'
import { enteredPolicies } from '@/core/policies/sales'
import type { HistoryEntry, Lead, LeadFields } from '@/core/records/lead'
import type { Policy, PolicyMember } from '@/core/records/policy'
import { translate } from '@/core/text'
import { nowIso } from '@/core/time/today'
import { arrayUnion, type Database, runTransaction, setDocument } from '@/platform/database'
import { askingFirst } from '@/ui/saveForm'
import type { ClientForm } from './clientForm'
import { changedContact, mergedPolicies, replacedFields } from './mergeClient'

export interface ClientSaver {
  /** Signs what the save writes into the history. */
  email: string
  orgId?: string | null
  /** Whose client a new one becomes. */
  owner: { email: string; uid: string }
}

export const portfolioSource = 'Portfel (Ręcznie)'

/**
 * What is written is decided by the stored record, so that nothing is lost that others wrote meanwhile. Where they
 * changed the same, it is shown first; false when the person then goes back to the window.
 */
export async function saveClient(db: Database, form: ClientForm, saver: ClientSaver): Promise<boolean> {
  const path = leadPath(form.lead.id)
  if (form.isNew) {
    await setDocument(db, path, newClient(form, saver))
    return true
  }
  return askingFirst((shown) =>
    runTransaction(db, async (tx) => {
      const stored = await tx.read<Lead>(path)
      const others = replacedFields(form, stored)
      if (isNews(others, shown)) return others
      const { fields, entries: written } = clientChanges(form, stored, saver.email)
      const replaced = changesEntry(stored, changedContact(form), saver.email)
      const entries = replaced ? [...written, replaced] : written
      tx.update(path, entries.length > 0 ? { ...fields, history: arrayUnion(...entries) } : fields)
      return []
    }),
  )
}

function newClient(form: ClientForm, saver: ClientSaver, now = new Date()): LeadFields {
  const { clientType, status } = form.lead
  const stored = { clientType, status, agentUid: saver.owner.uid }
  const { fields, entries } = clientChanges(form, stored, saver.email, now)
  return {
    ...form.contact,
    ...fields,
    createdAt: nowIso(now),
    agentEmail: saver.owner.email,
    agentUid: saver.owner.uid,
    orgId: officeIdOf(saver),
    deleted: false,
    history: entries,
  }
}

/** What changes on the stored client, and what joins his history. */
export function clientChanges(
  form: ClientForm,
  stored: LeadFields,
  author: string,
  now = new Date(),
): { fields: LeadFields; entries: HistoryEntry[] } {
  const merged = mergedPolicies(form, stored)
  const isGroup = isGroupClient(form.lead)
  const contact = changedContact(form)
  const complete = (given: Policy) => {
    if (isGroup) return isGroupPolicy(form.lead, given) ? paidByCompany(given) : given
    return form.isNew && contact.name ? withNamedClient(given, contact.name) : given
  }
  const policies = enteredPolicies(stored, merged.policies.map(complete), now)
  const policy = policies[merged.policies.indexOf(merged.activePolicy)]
  // The main insured person may be his child, or the first of a company's people.
  const isHimself = (main: PolicyMember | undefined) =>
    !isGroup && [stored.name, contact.name].some((name) => !!name && isSameName(main?.name, name))
  // Of a new client nothing is known yet, on whichever policy his birth date was typed.
  const ownRows = (form.isNew ? [policy, ...policies] : [policy]).map(({ members }) => mainMember(members))
  const birthdate = ownRows.filter(isHimself).find((main) => main?.birthdate)?.birthdate
  // His card may have been corrected since it was written on the policy.
  const opened = form.opened.policies.find(({ id }) => id === form.currentId)
  const isTyped = birthdate !== (mainMember(opened?.members)?.birthdate ?? form.lead.birthdate)
  const isNewSale = stored.status !== statusSprzedana
  const entries = [...form.entries, ...removedPeople(form, author, now)]

  return {
    fields: {
      ...contact,
      name: (contact.name ?? stored.name) || form.contact.companyName || 'Nowy Klient',
      source: stored.source || portfolioSource,
      clientType: stored.clientType ?? 'Osoba',
      ...(birthdate && (isTyped || !stored.birthdate) && { birthdate }),
      activePolicy: policy,
      policies,
      status: statusSprzedana,
      ...(isNewSale && { soldAt: nowIso(now) }),
      amount: policy.premium || '0',
      policyType: [policy.insurer, policy.product].filter(Boolean).join(' - '),
    },
    entries: isNewSale ? [...entries, makeHistoryEntry('sold', saleText(policy), author, now)] : entries,
  }
}

function isSameName(a: string | undefined, b: string): boolean {
  const wordsOf = (name: string | undefined) => foldForMatch(name).split(' ').toSorted().join(' ')
  return wordsOf(a) === wordsOf(b)
}

/** Who was insured until now, as nothing else would tell it. */
function removedPeople({ opened, policies }: ClientForm, author: string, now: Date): HistoryEntry[] {
  return opened.policies.flatMap((before) => {
    const after = policies.find(({ id }) => id === before.id)
    const left = new Set(after?.members.map(({ id }) => id))
    const names = after
      ? before.members.filter(({ id, name }) => name?.trim() && !left.has(id)).map(({ name }) => name)
      : []
    if (names.length === 0) return []
    const policy = [before.insurer, before.product, before.number].filter(Boolean).join(' ')
    const text = `Usunięto z ubezpieczonych (${policy}): ${names.join(', ')}`
    return { ...makeHistoryEntry('system', text, author, now), what: ['auto'] }
  })
}

/** Whose form it is need not be named again beside his birth date. */
function withNamedClient(policy: Policy, name: string): Policy {
  const members = policyMembers(policy)
  const main = mainMember(members)
  if (!main || main.name?.trim()) return policy
  return { ...policy, members: members.map((member) => (member === main ? { ...member, name } : member)) }
}

function paidByCompany(policy: Policy): Policy {
  return { ...policy, paymentFrequency: 'monthly', paymentMethod: 'company_transfer' }
}

function saleText({ insurer = '', product = '', premium }: Policy): string {
  return `Polisa sprzedana: ${insurer} ${product} - ${premium || '0'} ${translate('dashboard.currency')}`
}
