import { useEffect, useState } from 'react'
import { translate } from '@/core/texts/text'
import { errorMessage } from '@/core/texts/userError'
import { askAdmin } from './adminCall'

interface Outcome<Answer> {
  answer?: Partial<Answer>
  /** The sentence to show in its place. */
  failure?: string
}

/** What a function without input tells, asked for when the screen opens and whenever `ask` is called. */
export function useAdminAnswer<Answer>(name: string): Outcome<Answer> & { ask: () => void } {
  const [outcome, setOutcome] = useState<Outcome<Answer>>({})
  const [round, setRound] = useState(0)
  useEffect(() => {
    let isWanted = true
    askAdmin<Answer>(name).then(
      (answer) => isWanted && setOutcome({ answer }),
      (error: unknown) =>
        isWanted && setOutcome({ failure: errorMessage(error) || translate('sek.SuperAdminDashboard.nieUdaloSie') }),
    )
    return () => {
      isWanted = false
    }
  }, [name, round])
  return { ...outcome, ask: () => setRound(round + 1) }
}
