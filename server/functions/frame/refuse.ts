/*
 * Turns whatever was thrown while a request was served into one answer with a status and a
 * readable message. The error is first translated into a Refusal by its kind, then logged if the
 * trouble lies on the server's side, and finally sent. An error of no known kind becomes a 500
 * with a general text, so its own message stays in the log.
 */
import type { FastifyReply } from 'fastify'
import { DatabaseError, type DatabaseErrorCode } from '@/core/database/documents'
import { errorCode, errorMessage, UserError } from '@/core/texts/userError'
import { SqlFailure } from '../../database/storage/sql'
import { NotConfigured, ProviderFailure } from '../../providers/contract'
import { answering, say } from '../../say'
import { Refusal, type RefusalStatus } from './Refusal'

/**
 * The Record type demands an entry for each database code, so a new code does not compile until it
 * has a status here.
 */
const databaseRefusals: Record<DatabaseErrorCode, [RefusalStatus, textKey: string]> = {
  unauthenticated: [401, 'server.signInNeeded'],
  'permission-denied': [403, 'server.noRight'],
  'not-found': [400, 'server.unknownRecord'],
  'invalid-argument': [400, 'server.wrongInput'],
  'already-exists': [409, 'server.changedMeanwhile'],
  aborted: [409, 'server.changedMeanwhile'],
  'failed-precondition': [409, 'server.changedMeanwhile'],
  'resource-exhausted': [413, 'server.tooLarge'],
  unavailable: [503, 'server.busy'],
}

/**
 * The order of the checks counts. Bad values are recognised before the general database errors,
 * and the body that is too large before the wider FST_ERR_CTP_ group, which would otherwise answer
 * 400 instead of 413.
 */
function asRefusal(error: unknown): Refusal {
  if (error instanceof Refusal) return error
  // The message of a UserError goes out unchanged, so it must be fit for the caller to read.
  if (error instanceof UserError) return new Refusal(400, error.message)
  if (error instanceof NotConfigured) return new Refusal(501, say('server.notConfigured'))
  if (error instanceof ProviderFailure) {
    return error.isBusy ? new Refusal(503, say('server.busy')) : new Refusal(502, say('server.outsideFailed'))
  }
  if (isAboutValues(error)) return new Refusal(400, say('server.wrongInput'))
  if (error instanceof DatabaseError) {
    const [status, textKey] = databaseRefusals[error.code]
    return new Refusal(status, say(textKey))
  }
  if (errorCode(error) === 'FST_ERR_CTP_BODY_TOO_LARGE') return new Refusal(413, say('server.tooLarge'))
  if (errorCode(error).startsWith('FST_ERR_CTP_')) return new Refusal(400, say('server.wrongInput'))
  return new Refusal(500, say('server.ownFault'))
}

/** PostgreSQL cannot take what the caller sent: a text with NUL, or a number beyond its range. */
function isAboutValues(error: unknown): boolean {
  // Class 22 of the SQLSTATE codes is "data exception"; the code comes from the SqlFailure itself
  // or from the error's own code.
  return /^22/.test(error instanceof SqlFailure ? error.sqlState : errorCode(error))
}

/** The one shape of every "no". What went wrong on our side goes to the log only. */
export function refuse(reply: FastifyReply, error: unknown): FastifyReply {
  const { status, message, fields } = answering(reply.request, () => asRefusal(error))
  // Refusals below 500 are the caller's affair and 501 only says that something is not set up, so
  // neither is logged.
  if (status >= 500 && status !== 501) {
    // The stack is kept for a 500 alone, where the place in the code matters; for a busy or failed
    // provider the message is enough.
    const fault = status === 500 && error instanceof Error ? error.stack : errorMessage(error)
    reply.request.log[status === 500 ? 'error' : 'warn']({ route: reply.request.routeOptions.url, fault }, 'refused')
  }
  if (fields.retryAfterSeconds) reply.header('retry-after', fields.retryAfterSeconds)
  // The fields are spread last, so one named `error` or `message` would replace the text set
  // before it.
  return reply.status(status).send({ ok: false, success: false, error: message, message, ...fields })
}
