import { z } from 'zod'
import { toLowerTrimmed } from '@/core/contact/emails'
import { allOf, anyOf, arrayUnion, where } from '@/core/database/documents'
import {
  dataPath,
  delegationsCollection,
  devBoardsCollection,
  leadIndexCollection,
  organizationPath,
  soloBoardId,
  systemConfigPath,
  userPath,
} from '@/core/database/paths'
import { isRealOfficeId, isSuperAdminEmail, officeIdOf } from '@/core/people/roles'
import { hasPilotAccess } from '@/core/people/rollout'
import type { DevBoardDocument } from '@/core/records/devBoard'
import type { Organization } from '@/core/records/organization'
import type { Delegation } from '@/core/records/secretariat'
import type { SystemConfig } from '@/core/records/systemConfig'
import type { UserProfile } from '@/core/records/user'
import { nowIso } from '@/core/time/today'
import { withoutFields } from '../../access/fields'
import { newOfficeId } from '../../accounts/newOfficeId'
import { addAuditEntry } from '../../addAuditEntry'
import type { Documents } from '../../database/contract'
import { enqueue } from '../../jobs/frame/enqueue'
import { freeClients } from '../../lifecycle/freeClients'
import type { Mover } from '../../lifecycle/lifecycle'
import { countMovingClients, moveRecords } from '../../lifecycle/moveRecords'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'

const deeds = {
  zawies: 'Zawieszono',
  przywroc: 'Przywrócono',
  przenies: 'Przeniesiono',
  zalozBiuro: 'Założono biuro dla',
}

/**
 * Suspends an account, lets it in again or moves it to another office. What goes along, each collection's rule says. Whom
 * it finds in that office already, it moves once more. "zabiera" tells how many clients he would bring, "zalozBiuro" gives
 * whoever works alone an office of his own.
 */
export default serverFunction({
  caller: 'super-admin',
  refusesVisits: true,
  body: z.object({
    uid: z.string().min(1).max(200),
    akcja: z.enum(['zawies', 'przywroc', 'przenies', 'zalozBiuro', 'zabiera']),
    orgId: z.string().max(200).optional(),
  }),
  async handle({ body: { uid, akcja, orgId }, caller, documents }) {
    const profile = await documents.find<UserProfile>(userPath(uid))
    if (!profile) throw new Refusal(400, say('server.unknownRecord'))
    if (uid === caller.uid || profile.isStatic || isSuperAdminEmail(profile.email)) {
      throw new Refusal(403, say('sek.SuperAdminDashboard.kontoChronione'))
    }
    const mover = { uid, email: profile.email, from: officeIdOf(profile), to: orgId ?? '' }
    if (akcja === 'zabiera') return { klienci: await countMovingClients(documents, mover) }
    if (akcja === 'zalozBiuro') {
      if (!(await foundOffice(documents, profile, mover))) return
    } else if (akcja === 'przenies') {
      const office = orgId ? await documents.find<Organization>(organizationPath(orgId)) : null
      if (!orgId || !office) throw new Refusal(400, say('sek.SuperAdminDashboard.nieMaBiura'))
      // Whom his office has shut out, it has told that his clients stay. He doesn't find them again elsewhere.
      if (profile.isBlocked) await freeClients(documents, { ...mover, orgId }, 'Opiekun odszedł z biura.')
      const involved = anyOf(where('bossUid', '==', uid), where('assistantUid', '==', uid))
      const ended =
        profile.orgId === orgId
          ? []
          : await documents.list<Delegation>(
              [delegationsCollection],
              [allOf(involved, where('status', '==', 'active'))],
            )
      await documents.batch((batch) => {
        batch.update(userPath(uid), { orgId })
        for (const { id } of ended) {
          batch.update([delegationsCollection, id], { status: 'revoked', revokedAt: nowIso() })
        }
      })
      await moveRecords(documents, mover)
      await keepRollouts(documents, mover)
    } else {
      // The job `accountState` shuts or opens the login within this write.
      const isBlocked = akcja === 'zawies'
      await documents.update(userPath(uid), { isBlocked, status: isBlocked ? 'suspended' : 'active' })
    }
    const target = akcja === 'przenies' ? ` do biura ${orgId}` : ''
    await addAuditEntry(documents, caller, {
      type: 'warning',
      action: `KONTO_${akcja.toUpperCase()}`,
      details: `${deeds[akcja]} konto ${profile.email}${target}.`,
      orgId: profile.orgId,
    })
  },
})

/** The clients whom he has kept in his former office go on writing to him, also where this was opened for that one alone. */
async function keepRollouts(documents: Documents, { uid, email, from, to }: Mover): Promise<void> {
  const kept = allOf(where('agentUid', '==', uid), where('orgId', '==', from))
  if ((await documents.count([leadIndexCollection], [kept])) === 0) return
  await documents.transaction(async (tx) => {
    const config = await tx.find<SystemConfig>(systemConfigPath())
    for (const name of ['pilotSzkody', 'panelKlienta'] as const) {
      const isOpenIn = (orgId: string) => hasPilotAccess({ email, orgId, konfig: config?.[name], tryb: 'pomocnik' })
      if (!isOpenIn(from) || isOpenIn(to)) continue
      tx.update(systemConfigPath(), { [`${name}.konta`]: arrayUnion(toLowerTrimmed(email)) })
    }
  })
}

/** With what is the office's from now on. False when he has one. */
function foundOffice(documents: Documents, { name = '', email }: UserProfile, mover: Mover): Promise<boolean> {
  const { uid } = mover
  const to = newOfficeId(name)
  const office: Organization = { name: name || email, createdAt: nowIso(), status: 'active', ownerEmail: email }
  return documents.transaction(async (tx) => {
    const { orgId, ofertaKlienta } = await tx.read<UserProfile>(userPath(uid))
    if (isRealOfficeId(orgId)) return false
    const ownBoard = dataPath(devBoardsCollection, soloBoardId(uid))
    const board = await tx.find<DevBoardDocument>(ownBoard)
    tx.create(organizationPath(to), { ...office, id: to, ofertaKlienta })
    if (board) {
      tx.create(dataPath(devBoardsCollection, to), withoutFields(board, ['id']))
      tx.delete(ownBoard)
    }
    tx.update(userPath(uid), { orgId: to })
    enqueue(tx, 'foundersRecords', { ...mover, to, isFounder: true } satisfies Mover)
    return true
  })
}
