import { useEffect, useState } from 'react'
import type { Policy } from '@/core/records/policy'
import { db } from '@/platform/database'
import { katalogOwuSzkody } from '@/terms/catalogue'
import { wczytajParametryOwu, type WczytaneOwu, zPolisy } from '@/terms/policyTerms'

async function readTerms(policy: Policy): Promise<WczytaneOwu> {
  return wczytajParametryOwu(db, zPolisy(policy), await katalogOwuSzkody(db))
}

interface TermsOfPolicy {
  /** Undefined while they load, null when they could not be read. */
  terms: WczytaneOwu | null | undefined
  retry: () => void
}

export function useTermsOfPolicy(policy: Policy): TermsOfPolicy {
  const [attempt, setAttempt] = useState(1)
  const [read, setRead] = useState<{ attempt: number; terms: WczytaneOwu | null }>()

  useEffect(() => {
    let isWanted = true
    const take = (terms: WczytaneOwu | null) => void (isWanted && setRead({ attempt, terms }))
    readTerms(policy).then(take, () => take(null))
    return () => {
      isWanted = false
    }
  }, [policy, attempt])

  return { terms: read?.attempt === attempt ? read.terms : undefined, retry: () => setAttempt(attempt + 1) }
}
