import { useEffect, useState } from 'react'
import type { WniosekAgenta } from '@/core/records/agentRequest'
import { structureFailure, wywolajAgenciStruktury } from '../structureCalls'

export interface WnioskiAgentow {
  /** Null until the first answer. */
  wnioski: readonly WniosekAgenta[] | null
  blad: string
  odswiez: () => void
}

interface Answer {
  strukturaId: string
  wnioski: readonly WniosekAgenta[]
  blad: string
}

/** The requests for new agents that this person may see. Without a structure, or switched off, nothing is asked. */
export function useWnioskiAgentow(strukturaId: string, isWanted = true): WnioskiAgentow {
  const [round, setRound] = useState(0)
  const [answer, setAnswer] = useState<Answer | null>(null)

  useEffect(() => {
    if (!strukturaId || !isWanted) return
    let isCurrent = true
    const keep = (wnioski: readonly WniosekAgenta[], blad = '') => {
      if (isCurrent) setAnswer({ strukturaId, wnioski, blad })
    }
    wywolajAgenciStruktury<{ wnioski: WniosekAgenta[] }>('wnioskiAgentow', strukturaId).then(
      ({ wnioski = [] }) => keep(wnioski),
      (error) => keep([], structureFailure(error)),
    )
    return () => {
      isCurrent = false
    }
  }, [strukturaId, isWanted, round])

  const own = answer?.strukturaId === strukturaId ? answer : null
  return { wnioski: own?.wnioski ?? null, blad: own?.blad ?? '', odswiez: () => setRound((count) => count + 1) }
}
