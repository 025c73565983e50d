// Outside services, one small interface each. A service that is not configured throws `NotConfigured`.
import type { Company } from '@/core/records/company'

export class NotConfigured extends Error {
  override name = 'NotConfigured'
}

/**
 * The outside service failed or took too long; `isBusy` when it is worth asking again. A message was then surely not
 * taken, or its id keeps it from going out twice.
 */
export class ProviderFailure extends Error {
  override name = 'ProviderFailure'
  /** What an hour or a day allows is used up. Many services count each further try, too. */
  isOverLimit = false

  constructor(
    message: string,
    readonly isBusy = false,
    /** The line broke after a message was handed over. */
    readonly mayHaveLeft = false,
    options?: ErrorOptions,
  ) {
    super(message, options)
  }
}

export interface AiRequest {
  vendor?: string
  model?: string
  contents: { role: 'user' | 'model'; text: string }[]
  /** The answer must be pure JSON. */
  json?: boolean
  temperature?: number
  maxOutputTokens?: number
  /** The model may search the web, and names its sources. */
  search?: boolean
  signal?: AbortSignal
}

export interface AiModel {
  generate(request: AiRequest): Promise<{ text: string; sources: { uri: string; title: string }[] }>
  /** Pictures, or a whole PDF. `data` is base64. */
  readImages(images: { mime: string; data: string }[], task: { prompt: string; json: boolean }): Promise<string>
}

export interface SpeechToText {
  transcribe(audio: Buffer, mime: string, language: string): Promise<string>
}

export interface Sms {
  /**
   * Gives the gateway's id of the message. One with an `id` of ours goes out once, however often it is sent within a
   * day. A text that `holdsSecret` leaves the local outbox after ten minutes.
   */
  send(to: string, text: string, options?: { id?: string; holdsSecret?: boolean }): Promise<string>
}

export interface Mail {
  /** The sender's name; the address is the installation's. */
  from?: string
  to: string
  replyTo?: string
  subject: string
  html: string
  headers?: Record<string, string>
  attachments?: { filename: string; content: Buffer; contentType: string }[]
  /** Nobody waits for it, so the mail server may take its time. */
  isQueued?: boolean
  holdsSecret?: boolean
}

export interface Email {
  send(mail: Mail): Promise<string>
}

export type { Company }

export interface CompanyRegistry {
  byTaxNumber(nip: string): Promise<Company | null>
}

export interface WebSearch {
  search(query: string, count: number): Promise<{ title: string; description: string; url: string }[]>
}

export interface Geocoder {
  locate(address: string): Promise<{ lat: number; lng: number } | null>
}

export interface PushMessage {
  type: string
  title: string
  body: string
  data?: Record<string, string>
  sound?: boolean
}

export interface Push {
  /** Gives the tokens that are dead. */
  send(tokens: string[], message: PushMessage): Promise<string[]>
}

export interface OutsideEvent {
  id: string
  title: string
  description?: string
  location?: string
  /** Local `YYYY-MM-DDTHH:MM:SS` in `timeZone`, or `YYYY-MM-DD` for whole days (the end is then exclusive). */
  start: string
  end: string
  timeZone: string
}

/** What lets us write into one person's calendar. A secret: it is stored encrypted. */
export interface CalendarGrant {
  refreshToken: string
  calendarId: string
  email: string
}

/** The person has deleted our calendar in his account, or keeps his consent from us: only he can mend it. */
export class CalendarLost extends Error {
  override name = 'CalendarLost'

  constructor(readonly reason: 'deleted' | 'revoked') {
    super(`calendar: ${reason}`)
  }
}

export interface OutsideCalendar {
  isConfigured: boolean
  consentUrl(state: string, redirectUrl: string): string
  exchangeCode(code: string, redirectUrl: string): Promise<CalendarGrant>
  upsert(grant: CalendarGrant, event: OutsideEvent): Promise<void>
  remove(grant: CalendarGrant, eventId: string): Promise<void>
  revoke(grant: CalendarGrant): Promise<void>
}

export interface WebAnswer {
  status: number
  /** After all redirects. */
  url: string
  body: Buffer
}

export interface PublicWeb {
  /** Only http and https, and never a private network. Fails when no server answers. */
  fetch(address: string): Promise<WebAnswer>
}

export interface Providers {
  web: PublicWeb
  ai: AiModel
  speech: SpeechToText
  sms: Sms
  email: Email
  registry: CompanyRegistry
  search: WebSearch
  geocoder: Geocoder
  push: Push
  calendar: OutsideCalendar
}
