// The only writer of an adviser's grants to assistants. Rights come from the delegation; its mirror only follows it.
import {
  accessByConsents,
  consentsOf,
  defaultDelegationScope,
  intakeOptions,
  isDelegationActive,
} from '@/core/people/delegationRules'
import type { Path, Stored, Transaction, Writer } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import {
  delegationDocId,
  delegationMirrorDocId,
  delegationMirrorsCollection,
  delegationsCollection,
} from '@/core/database/paths'
import type { Delegation, DelegationMirror, DelegationScope, SubstituteConsent } from '@/core/records/secretariat'
import { translate } from '@/core/texts/text'
import { nowIso, warsawToday } from '@/core/time/today'
import { UserError } from '@/core/texts/userError'
import { updateLeadMeetings } from '@/leads/meetings/updateLeadMeetings'
import {
  type Database,
  listenList,
  readDocument,
  readList,
  runTransaction,
  setDocument,
  type Stop,
  where,
} from '@/platform/database'

export interface DelegationParty {
  uid: string
  email?: string | null
  name?: string | null
}

/** Somebody of the office who is signed in, or whose matters are shown. */
export interface OfficePerson extends DelegationParty {
  email: string
}

type OnDelegations = (delegations: Stored<Delegation>[]) => void

const isActive = where('status', '==', 'active')

function delegationPath({ bossUid, assistantUid }: Pick<Delegation, 'bossUid' | 'assistantUid'>): Path {
  return [delegationsCollection, delegationDocId(bossUid, assistantUid)]
}

function mirrorPath(bossEmail: string, assistantUid: string): Path {
  return [delegationMirrorsCollection, delegationMirrorDocId(bossEmail, assistantUid)]
}

function mirrorOf({ bossUid, bossEmail, assistantUid, assistantEmail, orgId, scope }: Delegation): DelegationMirror {
  return {
    bossUid,
    bossEmail,
    assistantUid,
    assistantEmail,
    orgId,
    scope: { ...defaultDelegationScope, ...scope },
    status: 'active',
    revokedAt: null,
    updatedAt: nowIso(),
  }
}

/** The delegations in force that were granted to this assistant. */
export function listenAssistantDelegations(db: Database, assistantUid: string, onChange: OnDelegations): Stop {
  const granted = [where('assistantUid', '==', assistantUid), isActive]
  return listenList<Delegation>(db, [delegationsCollection], granted, ({ records }) =>
    onChange(records.filter((delegation) => isDelegationActive(delegation))),
  )
}

/** All that this adviser has granted, the revoked ones too. */
export function listenBossDelegations(db: Database, bossUid: string, onChange: OnDelegations): Stop {
  const granted = [where('bossUid', '==', bossUid)]
  return listenList<Delegation>(db, [delegationsCollection], granted, ({ records }) => onChange(records))
}

type GrantArguments = [
  boss: DelegationParty,
  assistant: DelegationParty,
  orgId: string | null | undefined,
  scope?: Partial<DelegationScope> | null,
  createdBy?: string | null,
]

function newDelegation([boss, assistant, orgId, scope, createdBy]: GrantArguments): Delegation {
  if (!boss.uid || !assistant.uid) throw new UserError(translate('sek.secretariatService.brakUid'))
  return {
    bossUid: boss.uid,
    bossEmail: toLowerTrimmed(boss.email),
    bossName: boss.name || boss.email || '',
    assistantUid: assistant.uid,
    assistantEmail: toLowerTrimmed(assistant.email),
    assistantName: assistant.name || assistant.email || '',
    orgId: orgId ?? '',
    scope: { ...defaultDelegationScope, ...scope },
    status: 'active',
    createdAt: nowIso(),
    createdBy: createdBy || boss.email || '',
    revokedAt: null,
    // Always written, so that a plain grant never inherits the end date of an old substitution.
    temporary: null,
    startsAt: null,
    expiresAt: null,
    replacingEmail: null,
    consents: null,
  }
}

function grant(writer: Writer, delegation: Delegation): void {
  writer.set(delegationPath(delegation), delegation, { merge: true })
  writer.set(mirrorPath(delegation.bossEmail, delegation.assistantUid), mirrorOf(delegation), { merge: true })
}

// Transactions, since a write that waits for the connection would pass as an access given or, worse, taken away.

