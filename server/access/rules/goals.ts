import { anyOf } from '@/core/database/documents'
import { isGoalGiven } from '@/core/people/goalRules'
import { goalsCollection, idCeluAgenta, idCeluBiura, userPath } from '@/core/database/paths'
import { isRealOfficeId, officeIdOf } from '@/core/people/roles'
import type { CelSprzedazy } from '@/core/records/goal'
import type { UserProfile } from '@/core/records/user'
import { deletedWithBusiness, ofOffice } from '../../lifecycle/lifecycle'
import type { Actor } from '../actor'
import { field, inDirectedOffices, inManagedOffice } from '../conditions'
import { areIds } from '../fields'
import { number, oneOf, optional, texts } from '../fieldTypes'
import { rulesFor, type Attempt } from '../rulesFor'

/** Who sets a person's goal must have that person in his office now. */
async function maySet(me: Actor, goal: CelSprzedazy, write: Attempt): Promise<boolean> {
  const { orgId, typ, agentUid, miesiac } = goal
  const leadsOffice = isRealOfficeId(orgId) && (me.manages(orgId) || me.directs(orgId))
  if (typ === 'biuro') return leadsOffice && !agentUid && write.id === idCeluBiura(orgId, miesiac)
  if (!areIds(agentUid) || write.id !== idCeluAgenta(agentUid!, miesiac)) return false
  if (agentUid === me.uid) return orgId === me.orgId
  const agent = await write.before<UserProfile>(userPath(agentUid!))
  return leadsOffice && officeIdOf(agent) === orgId && !agent?.isBlocked
}

const isGivenTo = (me: Actor, goal: CelSprzedazy) =>
  goal.agentUid === me.uid && isGoalGiven(goal, { ...me.profile, uid: me.uid })

const ofPerson = ({ uid }: { uid: string }) => field('agentUid').is(uid)

export const monthlyGoals = rulesFor<CelSprzedazy>(goalsCollection, {
  lifecycle: {
    ...ofOffice,
    inHand: 'stays',
    office: deletedWithBusiness(ofPerson),
    // They stay beside what he has sold there. Of later months he has none: `jobs/goalsOfLeaver`.
    move: { rows: ofPerson, isPutAside: true },
    inOfficeExport: { as: 'cele' },
  },
  keys: ['orgId', 'agentUid'],
  indexes: [['orgId'], ['agentUid']],
  read: (me) => anyOf(field('agentUid').is(me.uid), inManagedOffice(me), inDirectedOffices(me)),
  authorFields: ['ustawil'],
  create: maySet,
  change: (me, before, after, write) => !isGivenTo(me, before) && maySet(me, after, write),
  remove: (me, goal) =>
    me.manages(goal.orgId) ||
    me.directs(goal.orgId) ||
    (goal.agentUid === me.uid && goal.orgId === me.orgId && !isGivenTo(me, goal)),
  fields: {
    ...texts('orgId', 'miesiac', 'ustawil', 'zaktualizowano'),
    typ: oneOf('agent', 'biuro'),
    ...optional(texts('agentUid')),
    skladka: number,
  },
})
