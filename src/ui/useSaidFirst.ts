import { type MouseEvent, useState } from 'react'
import { flushSync } from 'react-dom'
import { awaitsSpeech, finishSpeech } from '@/platform/fieldSpeech'

/**
 * For a button that saves: pressed in mid-sentence, it waits for the last words, and is then pressed once more by itself.
 * `holdBack` is true for the first of these presses.
 */
export function useSaidFirst() {
  const [isWaiting, setWaiting] = useState(false)

  async function pressAgain(button: HTMLButtonElement) {
    setWaiting(true)
    const isSaid = await finishSpeech().finally(() => flushSync(() => setWaiting(false)))
    if (isSaid) button.click()
  }

  function holdBack(event: MouseEvent<HTMLButtonElement>): boolean {
    if (!awaitsSpeech(event.currentTarget)) return false
    event.preventDefault()
    event.stopPropagation()
    void pressAgain(event.currentTarget)
    return true
  }

  return { isWaiting, holdBack }
}
