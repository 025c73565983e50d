import { where } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { importSource, statusSprzedana } from '@/core/leads/leadVocabulary'
import { exchangeLeadId } from '@/core/leads/marketLeads'
import { isMaskText } from '@/core/leads/maskLead'
import { dataPath, isLeadId, usersCollection } from '@/core/database/paths'
import type { Lead, LeadFields } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import { ownField, sameValue } from '@/core/database/storedValues'
import type { Actor } from '../actor'
import { addedItems, changedFields, recordsIn, withoutFields } from '../fields'
import { worksWith } from '../people'
import type { Attempt } from '../rulesFor'
import { findOwner, officeOfLead } from './findOwner'
import { takesSaleAway } from './keptSale'
import { entriesOf, onlyGrows, signsHonestly } from './historyWrites'
import { loanFields, mayChangeField, moneyFields, ownerFields, serverFields } from './leadFields'
import { rolesOn, type LeadRole } from './leadRoles'

export async function mayCreateLead(me: Actor, lead: Lead, write: Attempt): Promise<boolean> {
  const given = fieldsChanged({}, lead, write)
  if (given.some((name) => [...serverFields, ...loanFields].includes(name))) return false
  if (bringsMask({}, lead, given) || changesApprovedAnalysis({}, lead)) return false
  // Under the id of a contact on the exchange he would keep others from buying it, and take it away with his own client.
  if (!isLeadId(write.id) || exchangeLeadId(write.id) !== write.id) return false
  if (!signsHonestly(null, lead, write) || !(await invitesKnownPeople(me, null, lead, write))) return false
  if (!me.isSuperAdmin && lead.orgId !== me.orgId) return false
  if (lead.agentUid === me.uid && toLowerTrimmed(lead.agentEmail) === me.email) return true

  const owner = await findOwner({}, lead, { find: write.after, list: write.list })
  if (!owner) return false
  if (owner.agentUid === me.uid || me.isSuperAdmin || me.manages(lead.orgId)) return true
  const namesMoney = lead.status === statusSprzedana || given.some((name) => moneyFields.includes(name))
  return me.serves(owner.agentUid, 'clients') && (!namesMoney || me.serves(owner.agentUid, 'finance'))
}

export async function mayChangeLead(me: Actor, before: Lead, after: Lead, write: Attempt): Promise<boolean> {
  const roles = rolesOn(me, before)
  const changed = fieldsChanged(before, after, write)
  if (roles.length === 0 || !mayChangeAll(roles, changed, before, after)) return false
  if (bringsMask(before, after, changed) || changesApprovedAnalysis(before, after)) return false
  if (!mayUndoSale(roles) && takesSaleAway(before, after)) return false
  if (changed.includes('history') && !signsHonestly(before, after, write)) return false
  // Nobody would read it on a card that was deleted for good. What waited without a connection comes back to its writer.
  if (changed.includes('history') && before.isSystemHidden && after.isSystemHidden) return false
  if (changed.includes('meetings') && !(await invitesKnownPeople(me, before, after, write))) return false

  const isLentAnew = after.isSupportActive && (changed.includes('supporterEmail') || !before.isSupportActive)
  if (isLentAnew && !(await mayLendToAddress(me, after.supporterEmail, write))) return false
  if (!changed.some((name) => ownerFields.includes(name))) return true

  const owner = await findOwner(before, after, { find: write.after, list: write.list })
  return !!owner && (owner.agentUid === me.uid || me.isSuperAdmin || me.belongsTo(officeOfLead(after)))
}

/** Whoever only helps out with a client enters a sale, and takes none away. */
function mayUndoSale(roles: readonly LeadRole[]): boolean {
  return roles.some((role) => role === 'owner' || role === 'manager' || role === 'finance')
}

/**
 * Where an adviser chooses whom he shares, his assistant goes on with whom she has entered. A list brings his own book, of
 * which he chooses.
 */
export function sharedWhenEntered<T extends LeadFields>(me: Actor, lead: T): T {
  const isHidden = !lead.secretariatMode && me.serves(lead.agentUid, 'clients') && rolesOn(me, lead).length === 0
  return isHidden && lead.source !== importSource ? { ...lead, secretariatMode: 'shared' } : lead
}

