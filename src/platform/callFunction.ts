import { languageHeader } from '@/core/texts/languages'
import { functionsBaseUrl } from '@/core/settings'
import { currentLanguage, translate } from '@/core/texts/text'
import { UserError } from '@/core/texts/userError'
import { checkAccount, idToken } from './accounts/currentAccount'
import { serverUrl } from './serverUrl'

export interface CallOptions {
  /** POST unless said otherwise. */
  method?: 'GET' | 'POST'
  query?: Record<string, string>
  headers?: Record<string, string>
  signal?: AbortSignal
  /** Sends no `Authorization` header, and so works while nobody is signed in. */
  withoutSignIn?: boolean
  /** For a function that does not lie under `functionsBaseUrl`. */
  baseUrl?: string
}

/** What any refusal may carry. */
interface Refused {
  ok: boolean
  success: boolean
  error: string
  message: string
}

export interface CallResult<Answer> {
  status: number
  ok: boolean
  /** The JSON of the answer, also of a refusal; `{}` when it is no JSON. */
  answer: Partial<Answer & Refused>
  /** For an answer that is no JSON (a file, plain text): its body is then still unread. */
  response: Response
}

/**
 * Calls a server function as the signed-in person. A text is sent as it is, any other body as JSON.
 * A refusal is a result; it rejects only without a network, when aborted, or while nobody is signed in.
 */
export function callFunction<Answer = object>(
  name: string,
  body?: object | string,
  options: CallOptions = {},
): Promise<CallResult<Answer>> {
  return callRoute(`${options.baseUrl ?? functionsBaseUrl}/${name}`, body, options)
}

/** As `callFunction`, for a route such as `/api/rekrutacja/menadzer`. */
export async function callRoute<Answer = object>(
  path: string,
  body: object | string = {},
  { method = 'POST', query, headers, signal, withoutSignIn }: CallOptions = {},
): Promise<CallResult<Answer>> {
  const isText = typeof body === 'string'
  const response = await fetch(serverUrl(query ? `${path}?${new URLSearchParams(query)}` : path), {
    method,
    signal,
    headers: {
      [languageHeader]: currentLanguage(),
      ...(method === 'POST' && { 'Content-Type': isText ? 'text/plain' : 'application/json' }),
      ...(!withoutSignIn && { Authorization: `Bearer ${await idToken()}` }),
      ...headers,
    },
    ...(method === 'POST' && { body: isText ? body : JSON.stringify(body) }),
  })
  if (isFromElsewhere(response)) throw new TypeError('Not our server')
  if (response.status === 401 && !withoutSignIn) checkAccount()
  return { status: response.status, ok: response.ok, answer: await answerOf(response), response }
}

/**
 * A hotel's sign-in or an office's filter answers with a text of its own, and nothing was done. Our server says in JSON
 * what it has done, or sends a file.
 */
function isFromElsewhere({ ok, status, headers }: Response): boolean {
  const isText = /^text/i.test(headers.get('Content-Type') ?? 'text')
  // 511 is the code for networks that want a sign-in.
  return isText && (ok || status === 511)
}

/** What a call has thrown, with a sentence of our own for the browser's English one about a missing network. */
export function explainOffline(error: unknown): unknown {
  return error instanceof TypeError ? new UserError(translate('sek.App.brakPolaczeniaZSerwerem')) : error
}

async function answerOf(response: Response): Promise<object> {
  if (!response.headers.get('Content-Type')?.includes('json')) return {}
  // Read as text, so that a broken connection rejects instead of passing as an empty answer.
  const json = await response.text()
  try {
    return JSON.parse(json) ?? {}
  } catch {
    return {}
  }
}
