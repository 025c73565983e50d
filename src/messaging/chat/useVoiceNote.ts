// A voice note: recorded, listened to, then sent or thrown away.
import { useEffect, useState } from 'react'
import { base64ToBytes } from '@/platform/base64'
import { wylaczMikrofony } from '@/platform/microphones'
import { type CloseRecording, openRecording } from '@/platform/openRecording'
import { setAiToast } from '@/ui/aiToast'
import { useNewest } from '@/ui/useNewest'
import { translate } from '@/core/text'

/** What is smaller holds no speech. */
const smallestBytes = 500

export interface VoiceNote {
  audio: Blob
  playback: string
}

interface Running {
  close: CloseRecording
  startedAt: number
}

export function useVoiceNote() {
  const [running, setRunning] = useState<Running | null>(null)
  const [note, setNote] = useState<VoiceNote | null>(null)
  const newest = useNewest({ running, note })

  useEffect(
    () => () => {
      const left = newest.current
      void left.running?.close().catch(() => {})
      if (left.note) URL.revokeObjectURL(left.note.playback)
    },
    [newest],
  )

  async function start() {
    wylaczMikrofony({ wszystkie: true })
    try {
      setRunning({ close: await openRecording(), startedAt: Date.now() })
    } catch (error) {
      console.error('[Messenger] mikrofon:', error)
      setAiToast({ type: 'error', message: translate('sek.Messenger.brakDostepuDoMikrofonu') })
    }
  }

  async function stop() {
    setRunning(null)
    const recorded = await running?.close().catch((error: unknown) => void console.error('[Messenger]', error))
    if (!recorded) return
    const audio = new Blob([base64ToBytes(recorded.base64)], { type: recorded.mime })
    if (audio.size >= smallestBytes) setNote({ audio, playback: URL.createObjectURL(audio) })
  }

  function discard() {
    if (note) URL.revokeObjectURL(note.playback)
    setNote(null)
  }

  return { startedAt: running?.startedAt ?? null, note, start, stop, discard }
}