/** Whoever entered him for another must still be able to, and to take away what has been sold to him since. */
export function mayTakeBack(me: Actor, lead: LeadFields): boolean {
  const roles = rolesOn(me, lead)
  const mayEnter = roles.some((role) => role === 'manager' || role === 'clients')
  return mayEnter && (mayUndoSale(roles) || !takesSaleAway(lead, {}))
}

/** Forms write an empty value for a field that was missing. That changes nothing. */
function fieldsChanged(before: LeadFields, after: LeadFields, write: Attempt): string[] {
  return write.changed.filter((name) => !isBlank(before, name) || !isBlank(after, name))
}

const listFields = ['history', 'meetings', 'documents', 'policies']

function isBlank(lead: LeadFields, name: string): boolean {
  const value = ownField(lead, name)
  return !value || (listFields.includes(name) && sameValue(value, []))
}

const editStamps = ['updatedAt', 'lastEdit']

function mayChangeAll(roles: readonly LeadRole[], changed: string[], before: Lead, after: Lead): boolean {
  const isSaleAtStake = before.status === statusSprzedana || after.status === statusSprzedana
  const endsLoan = roles.includes('supporter') && !after.isSupportActive && !after.supporterEmail
  const addsToHistory = changed.includes('history') && onlyGrows(before, after)
  const isAllowed = (name: string) =>
    mayChangeField(roles, name === 'status' && isSaleAtStake ? 'soldAt' : name) ||
    (endsLoan && loanFields.includes(name)) ||
    // Whoever plans meetings also notes the failed attempt that leaves them as they were.
    (name === 'history' && addsToHistory && roles.includes('calendar'))
  // These only record that an allowed change was made.
  const comesAlong = (name: string) => editStamps.includes(name) || (name === 'history' && addsToHistory)

  const refused = changed.filter((name) => !isAllowed(name))
  return refused.length === 0 || (refused.length < changed.length && refused.every(comesAlong))
}

/** Of the needs analysis, clients write only the mark that it was made on the insurer's form. */
function changesApprovedAnalysis(before: LeadFields, after: LeadFields): boolean {
  const approved = (lead: LeadFields) => withoutFields(lead.analizaPotrzeb ?? {}, ['drukTU'])
  return changedFields(approved(before), approved(after)).length > 0
}

/** A masked copy that is written back would replace the client's data with placeholders. */
function bringsMask(before: LeadFields, after: Lead, changed: string[]): boolean {
  return !!after.isMaskedByRodo || changed.some((name) => maskTextsIn(after, name) > maskTextsIn(before, name))
}

function maskTextsIn(lead: LeadFields, name: string): number {
  if (name === 'history') return entriesOf(lead).filter(({ content }) => isMaskText(content, 'history')).length
  if (name === 'meetings') {
    return recordsIn(lead.meetings).filter(
      ({ notes, outcome, leadName }) => isMaskText(notes) || isMaskText(outcome) || isMaskText(leadName, 'name'),
    ).length
  }
  return Number(isMaskText(ownField(lead, name), name === 'name' ? 'name' : 'other'))
}

/** A meeting reaches the phone of everybody whom it names. */
function invitesKnownPeople(me: Actor, before: LeadFields | null, after: LeadFields, write: Attempt): Promise<boolean> {
  const invited = (lead: LeadFields | null) =>
    recordsIn(lead?.meetings).flatMap(({ user, participants }) => [user, ...addedItems([], participants)])
  const ownPeople = [before?.agentEmail, after.agentEmail, after.supporterEmail, '', null, undefined]
  return worksWith(me, addedItems([...invited(before), ...ownPeople], invited(after)), write)
}

/** A lead is lent to a colleague, or to a contact who is more than a chat partner. */
export function mayLendTo(me: Actor, helper: (UserProfile & { id: string }) | null): boolean {
  if (!helper) return false
  if (me.isSuperAdmin || me.belongsTo(helper.orgId)) return true
  return recordsIn(me.profile?.externalContacts).some(
    ({ uid, accessLevel }) => uid === helper.id && accessLevel !== 'chat',
  )
}

async function mayLendToAddress(me: Actor, email: string | undefined, write: Attempt): Promise<boolean> {
  const helpers = await write.list<UserProfile>(dataPath(usersCollection), [
    where('email', '==', toLowerTrimmed(email)),
  ])
  return helpers.some((helper) => mayLendTo(me, helper))
}
