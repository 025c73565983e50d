import { useEffect, useReducer, useState } from 'react'
import { countedGoals, isGoalGiven, sumOfGoals } from '@/core/people/goalRules'
import { goalsCollection } from '@/core/database/paths'
import { isRealOfficeId, noOfficeId } from '@/core/people/roles'
import { readMoney } from '@/core/amounts/readAmounts'
import type { CelSprzedazy } from '@/core/records/goal'
import type { SessionUser } from '@/core/records/user'
import { kluczMiesiaca } from '@/core/time/periods'
import { errorCode, errorMessage } from '@/core/texts/userError'
import { db, readDocument, readList, where } from '@/platform/database'
import { readStored, removeStored, writeStored } from '@/platform/deviceStore'
import type { ReportPeriod } from '../reportPeriods'
import { type CelRaportu, goalId, readOfficeGoals, saveGoals, wybierzCelRaportu } from './goals'
import { grupujCeleWgMiesiaca } from './goalsByMonth'

/** Holds a goal of the time when goals lived on the device only. */
const oldGoalKey = 'kelvo_monthly_goal'
const unsavedGoalKey = (docId: string) => `kelvo_cel_${docId}`

interface Person {
  id: string
  email: string
  name: string
  isBlocked?: boolean
  blockedAt?: string
}

interface Options {
  isTeam: boolean
  user: Pick<SessionUser, 'uid' | 'orgId' | 'role' | 'strukturaId'>
  selectedAgentFilter: string
  people: readonly Person[]
  period: ReportPeriod
  /** The last moment that the figures tell of: a goal stands beside the premium of its own month. */
  periodEnd: number
}

interface Shown {
  docId: string | null
  cel: number
  /** The office has no goal of its own. */
  isSumOfAgents: boolean
  /** The server does not know it. */
  isOnDeviceOnly: boolean
  /** Whether the office has set one is not known. */
  hasFailed: boolean
  /** Somebody else has set it: it is only to be read. */
  isGiven: boolean
}

const noGoal = { cel: 0, isSumOfAgents: false, isOnDeviceOnly: false, hasFailed: false, isGiven: false }

export interface ReportGoal extends Shown {
  choice: CelRaportu<Person>
  miesiac: string
  /** False where there is nobody whose goal it could be, and where one may be that nobody sees. */
  maySet: boolean
  /** Gives false for a text that is no amount. */
  setGoal: (typed: string) => boolean
}

/** The month's goal of whoever the reports show. */
export function useGoal({ isTeam, user, selectedAgentFilter, people, period, periodEnd }: Options): ReportGoal {
  const { uid, orgId, role, strukturaId } = user
  const [round, readAgain] = useReducer((count: number) => count + 1, 0)
  const prawdziweBiuro = isRealOfficeId(orgId)
  const miesiac = kluczMiesiaca(periodEnd)
  const choice = wybierzCelRaportu({
    ...{ trybZespolu: isTeam, prawdziweBiuro, wybranyEmail: selectedAgentFilter },
    ...{ ludzie: people, uid, orgId, miesiac },
  })
  const { docId, zespol, agentUid } = choice
  const [shown, setShown] = useState<Shown>({ docId: null, ...noGoal })

  useEffect(() => {
    let isWanted = true
    const load = async () => {
      if (!docId) return noGoal
      if (isTeam && prawdziweBiuro) return readOfficesGoal(orgId!, docId, miesiac, zespol ? people : null)
      const own = { orgId: orgId || noOfficeId, uid, miesiac }
      return readOwnGoal(docId, { uid, orgId, role, strukturaId }, isTeam || miesiac !== kluczMiesiaca() ? null : own)
    }
    void load().then((goal) => isWanted && setShown({ docId, ...goal }))
    return () => {
      isWanted = false
    }
  }, [docId, isTeam, prawdziweBiuro, orgId, miesiac, zespol, uid, role, strukturaId, people, round])

  function setGoal(typed: string): boolean {
    const cel = readMoney(typed)
    if (cel === null || cel < 0 || !docId) return false
    setShown({ docId, ...noGoal, cel })
    const change = zespol ? { biuro: cel } : { agenci: { [agentUid!]: cel } }
    saveGoals(db, { orgId: orgId || noOfficeId, miesiac, ...change }, uid).then(
      () => {
        removeStored(oldGoalKey)
        removeStored(unsavedGoalKey(docId))
      },
      (error: unknown) => {
        console.warn('[Reports goal save]', errorMessage(error))
        // Meanwhile somebody has set it for him.
        if (errorCode(error) === 'permission-denied') return readAgain()
        writeStored(unsavedGoalKey(docId), String(cel))
        // By now another person's goal may be shown.
        setShown((now) => (now.docId === docId ? { ...now, isOnDeviceOnly: true } : now))
      },
    )
    return true
  }

  const current = shown.docId === docId ? shown : { docId, ...noGoal }
  return {
    ...current,
    choice,
    miesiac,
    maySet: docId !== null && period !== 'this_week' && !current.hasFailed,
    setGoal,
  }
}

/** Without a goal of its own an office has those of its `agents` together. */
async function readOfficesGoal(orgId: string, docId: string, miesiac: string, agents: readonly Person[] | null) {
  try {
    const goals = await readOfficeGoals(db, orgId)
    const goal = goals.find((one) => goalId(one) === docId)
    if (goal || !agents) return { ...noGoal, cel: goal?.skladka ?? 0 }
    const ofAgents = grupujCeleWgMiesiaca(goals)[miesiac]?.agenci ?? {}
    const cel = sumOfGoals(countedGoals(ofAgents, miesiac, agents))
    return { ...noGoal, cel, isSumOfAgents: cel > 0 }
  } catch (error) {
    console.warn('[Reports goal zespół]', errorMessage(error))
    return { ...noGoal, hasFailed: true }
  }
}

/** From the office that he has left since. */
async function readPutAside(docId: string, uid: string): Promise<CelSprzedazy | undefined> {
  const goals = await readList<CelSprzedazy>(db, [goalsCollection], [where('agentUid', '==', uid)])
  return goals.find((goal) => goalId(goal) === docId)
}

const storedAmount = (key: string) => Number(readStored(key)) || 0

async function readOwnGoal(
  docId: string,
  user: Options['user'],
  current: { orgId: string; uid: string; miesiac: string } | null,
) {
  try {
    const goal =
      (await readDocument<CelSprzedazy>(db, [goalsCollection, docId])) ?? (await readPutAside(docId, user.uid))
    if (goal) return { ...noGoal, cel: goal.skladka, isGiven: isGoalGiven(goal, user) }
    const cel = current ? storedAmount(oldGoalKey) : 0
    if (current && cel > 0) {
      const { orgId, uid, miesiac } = current
      void saveGoals(db, { orgId, miesiac, agenci: { [uid]: cel } }, uid).catch(() => {})
    }
    return { ...noGoal, cel: Math.max(0, cel) }
  } catch (error) {
    console.warn('[Reports goal]', errorMessage(error))
    const cel = storedAmount(unsavedGoalKey(docId)) || storedAmount(oldGoalKey)
    return { ...noGoal, cel, isOnDeviceOnly: true }
  }
}
