import { useEffect, useRef, useState } from 'react'
import { translate } from '@/core/texts/text'
import { nowIso } from '@/core/time/today'
import {
  changeRecording,
  forgetRecording,
  keepRecording,
  type KeptRecording,
  keptRecordings,
  tellOfLeftRecording,
  whileKept,
} from '@/platform/keptRecordings'
import { pause } from '@/platform/pause'
import { RecordingNotSent, writeOut } from '@/platform/recorder'
import type { RecordedAudio } from '@/platform/transcribe'

const patienceMs = 20_000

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
  const isBeingSaved = useRef(false)
  const outlastsSave = useRef(false)
  const sending = useRef<KeptRecording>(undefined)
  /** Nobody waits for them in this field any more. */
  const handedOver = useRef(new WeakSet<KeptRecording>())

  function setUnsent(change: (old: KeptRecording[]) => KeptRecording[]) {
    newest.current = change(newest.current)
    setDrawn(newest.current)
  }

  useEffect(() => {
    isShown.current = true
    if (subject) {
      void keptRecordings().then((all) => {
        if (isShown.current)
          setUnsent(() => all.filter((recording) => recording.subject === subject && !recording.isSaved))
      })
    }
    return () => void (isShown.current = false)
  }, [subject])

  function forget(recording: KeptRecording) {
    setUnsent((old) => old.filter((other) => other !== recording))
    void forgetRecording(recording)
  }

  async function send(recording: KeptRecording): Promise<string> {
    const isGivenUp = () => !isShown.current || handedOver.current.has(recording)
    const isLeft = () => subject !== undefined && !isDropped.current && isGivenUp()
    sending.current = recording
    try {
      const text = await whileKept(recording, async (kept) => {
        const written = kept.text ?? (await writeOut(kept.audio))
        // The text would land in whatever field stands there now.
        if (isLeft()) await changeRecording(recording, { text: written })
        else await forgetRecording(recording)
        return isLeft() || isDropped.current ? '' : written
      })
      setUnsent((old) => old.filter((other) => other !== recording))
      if (isLeft()) tellOfLeftRecording()
      return text ?? ''
    } catch (error) {
      if (!(error instanceof RecordingNotSent) || isDropped.current) forget(recording)
      else if (isBeingSaved.current || isGivenUp()) outlastsSave.current = true
      else setUnsent((old) => [...old.filter((other) => other !== recording), recording])
      throw error
    } finally {
      sending.current = undefined
    }
  }

  function dropUnsent() {
    isDropped.current = true
    newest.current.forEach(forget)
    if (sending.current) void forgetRecording(sending.current)
  }

  /** Whoever saves waits for the last words, but not for ever. */
  async function awaitWords(written: Promise<unknown>): Promise<void> {
    if (sending.current && handedOver.current.has(sending.current)) return
    while (!(await Promise.race([written.then(() => true), pause(patienceMs)]))) {
      if (!isShown.current) return
      if (subject && sending.current) {
        handedOver.current.add(sending.current)
        outlastsSave.current = true
        return
      }
      if (confirm(translate('leadCard.dropRecordingQuestion'))) return dropUnsent()
    }
  }

  return {
    unsent,
    awaitWords,
    /** Its field or window has gone: nobody is asked, and nothing is saved after all. */
    isLeft: () => !isShown.current,
    /** Also what has left the field because it was saved. */
    hasUnsent: () => newest.current.length > 0 || outlastsSave.current,
    /** Has a new recording written out, and keeps it until then. */
    async write(audio: RecordedAudio) {
      // Dropped with its window while the recorder was still closing.
      if (isDropped.current && !isShown.current) return ''
      isDropped.current = false
      if (!subject) return send({ subject: '', audio, saidAt: nowIso() })
      return send(await keepRecording(subject, audio, isBeingSaved.current))
    },
    async sendAgain(onText: (text: string, saidAt?: string) => void) {
      for (const recording of unsent) {
        const text = await send(recording)
        if (text) onText(text, recording.saidAt)
      }
    },
    /** Also the one that is just being written out. */
    dropUnsent,
    /** Asked before the field goes, and what waits in it too: false when the person would rather stay. */
    mayGo() {
      if (!isShown.current) return false
      if (newest.current.length === 0) return true
      const drops = confirm(translate('leadCard.dropRecordingQuestion'))
      if (drops) dropUnsent()
      return drops
    },
    /** The window closes, and what is just being written out goes on without it. */
    leaveUnsent() {
      isShown.current = false
    },
    /**
     * Whoever presses save means what he has said, too. What cannot be written out until `endSave` leaves the field, and
     * becomes an entry of its own.
     */
    beginSave() {
      isBeingSaved.current = true
      outlastsSave.current = newest.current.length > 0
      for (const recording of [...newest.current, sending.current]) {
        if (recording) void changeRecording(recording, { isSaved: true })
      }
      setUnsent(() => [])
    },
    endSave() {
      isBeingSaved.current = false
    },
  }
}
