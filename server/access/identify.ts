/*
 * Turns a sign-in token into a caller with the rights that hold at one moment. The token gives a
 * session, its uid leads to the account's records, and from these come the standing and the actor;
 * a super admin on a visit gets the visited account as a second actor. With the caller go the
 * queries on which the answer rests and the time when it runs out, so a record read here for a
 * decision has to be among those queries.
 */
import { isDelegationActive } from '@/core/people/delegationRules'
import { anyOf, documentIdIn, where, type Condition, type Path } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import {
  absencesCollection,
  dataPath,
  delegationsCollection,
  organizationPath,
  organizationsCollection,
  structuresCollection,
  supportAccessCollection,
  userPath,
  usersCollection,
} from '@/core/database/paths'
import type { Absence } from '@/core/records/office'
import type { Organization, Struktura } from '@/core/records/organization'
import type { Delegation } from '@/core/records/secretariat'
import type { SupportAccessWindow, UserProfile } from '@/core/records/user'
import { isSuperAdminEmail, noOfficeId, officeIdOf } from '@/core/people/roles'
import { sesjaUniewazniona, supportAccessEnd } from '@/core/people/sessions'
import { SUPER_ADMIN_EMAIL } from '@/core/settings'
import { addDaysIso } from '@/core/time/days'
import { warsawDate, warsawToday } from '@/core/time/today'
import { accountStateCollection, type CheckToken, type Session } from '../accounts/session'
import type { Identify, Reader, Rights } from '../database/contract'
import { shareRuns } from '../shareRuns'
import { type Actor, officesOf, toActor, type AccountRecords, type Standing } from './actor'
import { toCaller, type Caller, type CountSearch } from './caller'

const hourMs = 3_600_000

export interface Knowledge {
  documents: Reader
  countSearch: CountSearch
}

export function createIdentify({ checkToken, ...known }: Knowledge & { checkToken: CheckToken }): Identify<Caller> {
  // A page, or somebody who means harm, may ask a hundred things at once.
  const share = shareRuns<Caller | null>()
  return (token) =>
    share(token, async () => {
      // A token without a session gives null before any record is read.
      const session = await checkToken(token)
      return session && callerOf(session, known)
    })
}

export async function callerOf(
  session: Session,
  { documents, countSearch }: Knowledge,
  now = Date.now(),
): Promise<Caller> {
  const isSuperAdmin = session.emailVerified && isSuperAdminEmail(session.email)
  const [own, visit] = await Promise.all([
    readAccount(session, documents, now),
    isSuperAdmin ? readVisit(session, documents, now) : null,
  ])
  const me = toActor(own, standingOf(session, own), isSuperAdmin)
  // The visited account is taken as good, whatever its own state, but a visitor whose own standing
  // isn't good gets no second actor.
  const visits = visit && me.standing === 'good' ? toActor(visit.account, 'good', false) : null
  const accounts = visit ? [own, visit.account] : [own]

  // The consent is a source whenever the session names a visit, even one that `readVisit` has
  // found to be over. The earliest end wins: a session until 18:00 with a visit until 15:00 holds
  // until 15:00.
  return toCaller(me, visits, session, {
    countSearch,
    dependsOn: [
      ...accounts.flatMap(sourcesOf),
      ...(session.visit ? [byId([supportAccessCollection], session.visit.uid)] : []),
    ],
    validUntil: Math.min(
      session.expiresAt,
      visit?.until ?? Infinity,
      ...accounts.flatMap((account) => substitutionTurns(account, now)),
    ),
  })
}

/**
 * The first reason found decides, so a blocked account has ended even if it also lacks a second
 * factor.
 */
function standingOf(session: Session, { profile, organization }: AccountRecords): Standing {
  if (session.isEnded || profile?.isBlocked) return 'ended'
  if (!profile) return 'no-profile'
  if (sesjaUniewazniona(profile.sesjeUniewaznioneAt, session.signedInAt)) return 'ended'
  // Only an account that still has an activation code waits here; without one, an unverified
  // address doesn't hold it back.
  if (!session.emailVerified && profile.isLegacyVerified !== true && profile.smsActivationCode) {
    return 'awaiting-activation'
  }
  const isDemanded = organization?.require2FA === true && !isOwner(session)
  return isDemanded && !session.hasSecondFactor ? 'needs-second-factor' : 'good'
}

/** No office tells him how to sign in, and so the page never asks him for a second factor. */
const isOwner = ({ email, emailVerified }: Session) => emailVerified && toLowerTrimmed(email) === SUPER_ADMIN_EMAIL

