/*
 * Gets a hired candidate an account in his office and links it to his card as `kontoAgenta`. The
 * card is loaded under the caller's rights, then the request either only looks ahead or goes on to
 * one of four ways: another invitation, joining a login that has the address, asking the
 * structure's director, or making a new account. Links are written in a transaction that reads the
 * card again. The state of the invitation is noted afterwards, because it is stored inside the
 * link.
 */
import { z } from 'zod'
import { arrayUnion, type Stored, type Transaction } from '@/core/database/documents'
import { poprawnyEmail } from '@/core/contact/emails'
import { candidatesCollection, organizationPath, userPath } from '@/core/database/paths'
import { namesAgree, nazwaLubEmail } from '@/core/people/people'
import { getImposedAgentAdding } from '@/core/people/structurePolicy'
import type { StanZaproszenia } from '@/core/records/agentRequest'
import type { Organization } from '@/core/records/organization'
import type { Kandydat, KontoAgenta, WpisKandydata } from '@/core/records/recruitment'
import type { UserProfile } from '@/core/records/user'
import { nowIso } from '@/core/time/today'
import { candidateOf } from '../../../recruitment/officeOfCaller'
import { recruitmentRefusal } from '../../../recruitment/refusal'
import { askForAgent } from '../../../teams/agentRequests'
import { correctAddress, invitationAddress } from '../../../teams/correctAddress'
import { addAgent, agentName, demandInvitation, inviteAgent, readNewAgent } from '../../../teams/newAgents'
import { Refusal } from '../../frame/Refusal'
import type { Call } from '../../frame/serverFunction'

export const accountOfCandidate = z.object({
  akcja: z.literal('konto'),
  kandydatId: z.string().min(1).max(100),
  /** Only tells what would happen, for the question before. */
  sprawdz: z.boolean().default(false),
  /** The account of another name that he wants to join to the card. */
  polacz: z.string().max(100).default(''),
})
type Request = z.output<typeof accountOfCandidate>

interface Outcome {
  /** The structure's director has to agree first. */
  oczekuje?: true
  /**
   * 'niepotrzebne' means that the account was there already and no invitation goes out.
   */
  zaproszenie?: StanZaproszenia | 'niepotrzebne'
  /** Where the invitation goes. */
  adres?: string
  /** Somebody of another name who has the candidate's address in the office. */
  inny?: { uid: string; nazwa: string }
}

/** The account of somebody who was hired: made, asked for, joined to the one he has, or invited to once more. */
export async function openAgentAccount(call: Call<'signed-in'>, request: Request): Promise<Outcome> {
  try {
    const candidate = await candidateOf(call.documents, call.caller, request.kandydatId)
    // The `await` matters: without it a rejected promise would leave the function past the `catch`
    // below.
    return await (request.sprawdz ? lookAhead(call, candidate) : openAccount(call, candidate, request.polacz))
  } catch (error) {
    // Where accounts are made, refusals carry their code under another name.
    const kod = error instanceof Refusal && (error.status === 429 ? 'limit' : error.fields.kod)
    // Status 429 becomes 'limit' whatever its fields say, and 'email' becomes 'brak_emaila'. An
    // error without a text code is thrown on unchanged.
    throw typeof kod === 'string' ? recruitmentRefusal(kod === 'email' ? 'brak_emaila' : kod) : error
  }
}

async function lookAhead(call: Call<'signed-in'>, candidate: Stored<Kandydat>): Promise<Outcome> {
  const adres = await invitationAddress(call, candidate)
  // A card with a linked account needs no search, since there is nobody left to ask about.
  const login = candidate.kontoAgenta ? null : await call.accounts.findByEmail(adres)
  const profile = login && (await call.documents.find<UserProfile>(userPath(login.uid)))
  // Without a login or a profile in this office there is no `inny`. An address used in another
  // office is not reported here; `openAccount` refuses it.
  const isOther = profile?.orgId === candidate.orgId && !namesAgree(agentName(candidate), profile.name)
  return { adres, ...(isOther && { inny: { uid: profile.id, nazwa: nazwaLubEmail(profile) } }) }
}

