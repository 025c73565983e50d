import type { FastifyBaseLogger } from 'fastify'

/** Structured, and free of personal data: ids, codes, sizes and times, never names, numbers, texts or secrets. */
export type Log = FastifyBaseLogger
