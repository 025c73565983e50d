import { NotConfigured, ProviderFailure } from './contract'

const timeoutMs = 25_000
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

/** One call to an outside service. Failures name the service and the status, never the address: it may hold a key. */
export async function askOutside<Answer>(service: string, url: string | URL, request: OutsideRequest = {}) {
  const { body, noneAt = [], signal = AbortSignal.timeout(timeoutMs) } = request
  const isForm = body instanceof FormData || body instanceof URLSearchParams
  try {
    const response = await fetch(url, {
      method: request.method ?? (body ? 'POST' : 'GET'),
      headers: { ...(body && !isForm && { 'content-type': 'application/json' }), ...request.headers },
      body: isForm ? body : JSON.stringify(body),
      signal,
    })
    if (noneAt.includes(response.status)) return null
    if (!response.ok)
      throw new ProviderFailure(`${service}: ${response.status}`, busyStatuses.includes(response.status))
    return JSON.parse((await response.text()) || 'null') as Answer | null
  } catch (error) {
    throw error instanceof ProviderFailure ? error : new ProviderFailure(`${service}: no readable answer`)
  }
}

export function bearer(key: string | undefined): Record<string, string> {
  return key ? { authorization: `Bearer ${key}` } : {}
}

export async function notConfigured(): Promise<never> {
  throw new NotConfigured()
}
