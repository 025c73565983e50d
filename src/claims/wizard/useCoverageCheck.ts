import { useState } from 'react'
import { osobyKlienta } from '@/core/policies/policies'
import type { Lead } from '@/core/records/lead'
import { callAiGateway } from '@/platform/aiGateway'
import { db } from '@/platform/database'
import { katalogOwuSzkody } from '@/terms/catalogue'
import { sprawdzPokrycieSzkody, type WynikOcenyPokrycia } from '../coverage/sprawdzPokrycieSzkody'
import { type ClaimDraft, policiesOf } from './claimDraft'

interface CoverageCheck {
  /** Of the latest check that succeeded. */
  wynik: WynikOcenyPokrycia | null
  isChecking: boolean
  /** Gives null when it has failed. */
  check: (draft: ClaimDraft, lead: Lead) => Promise<WynikOcenyPokrycia | null>
}

export function useCoverageCheck(): CoverageCheck {
  const [wynik, setWynik] = useState<WynikOcenyPokrycia | null>(null)
  const [isChecking, setIsChecking] = useState(false)

  async function ask(draft: ClaimDraft, lead: Lead): Promise<WynikOcenyPokrycia> {
    return sprawdzPokrycieSzkody(
      { db, zapytajAI: callAiGateway },
      {
        opis: draft.opis,
        osoby: osobyKlienta(lead).map(({ imie }) => imie),
        rodzaj: draft.rodzaj,
        polisy: policiesOf(draft, lead),
        biblioteka: await katalogOwuSzkody(db),
      },
    )
  }

  return {
    wynik,
    isChecking,
    async check(draft, lead) {
      setIsChecking(true)
      const result = await ask(draft, lead).catch((failure: unknown) => {
        console.error('[szkody] ocena', failure)
        return null
      })
      if (result) setWynik(result)
      setIsChecking(false)
      return result
    },
  }
}
