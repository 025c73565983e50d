import { createContext, use, useEffect, useEffectEvent, useRef, useState } from 'react'
import { holdSpeech } from '@/platform/fieldSpeech'
import { useUnsavedDraft } from '../unsavedDraft'
import { useLatest } from '../useLive'
import { useNewest } from '../useNewest'

/**
 * What is being recorded or written out for a field, and would be lost with it. So would a file that is being sent for the
 * form, and what a register is being asked.
 */
export interface Speech {
  /** Resolves when it stands in the form; false when the person would rather stay with it. */
  finish: () => Promise<boolean>
}

/** Tells a form of it, until the returned function is called. */
export const SpeechContext = createContext<(speech: Speech) => () => void>(() => () => {})

/**
 * For a microphone whose words are spread over the form: until they are, whatever saves it waits for them. `finish` gives
 * false when something was said, so that the person sees what it has filled in before it is stored. On a phone the
 * microphone may be out of sight by then: the returned ref leads back to it.
 */
export function useFillingSpeech(isUnderWay: boolean, finish: () => Promise<boolean>) {
  const tellForm = use(SpeechContext)
  const panel = useRef<HTMLDivElement>(null)
  const finishNow = useEffectEvent(async () => {
    const maySave = await finish()
    if (!maySave) panel.current?.scrollIntoView({ block: 'nearest' })
    return maySave
  })
  useEffect(() => {
    if (!isUnderWay) return
    const stopTelling = tellForm({ finish: () => finishNow() })
    // Asked before he leaves, too, a new client can be added without his form.
    const release = holdSpeech(() => finishNow())
    return () => {
      stopTelling()
      release()
    }
  }, [isUnderWay, tellForm])
  return panel
}

/**
 * For a form: `hear` goes to the `SpeechContext` around its fields. While `isSpoken`, closing asks first, and the button
 * that calls `save` carries `data-zostaw-mikrofon`. `onSave` then runs when all that was said stands in its field.
 */
export function useSpeechWithin(onSave: () => unknown) {
  const [speeches, setSpeeches] = useState<readonly Speech[]>([])
  const newest = useNewest(speeches)
  const newestSave = useNewest(onSave)
  // Whoever waits can still leave without saving.
  const whileShown = useLatest()
  const [hear] = useState(() => (speech: Speech) => {
    setSpeeches((old) => [...old, speech])
    return () => setSpeeches((old) => old.filter((other) => other !== speech))
  })

  async function saveSaid() {
    for (const speech of newest.current) {
      if (!(await whileShown(speech.finish()))) return
    }
    await newestSave.current()
  }

  const isSpoken = speeches.length > 0
  return { hear, isSpoken, save: isSpoken ? saveSaid : onSave }
}

/** The same for a form on a page: leaving that asks first too. */
export function useSpeechOnPage(onSave: () => unknown) {
  const speech = useSpeechWithin(onSave)
  useUnsavedDraft(speech.isSpoken)
  return speech
}
