// The call whose result is still to be asked. A phone may end the page while he talks, and loads it anew afterwards.
import { readStoredJson, removeStored, writeStored } from '@/platform/deviceStore'
import { warsawToday } from '@/core/time/today'

const storageKey = 'kelvo_started_call'

interface StartedCall {
  leadId: string
  /** The appointment that it is about. */
  meetingId: string | null
}

export function noteStartedCall(uid: string, call: StartedCall): void {
  writeStored(storageKey, JSON.stringify({ ...call, uid, day: warsawToday() }))
}

export function forgetStartedCall(): void {
  removeStored(storageKey)
}

/** Today's, for whoever has started it. */
export function startedCall(uid: string): StartedCall | null {
  const stored = readStoredJson<Partial<StartedCall & { uid: string; day: string }>>(storageKey, {})
  const { leadId, meetingId = null } = stored
  return leadId && stored.uid === uid && stored.day === warsawToday() ? { leadId, meetingId } : null
}
