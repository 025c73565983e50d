import { useBusy } from '@/ui/useBusy'
import type { DictatedText } from '@/ui/dictation/useDictatedText'

/** Sending waits for the last words of a running dictation. `sendButton` holds the properties of its `Button`. */
export function useSmsSending(draft: DictatedText, onSend: (text: string) => Promise<void>) {
  const [busy, run] = useBusy()
  const send = () =>
    run(async () => {
      const said = await draft.finish()
      if (!said) return
      const text = said.text.trim()
      if (!text) return
      // Another program may open, and the page end behind it.
      draft.forget()
      await onSend(text)
    })
  const disabled = !draft.text.trim() && !draft.voice.isListening && !busy
  return {
    send,
    isSending: busy && !draft.voice.holdsSpeech,
    sendButton: {
      size: 'lg',
      variant: 'primary',
      'data-zostaw-mikrofon': true,
      busy,
      disabled,
      onClick: send,
    } as const,
  }
}
