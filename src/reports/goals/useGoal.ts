import { useEffect, useState } from 'react'
import { goalsCollection } from '@/core/paths'
import { isRealOfficeId, noOfficeId } from '@/core/people/roles'
import { parsujKwoteCelu } from '@/core/readAmounts'
import type { CelSprzedazy } from '@/core/records/goal'
import { kluczMiesiaca, zakresMiesiaca } from '@/core/time/periods'
import { errorMessage } from '@/core/userError'
import { db, readDocument } from '@/platform/database'
import { readStored, removeStored, writeStored } from '@/platform/deviceStore'
import { useNow } from '@/ui/useNow'
import type { ReportPeriod } from '../reportPeriods'
import { type CelRaportu, goalId, readOfficeGoals, saveGoals, wybierzCelRaportu } from './goals'

/** Holds a goal of the time when goals lived on the device only. */
const oldGoalKey = 'kelvo_monthly_goal'
const unsavedGoalKey = (docId: string) => `kelvo_cel_${docId}`

interface Options {
  isTeam: boolean
  user: { uid: string; orgId?: string }
  selectedAgentFilter: string
  people: readonly { id: string; email: string; name: string }[]
  period: ReportPeriod
}

interface Shown {
  docId: string | null
  cel: number
  /** The office has no goal of its own. */
  isSumOfAgents: boolean
  /** The server does not know it. */
  isOnDeviceOnly: boolean
}

const noGoal = { cel: 0, isSumOfAgents: false, isOnDeviceOnly: false }

type Choice = CelRaportu<{ id: string; email: string; name: string }>

export interface ReportGoal extends Shown {
  choice: Choice
  miesiac: string
  /** False where there is nobody whose goal it could be. */
  maySet: boolean
  /** Gives false for a text that is no amount. */
  setGoal: (typed: string) => boolean
}

/** The month's goal of whoever the reports show. */
export function useGoal({ isTeam, user, selectedAgentFilter, people, period }: Options): ReportGoal {
  const { uid, orgId } = user
  const now = useNow()
  const prawdziweBiuro = isRealOfficeId(orgId)
  const miesiac = kluczMiesiaca(zakresMiesiaca(now, period === 'last_month' ? -1 : 0).od)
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
      if (isTeam && prawdziweBiuro) return readOfficesGoal(orgId!, docId, miesiac, zespol)
      const own = { orgId: orgId || noOfficeId, uid, miesiac }
      return readOwnGoal(docId, isTeam || miesiac !== kluczMiesiaca() ? null : own)
    }
    void load().then((goal) => isWanted && setShown({ docId, ...goal }))
    return () => {
      isWanted = false
    }
  }, [docId, isTeam, prawdziweBiuro, orgId, miesiac, zespol, uid])

  function setGoal(typed: string): boolean {
    const cel = parsujKwoteCelu(typed.replace(/[^\d.,]/g, ''), { decimals: true })
    if (cel === null || !docId) return false
    setShown({ docId, ...noGoal, cel })
    const change = zespol ? { biuro: cel } : { agenci: { [agentUid!]: cel } }
    saveGoals(db, { orgId: orgId || noOfficeId, miesiac, ...change }, uid).then(
      () => {
        removeStored(oldGoalKey)
        removeStored(unsavedGoalKey(docId))
      },
      (error: unknown) => {
        console.warn('[Reports goal save]', errorMessage(error))
        writeStored(unsavedGoalKey(docId), String(cel))
        setShown({ docId, ...noGoal, cel, isOnDeviceOnly: true })
      },
    )
    return true
  }

  const current = shown.docId === docId ? shown : { docId, ...noGoal }
  return { ...current, choice, miesiac, maySet: docId !== null && period !== 'this_week', setGoal }
}

async function readOfficesGoal(orgId: string, docId: string, miesiac: string, isOffices: boolean) {
  try {
    const goals = await readOfficeGoals(db, orgId)
    const goal = goals.find((one) => goalId(one) === docId)
    if (goal || !isOffices) return { ...noGoal, cel: goal?.skladka ?? 0 }
    const ofAgents = goals.filter((one) => one.typ === 'agent' && one.miesiac === miesiac)
    const cel = ofAgents.reduce((sum, { skladka }) => sum + skladka, 0)
    return { ...noGoal, cel, isSumOfAgents: cel > 0 }
  } catch (error) {
    console.warn('[Reports goal zespół]', errorMessage(error))
    return noGoal
  }
}

const storedAmount = (key: string) => Number(readStored(key)) || 0

async function readOwnGoal(docId: string, current: { orgId: string; uid: string; miesiac: string } | null) {
  try {
    const goal = await readDocument<CelSprzedazy>(db, [goalsCollection, docId])
    if (goal) return { ...noGoal, cel: goal.skladka }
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
