// While an adviser is away, somebody who is there hears of his client.
import { type Condition, type Stored, where } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { absencesCollection, dataPath, userPath, usersCollection } from '@/core/database/paths'
import { isLentTo } from '@/core/leads/leadAccess'
import { allowsScope, isLeadServedBySecretariat } from '@/core/people/delegationRules'
import type { LeadFields } from '@/core/records/lead'
import type { Absence } from '@/core/records/office'
import type { DelegationScopeKey } from '@/core/records/secretariat'
import type { UserProfile } from '@/core/records/user'
import { warsawToday } from '@/core/time/today'
import type { Reader } from '../database/contract'
import { assistantsOf } from '../secretariat/assistantUidsOf'

type Lists = Pick<Reader, 'list'>

export async function absencesOn(documents: Lists, day: string, ofWhom: Condition): Promise<Absence[]> {
  const absences = await documents.list<Absence>([absencesCollection], [ofWhom, where('to', '>=', day)])
  return absences.filter(({ from }) => from <= day)
}

/** Neither switched off nor away today. */
export async function isThere(documents: Lists, person: Stored<UserProfile> | null, now: Date): Promise<boolean> {
  if (!person || person.isBlocked) return false
  return (await absencesOn(documents, warsawToday(now), where('userUid', '==', person.id))).length === 0
}

/** The colleague to whom the client is lent. */
export async function helperOf(documents: Lists, lead: LeadFields): Promise<Stored<UserProfile> | null> {
  const email = toLowerTrimmed(lead.supporterEmail)
  if (!isLentTo(lead, { email })) return null
  const [helper] = await documents.list<UserProfile>(dataPath(usersCollection), [where('email', '==', email)])
  return helper && !helper.isBlocked ? helper : null
}

/** The adviser's assistants who look after this client, with one of these scopes. */
export async function assistantsThere(
  documents: Reader,
  lead: LeadFields,
  scopes: readonly DelegationScopeKey[],
  now: Date,
): Promise<Stored<UserProfile>[]> {
  const serving = lead.agentUid ? await assistantsOf(documents, lead.agentUid, now) : []
  const people = await Promise.all(
    serving
      .filter((one) => isLeadServedBySecretariat(lead, one) && allowsScope(one, ...scopes))
      .map(({ assistantUid }) => documents.find<UserProfile>(userPath(assistantUid))),
  )
  const present = await Promise.all(people.map((person) => isThere(documents, person, now)))
  return people.filter((person, n) => person !== null && present[n]) as Stored<UserProfile>[]
}
