// The phone's side of the remote: it dials or opens the SMS that the user asked for at his desk.
import { telLink } from '@/core/texts/links'
import { userPath } from '@/core/database/paths'
import type { RemoteSmsSignal, UserProfile } from '@/core/records/user'
import { translate } from '@/core/texts/text'
import { setAiToast } from '@/ui/aiToast'
import { type Database, listenDocument, type Stop, updateDocument } from '@/platform/database'
import { postToHost } from '@/platform/hostChannel'
import { otworzLinkSystemowy } from '@/platform/systemLinks'
import { appendLeadHistory } from '../leadData'
import { isForgottenCall, isForgottenSms, type SignalField, smsAddress } from './phoneRemote'
import { smsEntry } from './smsEntry'

const vibrations: Record<SignalField, number[]> = { remoteCallSignal: [200, 100, 200], remoteSmsSignal: [100] }

export function listenRemoteSignals(db: Database, uid: string): Stop {
  // A signal is pending again when its receipt was refused, and must not dial a second time.
  const answered: Partial<Record<SignalField, number>> = {}
  const questions: Partial<Record<SignalField, AbortController>> = {}
  const report = (error: unknown) => console.error('[Pilot] błąd sygnału:', error)

  function answer(field: SignalField, timestamp: number, address: string, onOpened?: () => void) {
    if (answered[field] === timestamp) return
    answered[field] = timestamp
    const note = (change: object) => {
      // A newer signal has a question of its own.
      if (answered[field] === timestamp) updateDocument(db, userPath(uid), change).catch(report)
    }
    function take() {
      note({ [`${field}.status`]: 'received' })
      onOpened?.()
    }
    navigator.vibrate?.(vibrations[field])
    if (postToHost({ type: 'CALL', number: address })) take()
    else {
      const { signal: until } = (questions[field] = new AbortController())
      otworzLinkSystemowy(address, { onOpened: take, onDeclined: () => note({ [field]: null }), until })
    }
  }

  function answerSms(sms: RemoteSmsSignal, email: string) {
    const { timestamp, number, text, leadId } = sms
    if (isForgottenSms(sms)) {
      updateDocument(db, userPath(uid), { remoteSmsSignal: null }).catch(report)
      const message = translate('sek.PilotKontakt.smsPrzepadl', { numer: number, tresc: text })
      return setAiToast({ type: 'warning', message, stays: true })
    }
    answer('remoteSmsSignal', timestamp, smsAddress(number, text), () => {
      if (leadId) appendLeadHistory(db, leadId, smsEntry(text, email, timestamp)).catch(report)
    })
  }

  return listenDocument<UserProfile>(
    db,
    userPath(uid),
    ({ record, fromCache }) => {
      // The device's copy may hold a signal that has long been answered.
      if (!record || fromCache) return
      const { remoteCallSignal: call, remoteSmsSignal: sms } = record
      // He has called in another way meanwhile, or answered on another phone.
      for (const field of ['remoteCallSignal', 'remoteSmsSignal'] as const) {
        const isStillAsked = record[field]?.status === 'pending' && record[field].timestamp === answered[field]
        if (!isStillAsked) questions[field]?.abort()
      }
      if (call && isForgottenCall(call)) updateDocument(db, userPath(uid), { remoteCallSignal: null }).catch(report)
      else if (call?.status === 'pending') answer('remoteCallSignal', call.timestamp, telLink(call.number))
      if (sms?.status === 'pending') answerSms(sms, record.email)
    },
    report,
  )
}
