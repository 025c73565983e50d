// Lays what was changed in the window over the client as he is stored by now: others may have changed him meanwhile.
import { changedValues } from '@/core/merging/changedValues'
import { onlyFields, ownField, sameValue } from '@/core/database/storedValues'
import { formatMoney } from '@/core/amounts/formatAmounts'
import { takenAway, toHistoryArray } from '@/core/leads/leadHistory'
import type { Replaced } from '@/core/merging/mergeForm'
import { idOf, type Kind, mergeList, unfilled, type Versions } from '@/core/merging/mergeList'
import { formerPolicies } from '@/core/policies/formerPolicies'
import { notesOfSale } from '@/core/policies/notesOfSale'
import {
  clientPolicies,
  czestotliwosciPlatnosci,
  policyMembers,
  policyStatuses,
  policyTitle,
  samePolicy,
} from '@/core/policies/policies'
import { policyCategoryLabel } from '@/core/policies/policyCategories'
import { type EditedMember, type EditedPolicy, followsPeople, premiumFor } from '../policy/policyForm'
import { readMoney } from '@/core/amounts/readAmounts'
import type { HistoryEntry, Lead, LeadFields } from '@/core/records/lead'
import type { MemberClaim, Policy, PolicyDocument, PolicyMember } from '@/core/records/policy'
import { translate } from '@/core/texts/text'
import { type ClientContact, contactChanges } from './clientContact'
import { type ClientForm, storedPlace } from './clientForm'

/** The contact data that were changed in the window. */
export function changedContact({ lead, contact, opened }: ClientForm): Partial<ClientContact> {
  return contactChanges(lead, opened.contact, contact)
}

function storedPolicies(lead: LeadFields): Policy[] {
  return clientPolicies(lead as Lead)
}

/** What a policy with which the window opened has become since. */
export function storedNow(form: ClientForm, stored: LeadFields, policyId: string): Policy | undefined {
  const before = storedPolicies(form.lead)[storedPlace(form, policyId)]
  return [...formerPolicies(form.lead, stored)].find(([, former]) => former === before)?.[0]
}

export interface PolicyChanges {
  policies: Policy[]
  active: Policy
  /** The active one as it is stored. */
  was?: Policy
}

/** What to write of the client's policies. Null when none was changed here, nor another one looked at. */
export function policyChanges(form: ClientForm, stored: LeadFields): PolicyChanges | null {
  const now = storedPolicies(stored)
  const former = formerPolicies(form.lead, stored)
  // A policy may have got its id only meanwhile, so the tabs and the record may know it by different ones.
  const ofTab = new Map<string, Policy>()
  const became = new Map<Policy, Policy>()
  const policies: Policy[] = mergeList(
    { edited: form.policies, opened: form.opened.policies, before: storedPolicies(form.lead) },
    now,
    {
      isSame: (before, policy) => former.get(policy) === before,
      merge(versions, policy) {
        const merged = mergePolicy(form, versions, policy)
        ofTab.set(versions.edited.id, merged)
        became.set(policy, merged)
        return merged as EditedPolicy
      },
      adopt(policy) {
        became.set(policy, policy)
        return policy as EditedPolicy
      },
    },
  )
  const isOtherTab = form.currentId !== form.opened.currentId
  if (policies.length === 0 || (!isOtherTab && sameValue(policies, now))) return null
  const was = now.find((policy) => samePolicy(policy, stored.activePolicy))
  const stays = was && became.get(was)
  const inSight = ofTab.get(form.currentId) ?? policies.find(({ id }) => id === form.currentId)
  return { policies, active: (isOtherTab && inSight) || stays || inSight || policies[0], was }
}

/** What it earns is told by these together. Those that are missing the window shows by the agent's rates. */
export const commissionFields = ['commissionType', 'commissionPercent', 'commissionBonus'] as const

/** Without a premium that only follows the number of people: others may have added some as well. */
function changesOf({ lead, typedPrices }: ClientForm, opened: EditedPolicy, edited: EditedPolicy) {
  const { premium, ...changes } = changedValues(opened, edited)
  const isReckoned = followsPeople(lead, edited) && !typedPrices[edited.id]
  return premium === undefined || isReckoned ? changes : { ...changes, premium }
}

function mergePolicy(form: ClientForm, versions: Versions<EditedPolicy, Policy>, stored: Policy): Policy {
  const { edited, opened, before } = versions
  const changes = changesOf(form, opened, edited)
  if (Object.keys(changes).length === 0) return stored
  const merged: Policy = { ...stored, ...changes, id: stored.id || edited.id }
  if (commissionFields.some((field) => field in changes)) Object.assign(merged, onlyFields(edited, commissionFields))
  if (changes.documents) {
    merged.documents = mergeList(
      { edited: changes.documents, opened: opened.documents ?? [], before: before.documents ?? [] },
      stored.documents ?? [],
      documentKind,
    )
  }
  if (changes.members) {
    const { members = [] } = opened
    merged.members = mergeList(
      { edited: changes.members, opened: members, before: withIdsOf(members, before) },
      stored.members ?? [],
      memberKind,
    )
  }
  const typed = form.typedPrices[edited.id]
  if ((typed || changes.members) && followsPeople(form.lead, merged)) {
    const price = typed ?? { premium: stored.premium, people: stored.members?.length ?? 0 }
    const premium = premiumFor(merged.members?.length ?? 0, price)
    if (premium !== undefined) merged.premium = premium
  }
  return merged
}

/** Out of a list nobody has an id; the first change here stores the one by which the window tells him. */
function withIdsOf(opened: readonly EditedMember[], before: Policy): PolicyMember[] {
  return policyMembers(before).map((member, place) => ({ ...member, id: opened[place]?.id }))
}

