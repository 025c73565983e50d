export type RefusalStatus = 400 | 401 | 403 | 404 | 409 | 413 | 429 | 500 | 501 | 502 | 503

/** A "no" to the caller. The message is Polish and screens show it unchanged; `fields` join the answer (`kod`, …). */
export class Refusal extends Error {
  override name = 'Refusal'

  constructor(
    readonly status: RefusalStatus,
    message: string,
    readonly fields: { retryAfterSeconds?: number; [field: string]: unknown } = {},
  ) {
    super(message)
  }
}
