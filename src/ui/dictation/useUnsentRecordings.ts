import { useEffect, useRef, useState } from 'react'
import { nowIso } from '@/core/time/today'
import {
  forgetRecording,
  keepRecording,
  type KeptRecording,
  keptRecordings,
  whileKept,
} from '@/platform/keptRecordings'
import { RecordingNotSent, writeOut } from '@/platform/recorder'
import type { RecordedAudio } from '@/platform/transcribe'

/**
 * What was recorded while the server was out of reach can be sent again as long as its field is there. With a `subject`
 * it also stays on the device, and the next field with that subject has it.
 */
export function useUnsentRecordings(subject?: string) {
  const [unsent, setDrawn] = useState<KeptRecording[]>([])
  /** For whoever asks before it is drawn. */
  const newest = useRef(unsent)
  const isShown = useRef(false)
  const isDropped = useRef(false)

  function setUnsent(change: (old: KeptRecording[]) => KeptRecording[]) {
    newest.current = change(newest.current)
    setDrawn(newest.current)
  }

  useEffect(() => {
    isShown.current = true
    if (subject) {
      void keptRecordings().then((all) => {
        if (isShown.current) setUnsent(() => all.filter((recording) => recording.subject === subject))
      })
    }
    return () => void (isShown.current = false)
  }, [subject])

  function forget(recording: KeptRecording) {
    setUnsent((old) => old.filter((other) => other !== recording))
    void forgetRecording(recording)
  }

  async function send(recording: KeptRecording): Promise<string> {
    try {
      const text = await whileKept(recording, async () => {
        const written = await writeOut(recording.audio)
        // The text would land in whatever field stands there now.
        if (subject && !isShown.current && !isDropped.current) return ''
        await forgetRecording(recording)
        return written
      })
      setUnsent((old) => old.filter((other) => other !== recording))
      return text ?? ''
    } catch (error) {
      if (error instanceof RecordingNotSent && !isDropped.current)
        setUnsent((old) => [...old.filter((other) => other !== recording), recording])
      else forget(recording)
      throw error
    }
  }

  return {
    unsent,
    hasUnsent: () => newest.current.length > 0,
    /** Has a new recording written out, and keeps it until then. */
    async write(audio: RecordedAudio) {
      isDropped.current = false
      return send(subject ? await keepRecording(subject, audio) : { subject: '', audio, saidAt: nowIso() })
    },
    async sendAgain(onText: (text: string, saidAt?: string) => void) {
      for (const recording of unsent) {
        const text = await send(recording)
        if (text) onText(text, recording.saidAt)
      }
    },
    /** Also the one that is just being written out. */
    dropUnsent() {
      isDropped.current = true
      newest.current.forEach(forget)
    },
  }
}
