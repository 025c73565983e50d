// Who is signed in to the referrer's zone: his cookie, which no script can read, and what is stored of it.
import { createHash, randomBytes } from 'node:crypto'
import { where, type Stored, type Writer } from '@/core/database/documents'
import { referrersCollection } from '@/core/database/paths'
import type { ProfilPolecajacego } from '@/core/records/referrer'
import { msPerDay } from '@/core/time/days'
import type { Reader } from '../database/contract'
import { say } from '../say'
import { zoneCodePattern } from './zoneCode'
import { Refusal } from '../functions/frame/Refusal'
import type { Call } from '../functions/frame/serverFunction'
import { type CodeKey, sendCode } from '../oneTimeCodes'
import { sendingBy } from '../sendingLimits'
import { sendsSms } from '../settings'

const cookieName = 'kelvo_polecam'
const sessionDays = 30

interface ZoneSession {
  polecajacyId: string
  /** When the office corrects the number, whoever had the wrong one is signed out. */
  telefon: string
  validUntil: number
}

const sessionPath = (token: string) => ['zone_sessions', createHash('sha256').update(token).digest('hex')]

/** Null for an unknown code and for one whose referrer has ended: nobody can tell them apart. */
export async function referrerByCode(reader: Reader, code: string): Promise<Stored<ProfilPolecajacego> | null> {
  if (!zoneCodePattern.test(code)) return null
  const [found] = await reader.list<ProfilPolecajacego>([referrersCollection], [where('kod', '==', code)])
  return found && found.status !== 'zakonczony' ? found : null
}

/** Gives the value of the new cookie. */
export function openZoneSession(writer: Writer, { id, telefon = '' }: Stored<ProfilPolecajacego>): string {
  const token = randomBytes(32).toString('base64url')
  const session: ZoneSession = { polecajacyId: id, telefon, validUntil: Date.now() + sessionDays * msPerDay }
  writer.create(sessionPath(token), session)
  return token
}

function tokenOf({ request }: Pick<Call, 'request'>): string | undefined {
  return new RegExp(`(?:^|;\\s*)${cookieName}=([\\w-]{43})(?:;|$)`).exec(request.headers.cookie ?? '')?.[1]
}

export async function closeZoneSession(call: Pick<Call, 'request' | 'documents'>): Promise<void> {
  const token = tokenOf(call)
  if (token) await call.documents.delete(sessionPath(token))
}

/** An answer that signs in, or out with an empty token. */
export function withZoneCookie({ settings }: Pick<Call, 'settings'>, token: string, answer: object = {}): Response {
  const life = token ? sessionDays * 24 * 60 * 60 : 0
  // Over plain http a browser would drop a secure cookie, and nobody could sign in.
  const secure = settings.PUBLIC_URL.startsWith('https:') ? '; Secure' : ''
  const cookie = `${cookieName}=${token}; Path=/api/polecam; Max-Age=${life}; HttpOnly; SameSite=Strict${secure}`
  return Response.json(
    { ok: true, success: true, ...answer },
    { headers: { 'set-cookie': cookie, 'cache-control': 'no-store' } },
  )
}

/** Each request names the code of the page's own address: another referrer may have signed in on that device since. */
export async function referrerInZone(call: Pick<Call, 'request' | 'documents'>): Promise<Stored<ProfilPolecajacego>> {
  const { k } = call.request.query as { k?: unknown }
  const token = tokenOf(call)
  const session = token ? await call.documents.find<ZoneSession>(sessionPath(token)) : null
  const referrer =
    session && session.validUntil > Date.now()
      ? await call.documents.find<ProfilPolecajacego>([referrersCollection, session.polecajacyId])
      : null
  const isOpen = referrer && referrer.status !== 'zakonczony' && referrer.telefon === session?.telefon
  if (!isOpen || referrer.kod !== k) {
    throw new Refusal(401, say('server.referrers.signInAgain'))
  }
  return referrer
}

/** Nobody can wait for a code that only the local outbox has. */
export function demandSms({ settings }: Pick<Call, 'settings'>): void {
  if (!sendsSms(settings)) throw new Refusal(501, say('server.notConfigured'))
}

/** It goes to whatever number the agent has entered as a referrer's, and counts as one of his free SMS. Gives the doubt. */
export async function sendReferrerCode(
  call: Call,
  key: CodeKey,
  { agentUid, telefon = '' }: ProfilPolecajacego,
  textWith: (code: string) => string,
): Promise<string> {
  return sendCode(call, key, telefon, textWith, { counts: [sendingBy(agentUid, 'free-sms')] })
}