/** Two rounds of reads; a third for a director. */
async function readAccount(
  { uid, email }: { uid: string; email: string },
  documents: Reader,
  now: number,
): Promise<AccountRecords> {
  // Absences that lie ahead are read too, since only their last day is compared;
  // `substitutionTurns` needs their beginnings.
  const [profile, granted, standsIn] = await Promise.all([
    documents.find<UserProfile>(userPath(uid)),
    documents.list<Delegation>([delegationsCollection], [delegationsOf(uid), where('status', '==', 'active')]),
    documents.list<Absence>([absencesCollection], [standInOf(uid), where('to', '>=', warsawToday(now))]),
  ])
  const orgId = officeIdOf(profile)
  const [organization, structure] = await Promise.all([
    orgId === noOfficeId ? null : documents.find<Organization>(organizationPath(orgId)),
    profile?.strukturaId ? documents.find<Struktura>([structuresCollection, profile.strukturaId]) : null,
  ])
  const directedOrganizations = structure
    ? await documents.list<Organization>([organizationsCollection], [documentIdIn(officesOf(structure))])
    : []
  const inForce = granted.filter((delegation) => isDelegationActive(delegation, now))
  // `coming` is picked from all that is granted, not from what is in force. Days compare as text,
  // and a missing start, as an empty text, is never later than today.
  return {
    uid,
    email,
    profile,
    organization,
    structure,
    directedOrganizations,
    advisers: inForce.filter(({ assistantUid }) => assistantUid === uid),
    assistants: inForce.filter(({ bossUid }) => bossUid === uid),
    coming: granted.filter(({ temporary, startsAt }) => temporary && (startsAt ?? '') > warsawToday(now)),
    standsIn,
  }
}

/** What somebody may do at this moment, for what he has planned and what the server now does in his name. */
export async function actorOf(person: { uid: string; email: string }, documents: Reader, now: Date): Promise<Actor> {
  return toActor(await readAccount(person, documents, now.getTime()), 'good', isSuperAdminEmail(person.email))
}

async function readVisit({ visit }: Session, documents: Reader, now: number) {
  if (!visit) return null
  const [consent, account] = await Promise.all([
    documents.find<SupportAccessWindow>([supportAccessCollection, visit.uid]),
    readAccount(visit, documents, now),
  ])
  // The earlier end counts, and at that very moment the visit is over.
  const until = Math.min(visit.until, supportAccessEnd(consent))
  return now < until ? { account, until } : null
}

/**
 * Serves both the read and the sources, so that the two can't drift apart.
 */
function delegationsOf(uid: string): Condition {
  return anyOf(where('assistantUid', '==', uid), where('bossUid', '==', uid))
}

const standInOf = (uid: string) => where('substituteUid', '==', uid)

/**
 * Wider than what was read: status and dates are left out, so a delegation that becomes active or
 * an absence that is prolonged falls under these too.
 */
function sourcesOf({ uid, profile, structure }: AccountRecords): Rights['dependsOn'] {
  return [
    byId(dataPath(usersCollection), uid),
    byId([accountStateCollection], uid),
    byId([organizationsCollection], officeIdOf(profile), ...officesOf(structure)),
    ...(profile?.strukturaId ? [byId([structuresCollection], profile.strukturaId)] : []),
    { collection: [delegationsCollection], where: delegationsOf(uid) },
    { collection: [absencesCollection], where: standInOf(uid) },
  ]
}

function byId(collection: Path, ...ids: string[]): Rights['dependsOn'][number] {
  return { collection, where: documentIdIn(ids) }
}

/** When a substitution begins or ends. */
function substitutionTurns({ advisers, assistants, coming, standsIn }: AccountRecords, now: number): number[] {
  const temporary = [...advisers, ...assistants].filter((delegation) => delegation.temporary)
  // A beginning is the end of the day before. An absence from 2026-07-10 to 2026-07-12 turns at
  // 22:00 UTC on the 9th and on the 12th.
  const absences = standsIn.flatMap(({ from, to }) => [endOfWarsawDay(addDaysIso(from, -1)), endOfWarsawDay(to)])
  const ends = temporary.map(({ expiresAt }) => endOfWarsawDay(expiresAt ?? ''))
  const begins = coming.map(({ startsAt }) => endOfWarsawDay(addDaysIso(startsAt, -1)))
  // An absence under way has its beginning behind it, which would put the caller's end in the
  // past, so that moment is dropped. A single NaN would turn the whole `Math.min` in `callerOf`
  // into NaN.
  return [...ends, ...begins, ...absences.filter((moment) => moment > now)].filter(Number.isFinite)
}

/** Midnight in Warsaw is 22:00 UTC in summer and an hour later in winter. */
function endOfWarsawDay(day: string): number {
  const inSummer = Date.parse(`${day}T22:00:00Z`)
  // For 2026-07-10, 22:00 UTC is already the 11th in Warsaw and stands; for 2026-01-10 it is 23:00
  // of the same day, so an hour is added.
  return warsawDate(inSummer) > day ? inSummer : inSummer + hourMs
}