async function openAccount(call: Call<'signed-in'>, candidate: Stored<Kandydat>, polacz: string): Promise<Outcome> {
  const { documents, accounts, caller } = call
  const { id, orgId, email } = candidate
  if (candidate.etap !== 'przyjety') throw recruitmentRefusal('nie_przyjety')
  if (candidate.kontoAgenta?.uid) return inviteAgain(call, candidate, candidate.kontoAgenta)
  if (!poprawnyEmail(email)) throw recruitmentRefusal('brak_emaila')
  // A request already waiting gets the same answer as a new one, so asking twice does not send the
  // director two.
  if (candidate.wniosekAgenta) return { oczekuje: true }

  const path = [candidatesCollection, id]
  const kiedy = nowIso()
  // `kiedy` is read once, so the history entry, the change date and the link carry the same
  // moment.
  const note = (co: string) => ({
    historia: arrayUnion({ kiedy, kto: caller.email, co } satisfies WpisKandydata),
    zaktualizowano: kiedy,
  })
  const join = async (tx: Transaction, uid: string, more: Partial<KontoAgenta>) => {
    // The card was read before the transaction and may have changed. If two managers act at once,
    // the second finds a link here and is refused instead of overwriting the first.
    if ((await candidateOf(tx, caller, id)).kontoAgenta) throw recruitmentRefusal('konto_zmienione')
    const kontoAgenta: KontoAgenta = { uid, email, kiedy, kto: caller.email, ...more }
    tx.update(path, { kontoAgenta, ...note('Konto w KELVO') })
  }

  const login = await accounts.findByEmail(email)
  if (login) {
    const profile = await documents.find<UserProfile>(userPath(login.uid))
    // A login without a profile is treated like one from another office: the address is taken.
    if (profile?.orgId !== orgId) throw recruitmentRefusal('email_zajety')
    if (profile.isBlocked) throw recruitmentRefusal('konto_wylaczone')
    const isHis = namesAgree(agentName(candidate), profile.name)
    // Another name passes only if `polacz` holds the uid found just now. The default empty text is
    // refused, and so is a uid confirmed earlier if the address has since moved to a different
    // login.
    if (!isHis && polacz !== login.uid) throw recruitmentRefusal('email_zajety')
    // An account confirmed under another name, or one already used, is joined without a letter.
    // `istnialo` records that, and both `inviteAgain` and the editing of contact data rely on it.
    if (!isHis || !(await accounts.isUnused(login.uid))) {
      await documents.transaction((tx) => join(tx, login.uid, { istnialo: true }))
      return { zaproszenie: 'niepotrzebne' }
    }
    // Made when he was hired before, and he has never signed in.
    await demandInvitation(call, login.uid)
    // Stands between the two for a reason: an error in the demand leaves the card unlinked, and
    // `invite` can note its result only once the link exists.
    await documents.transaction((tx) => join(tx, login.uid, {}))
    return invite(call, id, login.uid, email)
  }

  const office = await documents.find<Organization>(organizationPath(orgId))
  const mode = getImposedAgentAdding(office)
  if (mode === 'dyrektor') throw recruitmentRefusal('tylko_dyrektor')
  const agent = readNewAgent(candidate)
  // The structure named in the policy goes before the office's own. If neither is set,
  // 'zatwierdza' has nobody to ask and the account is made directly.
  const strukturaId = office?.politykaStruktury?.strukturaId ?? office?.strukturaId
  if (mode === 'zatwierdza' && strukturaId) {
    // The card is marked in the transaction that `askForAgent` passes in. `wniosekAgenta` is what
    // makes later calls answer `oczekuje`.
    await askForAgent(call, caller, strukturaId, { ...agent, kandydatId: id }, async (tx) =>
      tx.update(path, { wniosekAgenta: { kiedy }, ...note('Konto w KELVO: wysłano do zatwierdzenia dyrektora') }),
    )
    return { oczekuje: true }
  }
  // `join` runs in the transaction given to the callback and leaves out `istnialo`, so this
  // account can be invited again later.
  const { zaproszenie } = await addAgent(call, caller, agent, (tx, uid) => join(tx, uid, {}))
  await noteInvitation(call, id, zaproszenie)
  return { zaproszenie, adres: email }
}

async function inviteAgain(call: Call<'signed-in'>, candidate: Stored<Kandydat>, account: KontoAgenta) {
  const { id, orgId } = candidate
  const profile = await call.documents.find<UserProfile>(userPath(account.uid))
  // The account has to be in the office still and to carry the address stored in the link;
  // otherwise the link no longer describes it.
  if (profile?.orgId !== orgId || profile.email !== account.email) throw recruitmentRefusal('konto_zmienione')
  if (profile.isBlocked) throw recruitmentRefusal('konto_wylaczone')
  if (account.istnialo) return { zaproszenie: 'niepotrzebne' as const }
  await demandInvitation(call, account.uid)
  return invite(call, id, account.uid, await correctAddress(call, candidate))
}

async function invite(call: Call<'signed-in'>, candidateId: string, uid: string, adres: string): Promise<Outcome> {
  const zaproszenie = await inviteAgent(call, uid)
  await noteInvitation(call, candidateId, zaproszenie)
  return { zaproszenie, adres }
}

/**
 * The dotted key changes one field inside `kontoAgenta`, so the uid and address written by `join`
 * stay.
 */
function noteInvitation({ documents }: Call<'signed-in'>, id: string, stan: StanZaproszenia): Promise<void> {
  return documents.update([candidatesCollection, id], { 'kontoAgenta.zaproszenie': { stan, kiedy: nowIso() } })
}
