import { useRef, useState } from 'react'
import { mergeDictatedText } from '@/core/dictatedText'
import { useFinishableVoice } from './useFinishableVoice'

/**
 * A text that is typed or dictated, and knows which. Its save button carries `data-zostaw-mikrofon` and awaits
 * `finish()`, so that pressing it in mid-sentence loses no word.
 */
export function useDictatedText(initial = '', max?: number) {
  const [draft, setDraft] = useState({ text: initial, isDictated: false })
  const newest = useRef(draft)

  function change(text: string, isDictated: boolean) {
    newest.current = { text: text.slice(0, max), isDictated }
    setDraft(newest.current)
  }

  const voice = useFinishableVoice({ onText: (spoken) => change(mergeDictatedText(newest.current.text, spoken), true) })

  async function finish() {
    await voice.finish()
    return newest.current
  }

  return { ...draft, type: (text: string) => change(text, false), voice, finish }
}

export type DictatedText = ReturnType<typeof useDictatedText>
