import { useCallback, useEffect, useMemo, useState } from 'react'
import { where } from '@/core/database/documents'
import { referralsCollection, referrersCollection } from '@/core/database/paths'
import type { Polecenie, ProfilPolecajacego } from '@/core/records/referrer'
import { errorCode, errorMessage } from '@/core/texts/userError'
import { db, readList } from '@/platform/database'
import { useLatest, useList } from '@/ui/useLive'
import type { Zbior } from './figures/referralStatistics'

export interface DanePolecajacych extends Zbior {
  laduje: boolean
  /** The code of a failed query, until that query delivers. */
  blad: string
  /** Offices of a structure that could not be read. */
  bledneBiura: readonly string[]
  odswiez: () => void
}

/** All referrers and referrals of an agent, or of an office, as they change. */
export function useZywiPolecajacy(field: 'agentUid' | 'orgId', value: string | null | undefined): DanePolecajacych {
  const whose = value ? [where(field, '==', value)] : []
  const referrers = useList<ProfilPolecajacego>(value ? [referrersCollection] : null, whose)
  const referrals = useList<Polecenie>(value ? [referralsCollection] : null, whose)
  const fault = referrers.error ?? referrals.error
  return {
    polecajacy: referrers.records,
    polecenia: referrals.records,
    laduje: referrers.loading || referrals.loading,
    blad: fault ? errorCode(fault) || 'blad' : '',
    bledneBiura: [],
    odswiez: () => {},
  }
}

interface Read extends Zbior {
  /** What was asked for: the offices and how often. */
  token: string
  bledneBiura: string[]
}

async function readOffice(orgId: string): Promise<(Zbior & { orgId: string }) | null> {
  const whose = [where('orgId', '==', orgId)]
  try {
    const [polecajacy, polecenia] = await Promise.all([
      readList<ProfilPolecajacego>(db, [referrersCollection], whose),
      readList<Polecenie>(db, [referralsCollection], whose),
    ])
    return { orgId, polecajacy, polecenia }
  } catch (error) {
    console.warn('[Polecający] biuro', orgId, errorMessage(error))
    return null
  }
}

/** A director reads the offices of his structure once, and again when he asks. */
export function usePolecajacyBiur(orgIds: readonly string[]): DanePolecajacych {
  const [attempt, setAttempt] = useState(0)
  const [read, setRead] = useState<Read | null>(null)
  const latest = useLatest()
  const ids = orgIds.join(',')
  const token = `${ids}|${attempt}`

  useEffect(() => {
    if (!ids) return
    const asked = ids.split(',')
    void latest(Promise.all(asked.map(readOffice))).then((offices) =>
      setRead({
        token,
        polecajacy: offices.flatMap((office) => office?.polecajacy ?? []),
        polecenia: offices.flatMap((office) => office?.polecenia ?? []),
        bledneBiura: asked.filter((_id, n) => !offices[n]),
      }),
    )
  }, [ids, token, latest])

  const odswiez = useCallback(() => setAttempt((count) => count + 1), [])
  return useMemo(
    () => ({
      polecajacy: (ids && read?.polecajacy) || [],
      polecenia: (ids && read?.polecenia) || [],
      bledneBiura: (ids && read?.bledneBiura) || [],
      laduje: ids !== '' && read?.token !== token,
      blad: '',
      odswiez,
    }),
    [ids, read, token, odswiez],
  )
}