/** Revives an earlier grant to the same assistant and keeps its intake. Gives the delegation's id. */
export async function grantDelegation(db: Database, ...granted: GrantArguments): Promise<string> {
  const delegation = newDelegation(granted)
  await runTransaction(db, async (tx) => grant(tx, delegation))
  return delegationDocId(delegation.bossUid, delegation.assistantUid)
}

/** A substitute sees the clients whom the absent assistant sees. Whoever has lasting access already keeps it as it is. */
export async function grantSubstitution(
  tx: Transaction,
  granted: GrantArguments,
  {
    replacingUid,
    ...terms
  }: Pick<SubstituteConsent, 'startsAt' | 'expiresAt' | 'replacingEmail'> & { replacingUid: string },
): Promise<void> {
  const delegation = newDelegation(granted)
  const stored = await tx.find<Delegation>(delegationPath(delegation))
  if (stored?.status === 'active' && !stored.temporary) return
  const replaced = await tx.find<Delegation>(
    delegationPath({ bossUid: delegation.bossUid, assistantUid: replacingUid }),
  )
  const consent = { ...terms, scope: delegation.scope, intake: replaced?.intake ?? 'all' }
  // Between midnight and the nightly tidying one may have ended, and the others still hold.
  const today = warsawToday()
  const earlier = stored?.status === 'active' ? consentsOf(stored).filter(({ expiresAt }) => expiresAt >= today) : []
  grant(tx, { ...delegation, temporary: true, ...accessByConsents([...earlier, consent], today) })
}

export function revokeDelegation(
  db: Database,
  bossUid: string,
  assistantUid: string,
  bossEmail?: string | null,
): Promise<void> {
  const revocation = { status: 'revoked', revokedAt: nowIso() }
  return runTransaction(db, async (tx) => {
    tx.update(delegationPath({ bossUid, assistantUid }), revocation)
    if (bossEmail) tx.set(mirrorPath(bossEmail, assistantUid), revocation, { merge: true })
  })
}

/** Writes the missing and the revoked mirrors of the user's active grants, and says how many. */
export async function syncDelegationMirrors(
  db: Database,
  user: { uid?: string; email?: string | null; orgId?: string | null },
): Promise<number> {
  if (!user.uid || !user.email) return 0
  const bossEmail = toLowerTrimmed(user.email)
  const granted = await readList<Delegation>(db, [delegationsCollection], [where('bossUid', '==', user.uid), isActive])

  let written = 0
  for (const delegation of granted) {
    const path = mirrorPath(bossEmail, delegation.assistantUid)
    if ((await readDocument<DelegationMirror>(db, path))?.status === 'active') continue
    const orgId = delegation.orgId || user.orgId || ''
    await setDocument(db, path, mirrorOf({ ...delegation, bossEmail, orgId }), { merge: true })
    written++
  }
  return written
}

export function setDelegationIntake(
  db: Database,
  delegation: Pick<Delegation, 'bossUid' | 'assistantUid'>,
  intakeId: string,
  actorEmail: string,
): Promise<void> {
  const intake = intakeOptions().find(({ id }) => id === intakeId)?.id ?? 'all'
  return runTransaction(db, async (tx) => {
    const { consents } = await tx.read<Delegation>(delegationPath(delegation))
    tx.update(delegationPath(delegation), {
      intake,
      intakeChangedAt: nowIso(),
      intakeChangedBy: toLowerTrimmed(actorEmail),
      ...(consents && { consents: consents.map((consent) => ({ ...consent, intake })) }),
    })
  })
}

const modeHeadlines = {
  private: '🔒 KLIENT WYŁĄCZONY z pracy sekretariatu — prowadzi go właściciel.',
  shared: '🤝 KLIENT PRZEKAZANY sekretariatowi.',
  default: '↩️ USTAWIENIE SEKRETARIATU cofnięte do domyślnego dla biura.',
}

/** Any mode but "private" and "shared" leaves the client to the delegation's intake. */
export async function setLeadSecretariatMode(
  db: Database,
  leadId: string,
  mode: string | null,
  actorEmail: string,
): Promise<void> {
  if (!leadId) throw new UserError(translate('sek.secretariatService.brakKlienta'))
  const secretariatMode = mode === 'private' || mode === 'shared' ? mode : null
  await updateLeadMeetings(db, leadId, (meetings) => ({
    meetings,
    historyEntry: makeHistoryEntry('system', modeHeadlines[secretariatMode ?? 'default'], actorEmail),
    extra: { secretariatMode },
  }))
}
