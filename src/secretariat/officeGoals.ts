import { toLowerTrimmed } from '@/core/contact/emails'
import {
  callEventsCollection,
  delegationsCollection,
  officeGoalsCollection,
  officeTasksCollection,
} from '@/core/database/paths'
import type { Lead } from '@/core/records/lead'
import type { OfficeDocument, OfficeGoal, OfficeGoalMetric } from '@/core/records/office'
import { translate } from '@/core/texts/text'
import { daysBetweenIso } from '@/core/time/days'
import type { Moment } from '@/core/time/readTimes'
import { localDateKey, nowIso } from '@/core/time/today'
import { UserError } from '@/core/texts/userError'
import { addDocument, countDocuments, type Database, deleteDocument, where } from '@/platform/database'
import type { Tone } from '@/ui/tones'

interface Metric {
  id: OfficeGoalMetric
  label: () => string
  /** Follows a number. */
  unit: () => string
  hint: () => string
}

export const officeGoalMetrics: readonly Metric[] = [
  {
    id: 'calls',
    label: () => translate('sek.secretariatService.wykonaneRozmowy'),
    unit: () => translate('sek.secretariatService.ileRozmow'),
    hint: () => translate('sek.secretariatService.kazdePolaczenieZapisaneWTrakciePracy'),
  },
  {
    id: 'answered',
    label: () => translate('sek.secretariatService.odebraneRozmowy'),
    unit: () => translate('sek.secretariatService.ileRozmow'),
    hint: () => translate('sek.secretariatService.tylkoTeWKtorychKtosOdebral'),
  },
  {
    id: 'meetings',
    label: () => translate('sek.secretariatService.umowioneSpotkania'),
    unit: () => translate('sek.secretariatService.ileSpotkan'),
    hint: () => translate('sek.secretariatService.terminyWpisaneDoKalendarzaWTym'),
  },
  {
    id: 'tasks',
    label: () => translate('sek.secretariatService.zamknieteZlecenia'),
    unit: () => translate('sek.secretariatService.ileZlecen'),
    hint: () => translate('sek.secretariatService.zleceniaOdDoradcyOznaczoneJakoWykonane'),
  },
  {
    id: 'signed',
    label: () => translate('sek.secretariatService.podpisaneDokumenty'),
    unit: () => translate('sek.secretariatService.ileDokumentow'),
    hint: () => translate('sek.secretariatService.dokumentyDomknietePodpisemKlienta'),
  },
]

export const officeGoalPeriods: readonly { id: OfficeGoal['period']; label: () => string }[] = [
  { id: 'week', label: () => translate('sek.secretariatService.tydzien') },
  { id: 'month', label: () => translate('sek.secretariatService.miesiac') },
  { id: 'custom', label: () => translate('sek.secretariatService.wlasnyZakres') },
]

export interface NewOfficeGoal
  extends
    Pick<OfficeGoal, 'orgId' | 'personEmail' | 'from' | 'to'>,
    Partial<Pick<OfficeGoal, 'personName' | 'personUid' | 'period' | 'note'>> {
  metric: string
  target: number | string
  actorEmail: string
  actorName?: string | null
}

/** Gives the goal's id. */
export async function createOfficeGoal(db: Database, said: NewOfficeGoal): Promise<string> {
  const target = Number(said.target)
  const metric = officeGoalMetrics.find(({ id }) => id === said.metric)?.id
  const personEmail = toLowerTrimmed(said.personEmail)
  if (!(target > 0)) throw new UserError(translate('sek.secretariatService.podajIleMaBycLiczbeWieksza'))
  if (!metric) throw new UserError(translate('sek.secretariatService.wybierzCoLiczymy'))
  if (!personEmail) throw new UserError(translate('sek.secretariatService.wybierzCzyjToCel'))
  if (!said.from || !said.to) throw new UserError(translate('sek.secretariatService.podajOkres'))
  if (said.to < said.from) {
    throw new UserError(translate('sek.secretariatService.koniecOkresuWypadaPrzedJegoPoczatkiem'))
  }
  const goal: OfficeGoal = {
    orgId: said.orgId,
    personEmail,
    personName: said.personName ?? '',
    personUid: said.personUid || null,
    metric,
    target,
    period: said.period ?? 'week',
    from: said.from,
    to: said.to,
    note: (said.note ?? '').trim(),
    createdAt: nowIso(),
    createdBy: toLowerTrimmed(said.actorEmail),
    createdByName: said.actorName ?? '',
    closedAt: null,
  }
  return addDocument(db, [officeGoalsCollection], goal)
}

