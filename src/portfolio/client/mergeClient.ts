// Lays what was changed in the window over the client as he is stored by now: others may have changed him meanwhile.
import { changedValues } from '@/core/changedValues'
import { ownField, sameValue } from '@/core/database/storedValues'
import type { Replaced } from '@/core/mergeForm'
import { idOf, type Kind, mergeList, type Versions } from '@/core/mergeList'
import { clientPolicies, isGroupPolicy, samePolicy } from '@/core/policies/policies'
import { type EditedMember, type EditedPolicy, groupPremium, instalmentOf } from '@/core/policies/policyForm'
import type { Lead, LeadFields } from '@/core/records/lead'
import type { MemberClaim, Policy, PolicyDocument, PolicyMember } from '@/core/records/policy'
import type { ClientContact, ClientForm } from './clientForm'

/** The contact data that were changed in the window. */
export function changedContact({ contact, opened }: ClientForm): Partial<ClientContact> {
  return changedValues(opened.contact, contact)
}

/** The client's policies to write, and the one whose tab is open. */
export function mergedPolicies(form: ClientForm, stored: LeadFields): { policies: Policy[]; activePolicy: Policy } {
  // A policy without an id may have got one meanwhile, by which claims now refer to it.
  const newIds = new Map<string, string>()
  const merged = mergeList(
    { edited: form.policies, opened: form.opened.policies, before: storedPolicies(form.lead) },
    storedPolicies(stored),
    {
      isSame: samePolicy,
      merge(versions, policy) {
        if (policy.id) newIds.set(versions.edited.id, policy.id)
        return mergePolicy(versions, policy, isGroupPolicy(form.lead, versions.edited))
      },
      adopt: (policy) => policy as EditedPolicy,
    },
  )
  // Withdrawn by somebody else meanwhile: he comes back with what the window holds.
  const policies = merged.length > 0 ? merged : [...form.policies]
  const currentId = newIds.get(form.currentId) ?? form.currentId
  return { policies, activePolicy: policies.find(({ id }) => id === currentId) ?? policies[0] }
}

/** Texts that somebody else has changed since the window opened, and that this save replaces by others. */
export function replacedFields(form: ClientForm, stored: LeadFields): Replaced[] {
  const replacedIn = (place: string, changes: object, before: object, now: object) =>
    Object.entries(changes).flatMap(([name, mine]) => {
      const theirs = ownField(now, name)
      const isChanged = typeof theirs === 'string' && theirs !== (ownField(before, name) ?? '') && theirs !== mine
      return isChanged ? { place: `${place}/${name}`, theirs } : []
    })

  const inPolicies = form.policies.flatMap((policy) => {
    const opened = form.opened.policies.find(({ id }) => id === policy.id)
    const [before, now] = [form.lead, stored].map((lead) => storedPolicies(lead).find(({ id }) => id === policy.id))
    if (!opened || !before || !now) return []
    const { premium, ...others } = changedValues(opened, policy)
    // A company's premium counts all its people, and both may have added some.
    const isCounted = premium === undefined || isGroupPolicy(form.lead, policy)
    return replacedIn(policy.id, isCounted ? others : { ...others, premium }, before, now)
  })
  return [...replacedIn('contact', changedContact(form), form.lead, stored), ...inPolicies]
}

function storedPolicies(lead: LeadFields): Policy[] {
  return clientPolicies(lead as Lead)
}

function mergePolicy(versions: Versions<EditedPolicy, Policy>, stored: Policy, isGroup: boolean): EditedPolicy {
  const { edited, opened, before } = versions
  if (sameValue(stored, before)) return { ...edited, id: stored.id || edited.id }
  const members = mergeList(
    { edited: edited.members, opened: opened.members, before: before.members ?? [] },
    stored.members ?? [],
    memberKind,
  )
  const documents = mergeList(
    { edited: edited.documents ?? [], opened: opened.documents ?? [], before: before.documents ?? [] },
    stored.documents ?? [],
    documentKind,
  )
  const merged = { ...stored, ...changedValues(opened, edited), id: stored.id || edited.id, members, documents }
  if (!isGroup) return merged

  // Both may have added people, and the premium counts them all. One stored without any people is the whole company's.
  const isPricedHere = !sameValue(edited.premium, opened.premium)
  const priced = isPricedHere ? edited : stored
  const isPriceOfAll = priced.members?.length === members.length || (!isPricedHere && !stored.members?.length)
  return {
    ...merged,
    premium: isPriceOfAll ? priced.premium : groupPremium(instalmentOf(priced, true), members.length),
  }
}

type StoredMember = PolicyMember | string

const memberKind: Kind<EditedMember, StoredMember> = {
  isSame: (a, b) => !(idOf(a) && idOf(b)) && identity(a) === identity(b),
  merge({ edited, opened, before }, stored) {
    if (typeof stored === 'string' || sameValue(stored, before)) return edited
    const claimsBefore = typeof before === 'string' ? [] : (before.claims ?? [])
    const claims = mergeList(
      { edited: edited.claims ?? [], opened: opened.claims ?? [], before: claimsBefore },
      stored.claims ?? [],
      claimKind,
    )
    return {
      ...stored,
      ...changedValues(opened, edited),
      id: stored.id || edited.id,
      ...(claims.length > 0 && { claims }),
    }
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
