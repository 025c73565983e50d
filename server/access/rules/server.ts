import { calendarAlarmsCollection } from '@/core/paths'
import { stays, followsItsSource, personal, underOwnUid } from '../../lifecycle/lifecycle'
import { ownId } from '../conditions'
import { serverOnly } from '../rulesFor'

export const jobQueue = serverOnly('job_queue', {
  lifecycle: stays,
  keys: ['runAt', 'account'],
  indexes: [['runAt'], ['account']],
})

/** Kept for a month at most. */
export const outbox = serverOnly('outbox', {
  lifecycle: stays,
  keys: ['at', 'keepUntil'],
  indexes: [['at'], ['keepUntil']],
})

export const calendarLinks = serverOnly('calendar_links', {
  lifecycle: underOwnUid,
  keys: ['tokenHash'],
  indexes: [['tokenHash']],
})

export const calendarConsents = serverOnly('calendar_consents', {
  lifecycle: underOwnUid,
  keys: ['stateHash'],
  indexes: [['stateHash']],
})

export const calendarGrants = serverOnly('calendar_grants', { lifecycle: personal(({ email }) => ownId.is(email)) })

export const calendarAlarms = serverOnly(calendarAlarmsCollection, {
  lifecycle: followsItsSource,
  keys: ['nextAt'],
  indexes: [['nextAt']],
})
