import { useState } from 'react'
import type { SetToast } from '@/ui/toastMessage'
import { useBusy } from '@/ui/useBusy'
import { type EmailDrafts, type EmailPlace, requestEmailDrafts } from './emailDrafts'

export function useEmailDrafts(place: EmailPlace, setAiToast: SetToast) {
  const [drafts, setDrafts] = useState<EmailDrafts | null>(null)
  const [version, setVersion] = useState<keyof EmailDrafts>('formal')
  const [isGenerating, run] = useBusy()

  return {
    /** The chosen version; nothing before the AI has answered. */
    text: drafts?.[version],
    version,
    setVersion,
    isGenerating,
    generate: (source: string) => run(async () => setDrafts(await requestEmailDrafts(source, place, setAiToast))),
    clear: () => setDrafts(null),
  }
}

export type EmailDrafting = ReturnType<typeof useEmailDrafts>
