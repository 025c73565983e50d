// Lays what was changed in the window over the client as he is stored by now: others may have changed him meanwhile.
import { changedValues } from '@/core/changedValues'
import { sameValue } from '@/core/database/storedValues'
import { clientPolicies, isGroupClient, samePolicy } from '@/core/policies/policies'
import { type EditedMember, type EditedPolicy, groupPremium, instalmentOf } from '@/core/policies/policyForm'
import type { Lead, LeadFields } from '@/core/records/lead'
import type { MemberClaim, Policy, PolicyDocument, PolicyMember } from '@/core/records/policy'
import type { ClientContact, ClientForm } from './clientForm'

/** One thing in the window and as it was stored when the window opened. */
interface Versions<Edited, Stored> {
  edited: Edited
  opened: Edited
  before: Stored
}

interface Kind<Edited extends { id: string }, Stored> {
  isSame: (a: Stored, b: Stored) => boolean
  merge: (versions: Versions<Edited, Stored>, stored: Stored) => Edited
  adopt: (stored: Stored) => Edited
}

/** The contact data that were changed in the window. */
export function changedContact({ contact, opened }: ClientForm): Partial<ClientContact> {
  return changedValues(opened.contact, contact)
}

/** The client's policies to write, and the one whose tab is open. */
export function mergedPolicies(form: ClientForm, stored: LeadFields): { policies: Policy[]; activePolicy: Policy } {
  const isGroup = isGroupClient(form.lead)
  // A policy without an id may have got one meanwhile, by which claims now refer to it.
  const newIds = new Map<string, string>()
  const merged = mergeList(
    { edited: form.policies, opened: form.opened.policies, before: storedPolicies(form.lead) },
    storedPolicies(stored),
    {
      isSame: samePolicy,
      merge(versions, policy) {
        if (policy.id) newIds.set(versions.edited.id, policy.id)
        return mergePolicy(versions, policy, isGroup)
      },
      adopt: (policy) => policy as EditedPolicy,
    },
  )
  // Withdrawn by somebody else meanwhile: he comes back with what the window holds.
  const policies = merged.length > 0 ? merged : [...form.policies]
  const currentId = newIds.get(form.currentId) ?? form.currentId
  return { policies, activePolicy: policies.find(({ id }) => id === currentId) ?? policies[0] }
}

function storedPolicies(lead: LeadFields): Policy[] {
  return clientPolicies(lead as Lead)
}

/**
 * What stands in the window, in its order, and after it what others have added. What others have removed stays away
 * unless it was changed here.
 */
function mergeList<Edited extends { id: string }, Stored>(
  { edited, opened, before }: Versions<readonly Edited[], readonly Stored[]>,
  stored: readonly Stored[],
  { isSame, merge, adopt }: Kind<Edited, Stored>,
): Edited[] {
  if (sameValue(stored, before)) return [...edited]
  const counterparts = pairUp(before, stored, isSame)
  const places = new Map(opened.map(({ id }, place) => [id, place]))

  const kept = edited.flatMap((item) => {
    const place = places.get(item.id)
    if (place === undefined) return item
    const now = counterparts[place]
    if (now !== undefined) return merge({ edited: item, opened: opened[place], before: before[place] }, now)
    return sameValue(item, opened[place]) ? [] : item
  })
  const added = stored.filter((item) => !counterparts.includes(item))
  return [...kept, ...added.map(adopt)]
}

/** For each earlier record the stored one that it has become: by id, else by what it holds. */
function pairUp<T>(before: readonly T[], stored: readonly T[], isSame: (a: T, b: T) => boolean): (T | undefined)[] {
  const free = [...stored]
  const take = (isIt: (item: T) => boolean) => {
    const place = free.findIndex(isIt)
    return place < 0 ? undefined : free.splice(place, 1)[0]
  }
  const byId = before.map((item) => idOf(item) && take((other) => idOf(other) === idOf(item)))
  return byId.map((found, place) => found || take((other) => isSame(before[place], other)))
}

function idOf(item: unknown): string | undefined {
  return (item as { id?: string } | null)?.id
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