export function deleteOfficeGoal(db: Database, goalId: string): Promise<void> {
  return deleteDocument(db, [officeGoalsCollection, goalId])
}

type Measured = Pick<OfficeGoal, 'orgId' | 'metric' | 'personEmail' | 'personUid' | 'from' | 'to'>

interface Work {
  viewer: { uid: string; email: string }
  leads?: readonly Lead[]
  documents?: readonly OfficeDocument[]
}

/** Whether the viewer reads every client with whom the person books meetings: his own, or those of an assistant of his alone. */
async function readsAllMeetings(db: Database, goal: Measured, viewer: Work['viewer']): Promise<boolean> {
  if (toLowerTrimmed(goal.personEmail) === toLowerTrimmed(viewer.email)) return true
  if (!goal.personUid) return false
  const hers = [where('orgId', '==', goal.orgId), where('assistantUid', '==', goal.personUid)]
  const inForce = [...hers, where('status', '==', 'active')]
  const [all, mine] = await Promise.all([
    countDocuments(db, [delegationsCollection], inForce),
    countDocuments(db, [delegationsCollection], [...inForce, where('bossUid', '==', viewer.uid)]),
  ])
  return mine > 0 && all === mine
}

/** Colleagues' calls and tasks may be counted, but not read. Null when the viewer can't know the whole number. */
export async function measureGoalProgress(
  db: Database,
  goal: Measured,
  { viewer, leads = [], documents = [] }: Work,
): Promise<number | null> {
  const { orgId, metric, personEmail, personUid, from, to } = goal
  const person = toLowerTrimmed(personEmail)
  const isPersons = (email: string | null | undefined) => toLowerTrimmed(email) === person
  const isInPeriod = (time: string | null | undefined) => {
    const day = (time ?? '').slice(0, 10)
    return day >= from && day <= to
  }

  switch (metric) {
    case 'calls':
    case 'answered': {
      const calls = [where('performedBy', '==', person), where('day', '>=', from), where('day', '<=', to)]
      const answered = metric === 'answered' ? [where('wynik', '==', 'odebral')] : []
      return countDocuments(db, [callEventsCollection], [...calls, ...answered])
    }
    case 'meetings':
      if (!(await readsAllMeetings(db, goal, viewer))) return null
      return leads
        .flatMap(({ meetings = [] }) => meetings)
        .filter(({ createdBy, confirmedBy, user }) => isPersons(createdBy || confirmedBy || user))
        .filter(({ createdAt, date }) => isInPeriod(createdAt || date)).length
    case 'tasks':
      return countDocuments(
        db,
        [officeTasksCollection],
        [
          where('orgId', '==', orgId),
          where('doneBy', '==', person),
          where('status', '==', 'done'),
          where('doneAt', '>=', from),
          where('doneAt', '<=', `${to}T24`),
        ],
      )
    case 'signed':
      return documents.filter(
        ({ status, closedAt, closedBy, ownerUid, ownerEmail }) =>
          status === 'signed' &&
          isInPeriod(closedAt) &&
          (isPersons(closedBy) || isPersons(ownerEmail) || (!!personUid && ownerUid === personUid)),
      ).length
  }
}

export interface GoalPace {
  stan: 'done' | 'missed' | 'future' | 'ok' | 'warn' | 'late'
  label: string
  tone: Tone
}

const slowestFairPace = 0.7

export function goalPaceState(
  { from, to, target }: Pick<OfficeGoal, 'from' | 'to' | 'target'>,
  current: number,
  now: Moment = Date.now(),
): GoalPace {
  const today = localDateKey(now)
  const isReached = current >= target
  if (today < from) {
    return { stan: 'future', label: translate('sek.secretariatService.jeszczeSieNieZaczelo'), tone: 'neutral' }
  }
  if (isReached) return { stan: 'done', label: translate('sek.secretariatService.celOsiagniety'), tone: 'success' }
  if (today > to) {
    return { stan: 'missed', label: translate('sek.secretariatService.okresZamknietyNieUdaloSie'), tone: 'danger' }
  }
  const daysFromStart = (day: string) => Math.max(1, (daysBetweenIso(day, from) ?? 0) + 1)
  const expected = (target * daysFromStart(today)) / daysFromStart(to)
  if (current >= expected) return { stan: 'ok', label: translate('sek.secretariatService.wTempie'), tone: 'success' }
  return current >= expected * slowestFairPace
    ? { stan: 'warn', label: translate('sek.secretariatService.lekkoZaWolno'), tone: 'warning' }
    : { stan: 'late', label: translate('sek.secretariatService.zaWolnoZostajeZaDuzoNa'), tone: 'danger' }
}
