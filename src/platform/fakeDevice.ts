// For tests: stand-ins for the browser's recogniser, the phone shell and the server.
import { cleanup } from '@testing-library/react'
import { vi } from 'vitest'
import { auth } from './accounts'
import type { Recogniser } from './recogniserTypes'

/** Installs a browser's recogniser class; the list fills with its instances. */
export function fakeRecognisers(): FakeRecogniser[] {
  const made: FakeRecogniser[] = []
  class Installed extends FakeRecogniser {
    constructor() {
      super()
      made.push(this)
    }
  }
  vi.stubGlobal('SpeechRecognition', undefined)
  vi.stubGlobal('webkitSpeechRecognition', Installed)
  return made
}

class FakeRecogniser extends EventTarget {
  onresult: Recogniser['onresult'] = null
  onerror: Recogniser['onerror'] = null
  onend: Recogniser['onend'] = null
  starts = 0
  isOn = false

  start() {
    this.starts++
    this.isOn = true
  }

  stop() {
    this.isOn = false
  }

  hear(transcript: string, isFinal = true) {
    this.onresult?.({ resultIndex: 0, results: [Object.assign([{ transcript }], { isFinal })] })
  }

  fail(error: string) {
    this.dispatchEvent(Object.assign(new Event('error'), { error }))
    this.onerror?.({ error })
  }

  end() {
    this.isOn = false
    this.dispatchEvent(new Event('end'))
    this.onend?.()
  }
}

/** Makes the page a phone app with these plugins. */
export function fakeShell<Plugins extends object>(plugins: Plugins): Plugins {
  vi.stubGlobal('kelvoShell', { platform: 'android', plugins })
  return plugins
}

/** A phone app whose one recorder refuses a second start, as the real one does. */
export function fakePhoneRecorder({ isAllowed = true } = {}) {
  const VoiceRecorder = {
    isOn: false,
    hasAudioRecordingPermission: async () => ({ value: isAllowed }),
    requestAudioRecordingPermission: async () => ({ value: isAllowed }),
    async startRecording() {
      if (this.isOn) throw new Error('ALREADY_RECORDING')
      this.isOn = true
    },
    async stopRecording() {
      this.isOn = false
      return { value: { recordDataBase64: 'QUJD', mimeType: 'audio/aac' } }
    },
  }
  return fakeShell({ VoiceRecorder }).VoiceRecorder
}

/** Answers the next requests in turn: a status with its JSON, or a missing network. */
export function fakeServer(...replies: ([status: number, answer: object] | 'offline')[]) {
  const fetch = vi.fn(async (_address: string, _request: RequestInit) => {
    const reply = replies.shift() ?? 'offline'
    if (reply === 'offline') throw new TypeError('Failed to fetch')
    return Response.json(reply[1], { status: reply[0] })
  })
  vi.stubGlobal('fetch', fetch)
  return fetch
}

export function modelSays(text: string): [number, object] {
  return [200, { candidates: [{ content: { parts: [{ text }] } }] }]
}

/** A phone ends the page: nothing in it is closed, and the next page finds what the device has kept. */
export function endPage(): void {
  const kept = Object.entries(localStorage)
  cleanup()
  for (const [key, value] of kept) localStorage.setItem(key, value)
}

export function signInAs(uid: string): void {
  vi.spyOn(auth, 'currentUser', 'get').mockReturnValue({ uid, visit: null } as typeof auth.currentUser)
}
