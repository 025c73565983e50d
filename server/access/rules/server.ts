import { serverOnly } from '../rulesFor'

export const jobQueue = serverOnly('job_queue', { keys: ['runAt'], indexes: [['runAt']] })

export const outbox = serverOnly('outbox', { keys: ['at', 'keepUntil'], indexes: [['at'], ['keepUntil']] })