type StoredMember = PolicyMember | string

const memberKind: Kind<EditedMember, StoredMember> = {
  isSame: (a, b) => !(idOf(a) && idOf(b)) && identity(a) === identity(b),
  // Such as by the same list. Of two namesakes who differ in anything each stays.
  isAddedTwice: (edited, stored) => !!edited.name?.trim() && sameValue({ ...edited, id: idOf(stored) }, stored),
  merge({ edited, opened, before }, stored) {
    const changes = changedValues(opened, edited)
    if (Object.keys(changes).length === 0) return stored as EditedMember
    if (typeof stored === 'string') return edited
    const merged = { ...stored, ...changes, id: stored.id || edited.id }
    if (!changes.claims) return merged
    const claimsBefore = typeof before === 'string' ? [] : (before.claims ?? [])
    const claims = { edited: changes.claims, opened: opened.claims ?? [], before: claimsBefore }
    return { ...merged, claims: mergeList(claims, stored.claims ?? [], claimKind) }
  },
  adopt: (stored) => stored as EditedMember,
}

function identity(member: StoredMember): string {
  const { name, birthdate = '' } = typeof member === 'string' ? { name: member } : member
  return `${name?.trim().toLowerCase()} ${birthdate}`
}

const claimKind = listedById<MemberClaim>()
const documentKind = listedById<PolicyDocument>()

function listedById<T extends { id: string }>(): Kind<T, T> {
  return {
    isSame: sameValue,
    merge: ({ edited, opened }, stored) => ({ ...stored, ...changedValues(opened, edited) }),
    adopt: (stored) => stored,
  }
}

// What a save would replace

/** What somebody else has changed or taken away since the window opened, and this save would replace or bring back. */
export function replacedFields(form: ClientForm, stored: LeadFields): Replaced[] {
  const before = storedPolicies(form.lead)
  const inPolicies = form.opened.policies.flatMap((opened): Replaced | Replaced[] => {
    const { id } = opened
    const place = storedPlace(form, id)
    if (place < 0) return []
    const edited = form.policies.find((policy) => policy.id === id)
    const now = storedNow(form, stored, id)
    if (!edited) {
      const theirs = now ? enteredSince(before[place], now) : []
      return theirs.length > 0 ? { place: id, theirs: [policyTitle(now!), ...theirs] } : []
    }
    const changes = changesOf(form, opened, edited)
    if (now) return replacedIn(id, changes, before[place], now)
    return Object.keys(changes).length > 0 ? { place: id, theirs: wordsOfTaking(form.lead, stored) } : []
  })
  const opened = new Set(form.opened.policies.map(({ id }) => id))
  const inAdded = form.policies.flatMap((policy) => {
    const now = opened.has(policy.id) ? undefined : storedPolicies(stored).find(({ id }) => id === policy.id)
    return now ? replacedIn(policy.id, changesOf(form, unfilled(policy), policy), {}, now) : []
  })
  return [...replacedIn('contact', changedContact(form), form.lead, stored), ...inPolicies, ...inAdded]
}

function replacedIn(place: string, changes: object, before: object, now: object): Replaced[] {
  return Object.entries(changes).flatMap(([name, mine]) => {
    const theirs = ownField(now, name)
    const isTyped = typeof theirs === 'string' || typeof theirs === 'number'
    const isChanged = isTyped && theirs !== (ownField(before, name) ?? '') && String(theirs) !== String(mine)
    return isChanged ? { place: `${place}/${name}`, theirs: inWords(name, theirs) } : []
  })
}

function inWords(field: string, value: unknown): unknown {
  if (field === 'premium') return formatMoney(readMoney(String(value)), translate('dashboard.currency'))
  if (field === 'policyStatus') return translate(policyStatuses.find(({ id }) => id === value)?.labelKey ?? '')
  if (field === 'policyCategory') return policyCategoryLabel(String(value))
  if (field === 'paymentFrequency') return czestotliwosciPlatnosci.find(({ id }) => id === value)?.etykieta
  return value
}

/** What has joined his history since the window opened. */
export function entriesSince(opened: Lead, stored: LeadFields): HistoryEntry[] {
  const known = new Set(toHistoryArray(opened.history).map(({ id }) => id))
  return toHistoryArray(stored.history).filter(({ id }) => !known.has(id))
}

/** The history's own words for how a policy has gone meanwhile. */
function wordsOfTaking(opened: Lead, stored: LeadFields): string {
  const tells = (content = '') => Object.values(takenAway).some((beginning) => content.startsWith(beginning))
  return entriesSince(opened, stored).findLast(({ content }) => tells(content))?.content ?? ''
}

/** The server completes these by itself. */
const completedFields = ['id', ...notesOfSale]

/** On a policy that was taken out here. */
function enteredSince(before: Policy, now: Policy): unknown[] {
  const entered = (old: object, one: object) =>
    Object.entries(changedValues(old, one)).filter(([name]) => !completedFields.includes(name))
  const inFields = entered({ ...before, members: now.members }, now).map(([name, value]) => inWords(name, value))
  const known = policyMembers(before)
  const ofPeople = policyMembers(now).flatMap((member) => {
    const old = known.find((one) => identity(one) === identity(member)) ?? {}
    const told = entered(old, member).map(([name, value]) => (name === 'claims' ? newClaims(old, member) : value))
    return told.length > 0 ? { name: member.name, told } : []
  })
  return [...inFields, ...ofPeople]
}

function newClaims(old: PolicyMember, { claims = [] }: PolicyMember): Pick<MemberClaim, 'date' | 'type' | 'amount'>[] {
  return claims
    .filter((claim) => !old.claims?.some(({ id }) => id === claim.id))
    .map(({ date, type, amount }) => ({ date, type, amount }))
}
