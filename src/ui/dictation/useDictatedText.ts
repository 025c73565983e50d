import { useEffect, useLayoutEffect, useRef } from 'react'
import { mergeDictatedText } from '@/core/ai/dictatedText'
import { translate } from '@/core/texts/text'
import { showAiNotice } from '@/platform/aiFlags'
import type { FormKind } from '@/platform/keptForms'
import { isRecorderDictation } from '@/platform/recorder'
import { useDraft } from '../useDraft'
import { useFinishableVoice } from './useFinishableVoice'

interface Options {
  initial?: string
  /** With `recordId`, as `useDraft` takes them: a phone that ends the page then loses no word. */
  form?: FormKind
  recordId?: string
  /** How far dictation fills it. What is typed or pasted stays whole. */
  max?: number
  /** The toast that announces a live dictation. */
  listeningText?: string
  /** Keeps a recording on the device until it is written out. */
  subject?: string
}

export interface SaidText {
  text: string
  isDictated: boolean
  /** When its recording was made, where that is written out only now. */
  saidAt?: string
}

/** A recording shows no words while it runs, so its steps are told. */
function tellOfRecording(notice: string): void {
  if (isRecorderDictation()) showAiNotice(notice)
}

/**
 * A text that is typed or dictated, and knows which. Its save button carries `data-zostaw-mikrofon` and awaits
 * `finish()`, so that pressing it in mid-sentence loses no word.
 */
export function useDictatedText(options: Options = {}) {
  const { initial = '', form = null, recordId = '', max, listeningText, subject } = options
  // With each field that `change` gives it, so that an emptied text is again as it was opened.
  const open = () => ({ text: initial, isDictated: false, saidAt: undefined })
  const [said, setSaid, draft] = useDraft<SaidText>(form, recordId, open)
  const newest = useRef(said)
  useLayoutEffect(() => {
    newest.current = said
  }, [said])

  function change(text: string, isDictated: boolean, saidAt?: string) {
    newest.current = { text, isDictated, saidAt: text ? (newest.current.saidAt ?? saidAt) : undefined }
    setSaid(newest.current)
  }

  const voice = useFinishableVoice({
    subject,
    onStart() {
      if (isRecorderDictation()) showAiNotice(translate('sek.App.nagrywamMowSwobodnieKliknijPonownieAby'))
      else if (listeningText) showAiNotice(listeningText)
    },
    onText(spoken, saidAt) {
      const typed = newest.current.text
      change(mergeDictatedText(typed, spoken).slice(0, max && Math.max(max, typed.length)), true, saidAt)
      tellOfRecording(translate('app.toastRecordingStop'))
    },
  })

  useEffect(() => {
    if (voice.isTranscribing) tellOfRecording(translate('notes.toastTranscribing'))
  }, [voice.isTranscribing])

  /** Null when the person stays with a recording that could not be sent. */
  async function finish(): Promise<SaidText | null> {
    return (await voice.finish()) ? newest.current : null
  }

  // A window whose text this is does not hear of a microphone that it holds itself.
  const isTyped = draft.isTyped || voice.holdsSpeech
  const { enterWindow, forget } = draft

  return {
    ...said,
    isTyped,
    enterWindow,
    forget,
    type: (text: string) => change(text, false),
    voice,
    finish,
  }
}

export type DictatedText = ReturnType<typeof useDictatedText>
