// The phone's side of the remote: it dials or opens the SMS that the user asked for at his desk.
import { telLink } from '@/core/links'
import { userPath } from '@/core/paths'
import type { RemoteSmsSignal, UserProfile } from '@/core/records/user'
import { type Database, listenDocument, type Stop, updateDocument } from '@/platform/database'
import { postToHost } from '@/platform/hostChannel'
import { otworzLinkSystemowy } from '@/platform/systemLinks'
import { appendLeadHistory } from '../leadData'
import { type SignalField, smsAddress } from './phoneRemote'
import { smsEntry } from './smsEntry'

const vibrations: Record<SignalField, number[]> = { remoteCallSignal: [200, 100, 200], remoteSmsSignal: [100] }

export function listenRemoteSignals(db: Database, uid: string): Stop {
  // A signal is pending again when its receipt was refused, and must not dial a second time.
  const answered: Partial<Record<SignalField, number>> = {}
  const report = (error: unknown) => console.error('[Pilot] błąd sygnału:', error)

  function answer(field: SignalField, timestamp: number, address: string): boolean {
    if (answered[field] === timestamp) return false
    answered[field] = timestamp
    updateDocument(db, userPath(uid), { [`${field}.status`]: 'received' }).catch(report)
    navigator.vibrate?.(vibrations[field])
    if (!postToHost({ type: 'CALL', number: address })) otworzLinkSystemowy(address)
    return true
  }

  function answerSms({ timestamp, number, text, leadId }: RemoteSmsSignal, email: string) {
    if (!answer('remoteSmsSignal', timestamp, smsAddress(number, text)) || !leadId) return
    appendLeadHistory(db, leadId, smsEntry(text, email, timestamp)).catch(report)
  }

  return listenDocument<UserProfile>(
    db,
    userPath(uid),
    ({ record, fromCache }) => {
      // The device's copy may hold a signal that has long been answered.
      if (!record || fromCache) return
      const { remoteCallSignal: call, remoteSmsSignal: sms } = record
      if (call?.status === 'pending') answer('remoteCallSignal', call.timestamp, telLink(call.number))
      if (sms?.status === 'pending') answerSms(sms, record.email)
    },
    report,
  )
}
