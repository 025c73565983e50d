import { calendarAlarmsCollection } from '@/core/paths'
import { serverOnly } from '../rulesFor'

export const jobQueue = serverOnly('job_queue', { keys: ['runAt'], indexes: [['runAt']] })

export const outbox = serverOnly('outbox', { keys: ['at', 'keepUntil'], indexes: [['at'], ['keepUntil']] })

export const calendarLinks = serverOnly('calendar_links', { keys: ['tokenHash'], indexes: [['tokenHash']] })

export const calendarConsents = serverOnly('calendar_consents', { keys: ['stateHash'], indexes: [['stateHash']] })

export const calendarGrants = serverOnly('calendar_grants')

export const calendarAlarms = serverOnly(calendarAlarmsCollection, { keys: ['nextAt'], indexes: [['nextAt']] })
