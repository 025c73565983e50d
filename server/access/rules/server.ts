/*
 * Declares the collections behind the server's own work: queued jobs, the outbox, the record of
 * erasures and the calendar connection. None of them has a rule for readers or writers, so what
 * differs is how long records live, whose they are and which fields can be searched.
 */
import { documentId } from '@/core/database/documents'
import { calendarAlarmsCollection } from '@/core/database/paths'
import { stays, followsItsSource, personal, underOwnUid } from '../../lifecycle/lifecycle'
import { erasedCollection } from '../../lifecycle/erasedOnRequest'
import { ownId } from '../conditions'
import { serverOnly } from '../rulesFor'

/**
 * Shared by the queue and the outbox, whose contents are left out of backups.
 */
const notKept = { ...stays, inHand: 'namesNobody', inBackup: false } as const

export const jobQueue = serverOnly('job_queue', {
  lifecycle: notKept,
  keys: ['runAt', 'account', 'job'],
  // The next account's first work is found without sorting all that he has waiting.
  indexes: [['runAt'], ['account', documentId]],
})

/** Kept for a month at most. */
export const outbox = serverOnly('outbox', {
  lifecycle: notKept,
  keys: ['at', 'keepUntil'],
  indexes: [['at'], ['keepUntil']],
})

export const erasedRecords = serverOnly(erasedCollection, { lifecycle: { ...stays, inHand: 'namesNobody' } })

export const calendarLinks = serverOnly('calendar_links', {
  lifecycle: { ...underOwnUid, inHand: 'namesNobody', inBackup: false },
  keys: ['tokenHash'],
  indexes: [['tokenHash']],
})

export const calendarConsents = serverOnly('calendar_consents', {
  lifecycle: { ...underOwnUid, inHand: 'namesNobody', inBackup: false },
  keys: ['stateHash'],
  indexes: [['stateHash']],
})

/**
 * These records are found by e-mail, as that is their id, unlike the links and consents, which lie
 * under the uid.
 */
export const calendarGrants = serverOnly('calendar_grants', {
  lifecycle: { ...personal(({ email }) => ownId.is(email)), inHand: 'namesNobody', inBackup: false },
})

export const calendarAlarms = serverOnly(calendarAlarmsCollection, {
  lifecycle: followsItsSource,
  keys: ['nextAt'],
  indexes: [['nextAt']],
})
