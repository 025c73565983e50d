import { useCallback, useEffect, useRef, useState } from 'react'
import { errorMessage } from '@/core/texts/userError'
import { callPanelKlientaAgent } from '../callServer'

/**
 * What the server says to a request, asked again with `load`. The last answer stays while another is on its way, and
 * when it does not come. Without a request nothing is asked.
 */
export function usePanelAnswer<Answer extends object>(request: { akcja: string; [field: string]: unknown } | null) {
  const [answer, setAnswer] = useState<Answer | null>(null)
  const [failure, setFailure] = useState('')
  const newest = useRef(0)
  const key = request && JSON.stringify(request)

  const load = useCallback((): Promise<void> => {
    if (!key) return Promise.resolve()
    const own = ++newest.current
    const ifNewest = (change: () => void) => own === newest.current && change()
    return callPanelKlientaAgent<Answer>(JSON.parse(key)).then(
      (given) =>
        void ifNewest(() => {
          setAnswer(given)
          setFailure('')
        }),
      (error: unknown) => void ifNewest(() => setFailure(errorMessage(error))),
    )
  }, [key])

  useEffect(() => void load(), [load])
  return { answer, failure, setFailure, load }
}
