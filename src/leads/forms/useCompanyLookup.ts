import { useRef } from 'react'
import { pause } from '@/platform/pause'
import { useFillingSpeech } from '@/ui/dictation/useSpeechWithin'
import { useBusy } from '@/ui/useBusy'
import { useLatest } from '@/ui/useLive'
import { lookupCompany } from './lookupCompany'

/** Nobody waits for the register for ever. */
const patienceMs = 10_000

/**
 * For a form that `ask` fills with what the register says. Whoever saves meanwhile waits for the answer, or the company would
 * be without its address; once the form has closed, none comes. The form has to be drawn with it when `ask` ends.
 */
export function useCompanyLookup(ask: (lookup: typeof lookupCompany) => Promise<void>) {
  const [isAsking, run] = useBusy()
  const whileShown = useLatest()
  const answer = useRef<Promise<void>>(undefined)
  useFillingSpeech(isAsking, async () => {
    await Promise.race([answer.current, pause(patienceMs)])
    return true
  })

  function askRegister() {
    if (!isAsking) answer.current = run(() => ask((nip) => whileShown(lookupCompany(nip))))
  }
  return { isAsking, askRegister }
}
