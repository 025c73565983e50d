import { NotConfigured, ProviderFailure } from './contract'

export const timeoutMs = 25_000
const busyStatuses = [429, 503, 529]

interface OutsideRequest {
  method?: string
  headers?: Record<string, string>
  /** A plain object goes as JSON. */
  body?: FormData | URLSearchParams | object
  signal?: AbortSignal
  /** Statuses that mean "there is none" and give null. */
  noneAt?: number[]
}

/** What an outside service said, whatever its status. Failures name the service, never the address: it may hold a key. */
export async function callOutside(service: string, url: string | URL, request: OutsideRequest = {}) {
  const { body, signal = AbortSignal.timeout(timeoutMs) } = request
  const isForm = body instanceof FormData || body instanceof URLSearchParams
  try {
    const response = await fetch(url, {
      method: request.method ?? (body ? 'POST' : 'GET'),
      headers: { ...(body && !isForm && { 'content-type': 'application/json' }), ...request.headers },
      body: isForm ? body : JSON.stringify(body),
      signal,
    })
    return { status: response.status, isOk: response.ok, text: await response.text() }
  } catch (cause) {
    throw new ProviderFailure(`${service}: no readable answer`, false, false, { cause })
  }
}

export async function askOutside<Answer>(service: string, url: string | URL, request: OutsideRequest = {}) {
  const { status, isOk, text } = await callOutside(service, url, request)
  if (request.noneAt?.includes(status)) return null
  if (!isOk) throw failedWith(service, status)
  return readJson<Answer>(service, text)
}

export function readJson<Answer>(service: string, text: string): Answer | null {
  try {
    return JSON.parse(text || 'null') as Answer | null
  } catch {
    throw new ProviderFailure(`${service}: no readable answer`)
  }
}

export function failedWith(service: string, status: number): ProviderFailure {
  return new ProviderFailure(`${service}: ${status}`, busyStatuses.includes(status))
}

export function bearer(key: string | undefined): Record<string, string> {
  return key ? { authorization: `Bearer ${key}` } : {}
}

export async function notConfigured(): Promise<never> {
  throw new NotConfigured()
}
