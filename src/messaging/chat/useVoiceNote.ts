// A voice note: recorded in one conversation, listened to, then sent or thrown away.
import { useEffect, useEffectEvent, useState } from 'react'
import { base64ToBytes } from '@/platform/base64'
import { wylaczMikrofony } from '@/platform/microphones'
import { type CloseRecording, openRecording } from '@/platform/openRecording'
import { setAiToast } from '@/ui/aiToast'
import { useBusy } from '@/ui/useBusy'
import { useNewest } from '@/ui/useNewest'
import { translate } from '@/core/texts/text'

/** What is smaller holds no speech. */
const smallestBytes = 500

export interface VoiceNote {
  audio: Blob
  playback: string
}

interface Running {
  conversation: string
  close: CloseRecording
  startedAt: number
}

/** Whoever goes to another conversation ends the recording, and finds it where he began it. */
export function useVoiceNote(conversation: string, keep: (conversation: string, note: VoiceNote) => void) {
  const [running, setRunning] = useState<Running | null>(null)
  const [, run] = useBusy()
  const newest = useNewest(conversation)

  function start() {
    return run(async () => {
      wylaczMikrofony({ wszystkie: true })
      try {
        const close = await openRecording()
        if (newest.current === conversation) setRunning({ conversation, close, startedAt: Date.now() })
        else await close()
      } catch (error) {
        console.error('[Messenger] mikrofon:', error)
        setAiToast({ type: 'error', message: translate('sek.Messenger.brakDostepuDoMikrofonu') })
      }
    })
  }

  async function stop() {
    if (!running) return
    const recorded = await running.close().catch((error: unknown) => void console.error('[Messenger]', error))
    setRunning((now) => (now === running ? null : now))
    if (!recorded) return
    const audio = new Blob([base64ToBytes(recorded.base64)], { type: recorded.mime })
    if (audio.size >= smallestBytes) keep(running.conversation, { audio, playback: URL.createObjectURL(audio) })
  }

  const leave = useEffectEvent(stop)
  useEffect(() => () => void leave(), [conversation])

  return { startedAt: running?.conversation === conversation ? running.startedAt : null, start, stop }
}
