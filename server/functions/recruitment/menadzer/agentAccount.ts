import { z } from 'zod'
import { arrayUnion, type Stored, type Transaction } from '@/core/database/documents'
import { poprawnyEmail } from '@/core/emails'
import { candidatesCollection, organizationPath, userPath } from '@/core/paths'
import { getImposedAgentAdding } from '@/core/people/structurePolicy'
import type { Organization } from '@/core/records/organization'
import type { Kandydat, KontoAgenta, WpisKandydata } from '@/core/records/recruitment'
import type { UserProfile } from '@/core/records/user'
import { nowIso } from '@/core/time/today'
import { candidateOf } from '../../../recruitment/officeOfCaller'
import { recruitmentRefusal } from '../../../recruitment/refusal'
import { askForAgent } from '../../../teams/agentRequests'
import { addAgent, inviteAgent, readNewAgent } from '../../../teams/newAgents'
import { Refusal } from '../../frame/Refusal'
import type { Call } from '../../frame/serverFunction'
import { enforceThrottle, perDay } from '../../frame/throttle'

export const accountOfCandidate = z.object({ akcja: z.literal('konto'), kandydatId: z.string().min(1).max(100) })

interface Outcome {
  /** The structure's director has to agree first. */
  oczekuje?: true
  zaproszenie?: 'wyslane' | 'blad' | 'niepotrzebne'
}

const invitationsADay = 5

/** The account of somebody who was hired: made, asked for, joined to the one he has, or invited to once more. */
export async function openAgentAccount(call: Call<'signed-in'>, id: string): Promise<Outcome> {
  try {
    return await openAccount(call, await candidateOf(call.documents, call.caller, id))
  } catch (error) {
    // Where accounts are made, refusals carry their code under another name.
    const kod = error instanceof Refusal && (error.status === 429 ? 'limit' : error.fields.kod)
    throw typeof kod === 'string' ? recruitmentRefusal(kod === 'email' ? 'brak_emaila' : kod) : error
  }
}

async function openAccount(call: Call<'signed-in'>, candidate: Stored<Kandydat>): Promise<Outcome> {
  const { documents, accounts, caller } = call
  const { id, orgId, email } = candidate
  if (candidate.kontoAgenta?.uid) return inviteAgain(call, candidate, candidate.kontoAgenta)
  if (candidate.etap !== 'przyjety') throw recruitmentRefusal('nie_przyjety')
  if (!poprawnyEmail(email)) throw recruitmentRefusal('brak_emaila')
  if (candidate.wniosekAgenta) return { oczekuje: true }

  const path = [candidatesCollection, id]
  const kiedy = nowIso()
  const note = (co: string) => ({
    historia: arrayUnion({ kiedy, kto: caller.email, co } satisfies WpisKandydata),
    zaktualizowano: kiedy,
  })
  const join = async (tx: Transaction, uid: string, more: Partial<KontoAgenta>) => {
    if ((await candidateOf(tx, caller, id)).kontoAgenta) throw recruitmentRefusal('konto_zmienione')
    const kontoAgenta: KontoAgenta = { uid, email, kiedy, kto: caller.email, ...more }
    tx.update(path, { kontoAgenta, ...note('Konto w KELVO') })
  }

  const login = await accounts.findByEmail(email)
  if (login) {
    const profile = await documents.find<UserProfile>(userPath(login.uid))
    if (profile?.orgId !== orgId) throw recruitmentRefusal('email_zajety')
    if (profile.isBlocked) throw recruitmentRefusal('konto_wylaczone')
    await documents.transaction((tx) => join(tx, login.uid, { istnialo: true }))
    return { zaproszenie: 'niepotrzebne' }
  }

  const office = await documents.find<Organization>(organizationPath(orgId))
  const mode = getImposedAgentAdding(office)
  if (mode === 'dyrektor') throw recruitmentRefusal('tylko_dyrektor')
  const agent = readNewAgent(candidate)
  const strukturaId = office?.politykaStruktury?.strukturaId ?? office?.strukturaId
  if (mode === 'zatwierdza' && strukturaId) {
    await askForAgent(call, caller, strukturaId, { ...agent, kandydatId: id }, async (tx) =>
      tx.update(path, { wniosekAgenta: { kiedy }, ...note('Konto w KELVO: wysłano do zatwierdzenia dyrektora') }),
    )
    return { oczekuje: true }
  }
  const { zaproszenie } = await addAgent(call, caller, agent, (tx, uid) => join(tx, uid, {}))
  await noteInvitation(call, id, zaproszenie)
  return { zaproszenie }
}

async function inviteAgain(call: Call<'signed-in'>, { id, orgId }: Kandydat & { id: string }, account: KontoAgenta) {
  const profile = await call.documents.find<UserProfile>(userPath(account.uid))
  if (profile?.orgId !== orgId || profile.email !== account.email) throw recruitmentRefusal('konto_zmienione')
  if (profile.isBlocked) throw recruitmentRefusal('konto_wylaczone')
  if (account.istnialo) return { zaproszenie: 'niepotrzebne' as const }
  await enforceThrottle(call, ['agent-invitations', account.uid], perDay(invitationsADay))
  const zaproszenie = await inviteAgent(call, account.uid)
  await noteInvitation(call, id, zaproszenie)
  return { zaproszenie }
}

function noteInvitation({ documents }: Call<'signed-in'>, id: string, stan: 'wyslane' | 'blad'): Promise<void> {
  return documents.update([candidatesCollection, id], { 'kontoAgenta.zaproszenie': { stan, kiedy: nowIso() } })
}
