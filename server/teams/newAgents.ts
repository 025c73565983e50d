// Accounts without a password: the new agent sets it through the link in his invitation, so nobody else ever knows it.
import { z } from 'zod'
import type { Transaction } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { privateUsersCollection, userPath } from '@/core/database/paths'
import { drawSupportPin } from '@/core/people/supportPin'
import type { StanZaproszenia, WniosekAgenta } from '@/core/records/agentRequest'
import type { UserProfile } from '@/core/records/user'
import { oczyscTekst } from '@/core/texts/textTools'
import { msPerDay } from '@/core/time/days'
import { nowIso } from '@/core/time/today'
import { errorMessage } from '@/core/texts/userError'
import { writeAuditEntry } from '../addAuditEntry'
import { Refusal } from '../functions/frame/Refusal'
import { enforceThrottle, perDay } from '../functions/frame/throttle'
import type { Services } from '../services'
import { sendsMail } from '../settings'
import { structureRefusal } from './structureRefusal'

export type NewAgent = Pick<WniosekAgenta, 'imie' | 'nazwisko' | 'email' | 'telefon' | 'orgId'>

const invitationsADay = 5

interface Creator {
  uid: string
  email: string
  orgId: string
}

/** As it will be stored; refused without a first name or a valid address. */
export function readNewAgent({ imie, nazwisko, email, telefon, orgId }: NewAgent): NewAgent {
  const agent = {
    imie: oczyscTekst(imie),
    nazwisko: oczyscTekst(nazwisko),
    email: toLowerTrimmed(email),
    telefon: oczyscTekst(telefon),
    orgId,
  }
  if ((agent.imie.match(/\p{L}/gu)?.length ?? 0) < 2) throw structureRefusal('imie')
  if (!z.email().safeParse(agent.email).success) throw structureRefusal('email')
  return agent
}

export function agentName({ imie, nazwisko }: Pick<NewAgent, 'imie' | 'nazwisko'>): string {
  return `${imie} ${nazwisko}`.trim()
}

/** The help desk's and the owners' addresses are taken even while they have no account. */
export async function demandFreeAddress({ accounts, settings }: Services, email: string): Promise<void> {
  const reserved = [settings.SUPPORT_EMAIL, ...settings.SUPER_ADMIN_EMAILS].map(toLowerTrimmed)
  if (reserved.includes(email) || (await accounts.findByEmail(email))) throw structureRefusal('email_zajety')
}

/** `kind` keeps the counts of accounts and of requests apart. */
export async function demandWithinDay(
  { counters, settings }: Services,
  kind: 'new-accounts' | 'agent-requests',
  orgId: string,
): Promise<void> {
  const rate = { limit: settings.LIMIT_ACCOUNTS_PER_DAY, windowMs: msPerDay }
  const { isAllowed, retryAfterSeconds } = await counters.take([kind, orgId], rate)
  if (!isAllowed) throw structureRefusal('limit', { retryAfterSeconds })
}

/**
 * Makes the login and the profile of an adviser in `agent.orgId`, and invites him. What `alongside` writes happens
 * together with it, and a refusal there leaves no account behind. Whether the creator may do so is the caller's to ask.
 */
export async function addAgent(
  services: Services,
  creator: Creator,
  agent: NewAgent,
  alongside?: (tx: Transaction, uid: string) => Promise<void>,
): Promise<{ uid: string; zaproszenie: StanZaproszenia }> {
  const { accounts, documents } = services
  const { email, telefon, orgId } = agent
  const name = agentName(agent)
  await demandFreeAddress(services, email)
  await demandWithinDay(services, 'new-accounts', orgId)

  const { uid } = await accounts
    .createAccount({ email, name, emailVerified: false, createdBy: creator.uid })
    .catch((error) => {
      throw error instanceof Refusal && error.status === 409 ? structureRefusal('email_zajety') : error
    })
  const profile: UserProfile = {
    name,
    email,
    role: 'Doradca',
    orgId,
    createdAt: nowIso(),
    addedBy: creator.email,
    isStatic: false,
    phone: telefon || undefined,
  }
  try {
    await documents.transaction(async (tx) => {
      await alongside?.(tx, uid)
      tx.create(userPath(uid), profile)
      tx.set([privateUsersCollection, uid], { supportPin: drawSupportPin() }, { merge: true })
      writeAuditEntry(tx, creator, {
        type: 'info',
        action: 'KONTO_UTWORZONE',
        details: `Utworzono konto ${email}.`,
        orgId,
      })
    })
  } catch (error) {
    await accounts.deleteAccount(uid)
    throw error
  }
  return { uid, zaproszenie: await inviteAgent(services, uid) }
}

const invitationsOf = (uid: string) => ['agent-invitations', uid]

/** Before he is invited once more. */
export function demandInvitation(services: Services, uid: string): Promise<void> {
  return enforceThrottle(services, invitationsOf(uid), perDay(invitationsADay))
}

export async function inviteAgent(
  { accounts, counters, log, settings }: Services,
  uid: string,
): Promise<StanZaproszenia> {
  try {
    if ((await accounts.sendInvitation(uid)) === 'unsure') return 'niepewne'
    return sendsMail(settings) ? 'wyslane' : 'blad'
  } catch (error) {
    log.warn({ fault: errorMessage(error), uid }, 'invitation failed')
    await counters.refund(invitationsOf(uid))
    return 'blad'
  }
}
