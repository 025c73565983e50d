// What a manager keeps about the people of his office. Directors see none of it.
import { allOf, anyOf, not, type Condition } from '@/core/database/documents'
import { userPath } from '@/core/paths'
import type { UserProfile } from '@/core/records/user'
import { ofOffice } from '../../lifecycle/lifecycle'
import type { Actor } from '../actor'
import { field, inManagedOffice } from '../conditions'
import { areIds } from '../fields'
import { rulesFor, type Attempt, type Rules } from '../rulesFor'

interface AboutAgent {
  orgId: string
  agentUid: string
}

const layout = {
  lifecycle: ofOffice,
  keys: ['orgId', 'agentUid', 'status', 'termin', 'tydzien'],
  indexes: [['orgId'], ['agentUid']],
}

function agentAndManager(me: Actor): Condition {
  return anyOf(inManagedOffice(me), field('agentUid').is(me.uid))
}

async function managesAgent(me: Actor, { orgId, agentUid }: AboutAgent, write: Attempt): Promise<boolean> {
  if (!me.manages(orgId) || !areIds(agentUid)) return false
  return (await write.before<UserProfile>(userPath(agentUid)))?.orgId === orgId
}

function keptByManager(fits: (me: Actor, record: AboutAgent, id: string) => boolean): Rules<AboutAgent> {
  const mayKeep = (me: Actor, record: AboutAgent, id: string) => me.manages(record.orgId) && fits(me, record, id)
  return {
    ...layout,
    read: agentAndManager,
    authorFields: ['ustawil', 'utworzyl'],
    create: (me, record, write) => fits(me, record, write.id) && managesAgent(me, record, write),
    change: (me, before, _after, write) => mayKeep(me, before, write.id) && !write.changesAny('orgId', 'agentUid'),
    remove: (me, record, write) => mayKeep(me, record, write.id),
  }
}

export const agentLicences = rulesFor(
  'uprawnienia_agentow',
  keptByManager((_me, { agentUid }, id) => id === agentUid),
)

export const oneToOneTalks = rulesFor(
  'rozmowy_1na1',
  keptByManager(() => true),
)

/** An agent who becomes a manager still does not read what was noted about him. */
export const managerNotes = rulesFor('notatki_menadzera', {
  ...keptByManager((me, { agentUid }, id) => id === agentUid && agentUid !== me.uid),
  read: (me) => allOf(inManagedOffice(me), not(field('agentUid').is(me.uid))),
})

const managersPart = ['odpowiedz', 'doRozmowy']

export const weeklySummaries = rulesFor<AboutAgent & { tydzien: string; odpowiedz?: { kto: string } }>(
  'podsumowania_tygodnia',
  {
    ...layout,
    read: agentAndManager,
    create: (me, { orgId, agentUid, tydzien }, write) =>
      agentUid === me.uid &&
      me.belongsTo(orgId) &&
      write.id === `${agentUid}_${tydzien}` &&
      !write.changesAny(...managersPart),
    change(me, before, after, write) {
      if (me.manages(before.orgId) && write.changesOnly(...managersPart)) {
        return !write.changesAny('odpowiedz') || write.isAuthor(after.odpowiedz?.kto)
      }
      return before.agentUid === me.uid && !write.changesAny('orgId', 'agentUid', 'tydzien', ...managersPart)
    },
  },
)

export const praise = rulesFor<AboutAgent>('pochwaly', {
  ...layout,
  read: agentAndManager,
  authorFields: ['od'],
  create: managesAgent,
  change: (me, before, _after, write) => before.agentUid === me.uid && write.changesOnly('przeczytana'),
})
