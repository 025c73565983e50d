import { anyOf } from '@/core/database/documents'
import { goalsCollection, idCeluAgenta, idCeluBiura, userPath } from '@/core/paths'
import { isRealOfficeId, officeIdOf } from '@/core/people/roles'
import type { CelSprzedazy } from '@/core/records/goal'
import type { UserProfile } from '@/core/records/user'
import { deletedWithBusiness, ofOffice } from '../../lifecycle/lifecycle'
import type { Actor } from '../actor'
import { field, inDirectedOffices, inManagedOffice } from '../conditions'
import { areIds } from '../fields'
import { number, oneOf, optional, texts } from '../fieldTypes'
import { rulesFor, setWhole, type Attempt } from '../rulesFor'

/** Who sets a person's goal must have that person in his office now. */
async function maySet(me: Actor, goal: CelSprzedazy, write: Attempt): Promise<boolean> {
  const { orgId, typ, agentUid, miesiac } = goal
  const leadsOffice = isRealOfficeId(orgId) && (me.manages(orgId) || me.directs(orgId))
  if (typ === 'biuro') return leadsOffice && !agentUid && write.id === idCeluBiura(orgId, miesiac)
  if (!areIds(agentUid) || write.id !== idCeluAgenta(agentUid!, miesiac)) return false
  if (agentUid === me.uid) return orgId === me.orgId
  return leadsOffice && officeIdOf(await write.before<UserProfile>(userPath(agentUid!))) === orgId
}

export const monthlyGoals = rulesFor<CelSprzedazy>(goalsCollection, {
  lifecycle: {
    ...ofOffice,
    office: deletedWithBusiness(({ uid }) => field('agentUid').is(uid)),
    inOfficeExport: { as: 'cele' },
  },
  keys: ['orgId', 'agentUid'],
  indexes: [['orgId'], ['agentUid']],
  read: (me) => anyOf(field('agentUid').is(me.uid), inManagedOffice(me), inDirectedOffices(me)),
  authorFields: ['ustawil'],
  ...setWhole(maySet),
  remove: (me, { orgId, agentUid }) => agentUid === me.uid || me.manages(orgId) || me.directs(orgId),
  fields: {
    ...texts('orgId', 'miesiac', 'ustawil', 'zaktualizowano'),
    typ: oneOf('agent', 'biuro'),
    ...optional(texts('agentUid')),
    skladka: number,
  },
})
