import type { Database } from '@/platform/database'
import { setTypingState } from '../chatData'

const idleMs = 2000

/** Tells the other party at the first key of a burst, and again once nobody has typed for a while. */
export function typingSignal(db: Database, myEmail: string) {
  let typingTo = ''
  let timer: ReturnType<typeof setTimeout>

  function stop() {
    clearTimeout(timer)
    if (typingTo) void setTypingState(db, myEmail, typingTo, false)
    typingTo = ''
  }

  function typed(conversation: string) {
    if (typingTo !== conversation) {
      stop()
      typingTo = conversation
      void setTypingState(db, myEmail, conversation, true)
    }
    clearTimeout(timer)
    timer = setTimeout(stop, idleMs)
  }

  return { typed, stop }
}
