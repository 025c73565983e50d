import { useEffect, useState } from 'react'
import type { SzablonyRekrutacji } from '@/core/records/recruitment'
import { useLatest } from '@/ui/useLive'
import { wyslijAkcjeRekrutacji } from './recruitmentCalls'

export async function loadTemplates(): Promise<SzablonyRekrutacji | null> {
  try {
    const { status, j } = await wyslijAkcjeRekrutacji<{ szablony: SzablonyRekrutacji }>({ akcja: 'szablony' })
    if (status === 200 && j.szablony) return j.szablony
    console.warn('[Szablony] wczytanie:', status)
  } catch (error) {
    console.warn('[Szablony] wczytanie:', error)
  }
  return null
}

/** The office's mails to candidates; null until they have come. */
export function useTemplates(orgId: string) {
  const [templates, setTemplates] = useState<SzablonyRekrutacji | null>(null)
  const [hasFailed, setFailed] = useState(false)
  const [attempt, setAttempt] = useState(0)
  const latest = useLatest()

  useEffect(() => {
    void latest(loadTemplates()).then((loaded) => {
      if (loaded) setTemplates(loaded)
      setFailed(!loaded)
    })
  }, [latest, orgId, attempt])

  return { templates, setTemplates, hasFailed, reload: () => setAttempt(attempt + 1) }
}
