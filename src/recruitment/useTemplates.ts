import { useCallback, useEffect, useState } from 'react'
import type { SzablonyRekrutacji } from '@/core/records/recruitment'
import { useLatest } from '@/ui/useLive'
import { wyslijAkcjeRekrutacji } from './recruitmentCalls'

/** The office's mails to candidates; null until they have come. */
export function useTemplates(orgId: string) {
  const [templates, setTemplates] = useState<SzablonyRekrutacji | null>(null)
  const [hasFailed, setFailed] = useState(false)
  const latest = useLatest()

  const load = useCallback(async () => {
    const answer = await latest(
      wyslijAkcjeRekrutacji<{ szablony: SzablonyRekrutacji }>({ akcja: 'szablony' }).catch((error: unknown) => {
        console.warn('[Szablony] wczytanie:', error)
        return null
      }),
    )
    const loaded = answer?.status === 200 && answer.j.szablony
    if (loaded) setTemplates(loaded)
    setFailed(!loaded)
  }, [latest])

  useEffect(() => void load(), [load, orgId])
  return { templates, setTemplates, hasFailed, load }
}
