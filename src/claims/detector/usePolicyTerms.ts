import { useEffect, useState } from 'react'
import type { Lead } from '@/core/records/lead'
import { db } from '@/platform/database'
import { useKatalogOwuSzkody } from '@/terms/catalogue'
import { type ParametryPolis, type SzukaneOwu, szukaneProdukty, wczytajParametryPolis } from '@/terms/policyTerms'

interface PolicyTerms {
  /** Null until they have been read. */
  parametry: ParametryPolis | null
  hasFailed: boolean
  retry: () => void
}

/** The terms of all of a client's policies, read again only when another product is linked to one. */
export function usePolicyTerms(lead: Lead): PolicyTerms {
  const { katalog, hasFailed, retry } = useKatalogOwuSzkody(db)
  const asked = JSON.stringify(szukaneProdukty(lead))
  const [read, setRead] = useState<{ asked: string; parametry: ParametryPolis | null } | null>(null)
  const [attempt, setAttempt] = useState(0)

  useEffect(() => {
    if (!katalog) return
    let isWanted = true
    wczytajParametryPolis(db, JSON.parse(asked) as Record<string, SzukaneOwu>, katalog).then(
      (parametry) => isWanted && setRead({ asked, parametry }),
      () => isWanted && setRead({ asked, parametry: null }),
    )
    return () => {
      isWanted = false
    }
  }, [katalog, asked, attempt])

  const current = read?.asked === asked ? read : null
  return {
    parametry: current?.parametry ?? null,
    hasFailed: hasFailed || current?.parametry === null,
    retry() {
      setRead(null)
      setAttempt(attempt + 1)
      if (hasFailed) retry()
    },
  }
}
