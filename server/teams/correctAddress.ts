// A mistyped address would lead a new agent's invitation, and with it his account, to a stranger.
import { arrayRemove, arrayUnion, type Changes, removeField, type Stored, where } from '@/core/database/documents'
import { poprawnyEmail } from '@/core/contact/emails'
import {
  absencesCollection,
  agentRequestsCollection,
  candidatesCollection,
  claimsCollection,
  dataPath,
  delegationsCollection,
  globalCalendarCollection,
  hardDeadlinesCollection,
  leadsCollection,
  messagesCollection,
  officeGoalsCollection,
  userPath,
} from '@/core/database/paths'
import type { Kandydat } from '@/core/records/recruitment'
import type { Services } from '../services'
import { demandFreeAddress } from './newAgents'

/** Where colleagues may have named him before he first signed in. */
const placesOfAddress = [
  [[leadsCollection], 'agentEmail'],
  [[leadsCollection], 'supporterEmail'],
  [dataPath(globalCalendarCollection), 'user'],
  [dataPath(messagesCollection), 'recipientEmail'],
  [[hardDeadlinesCollection], 'ownerEmail'],
  [[officeGoalsCollection], 'personEmail'],
  [[absencesCollection], 'userEmail'],
] as const

/** Where an invitation reaches him: under the address on his card, as long as nobody can sign in with the former one. */
export async function invitationAddress(
  { accounts }: Services,
  { email, kontoAgenta }: Pick<Kandydat, 'email' | 'kontoAgenta'>,
): Promise<string> {
  if (!kontoAgenta) return email
  const { uid, istnialo } = kontoAgenta
  const isCorrected = email !== kontoAgenta.email && poprawnyEmail(email)
  return isCorrected && !istnialo && (await accounts.isUnused(uid)) ? email : kontoAgenta.email
}

/** Makes it his login, before he is invited again, and gives it. */
export async function correctAddress(services: Services, candidate: Stored<Kandydat>): Promise<string> {
  const { accounts, documents } = services
  const email = await invitationAddress(services, candidate)
  const former = candidate.kontoAgenta?.email
  if (!former || former === email) return email
  const { uid } = candidate.kontoAgenta!
  // After a crash it may be his login already.
  if ((await accounts.findByEmail(email))?.uid !== uid) await demandFreeAddress(services, email)

  const changes: [path: readonly string[], changes: Changes][] = [
    [userPath(uid), { email }],
    [[candidatesCollection, candidate.id], { 'kontoAgenta.email': email, 'kontoAgenta.zaproszenie': removeField() }],
  ]
  // Whoever had the address before may have left clients and appointments in another office.
  const isOfOffice = ({ orgId }: { orgId?: string }) => !orgId || orgId === candidate.orgId
  const found = async (collection: readonly string[], field: string, value: string, fields: Changes) => {
    const records = await documents.list<{ orgId?: string }>(collection, [where(field, '==', value)])
    for (const { id } of records.filter(isOfOffice)) changes.push([[...collection, id], fields])
  }
  await found([agentRequestsCollection], 'kandydatId', candidate.id, { email })
  await found([claimsCollection], 'agentUid', uid, { agentEmail: email })
  await found([delegationsCollection], 'assistantUid', uid, { assistantEmail: email })
  for (const [collection, field] of placesOfAddress) await found(collection, field, former, { [field]: email })
  const invitations = await documents.list<{ orgId?: string }>(dataPath(globalCalendarCollection), [
    where('participants', 'array-contains', former),
  ])
  const invited = invitations.filter(isOfOffice)

  await accounts.changeAddress(uid, email)
  try {
    await documents.transaction(async (tx) => {
      for (const [path, fields] of changes) tx.update(path, fields)
      for (const { id } of invited) {
        const path = [...dataPath(globalCalendarCollection), id]
        tx.update(path, { participants: arrayRemove(former) })
        tx.update(path, { participants: arrayUnion(email) })
      }
    })
  } catch (error) {
    await accounts.changeAddress(uid, former)
    throw error
  }
  return email
}
