import { type AuthCode, AuthError, type PendingSecondFactor } from '@/core/people/accountWords'
import { languageHeader } from '@/core/texts/languages'
import { currentLanguage } from '@/core/texts/text'
import { serverUrl } from '../serverUrl'

const PATIENCE_MS = 30_000

interface Refusal {
  code?: AuthCode
  error?: string
  pendingSecondFactor?: PendingSecondFactor
}

/** Posts to a route under `/accounts/` and gives its answer, or throws its refusal. */
export async function askAccounts<Answer = object>(route: string, body: object = {}, token?: string): Promise<Answer> {
  const response = await fetch(serverUrl(`/accounts/${route}`), {
    method: 'POST',
    headers: {
      'Content-Type': 'application/json',
      [languageHeader]: currentLanguage(),
      ...(token && { Authorization: `Bearer ${token}` }),
    },
    body: JSON.stringify(body),
    signal: AbortSignal.timeout(PATIENCE_MS),
    // A sign-out is followed by a reload, and must arrive all the same.
    keepalive: true,
  }).catch(() => null)

  // An answer that is no JSON comes from a proxy or a hotel's network, not from our server.
  const answer: (Answer & Refusal) | null = await response?.json().catch(() => null)
  if (!answer) throw new AuthError('auth/network-request-failed')
  if (response?.ok) return answer
  throw new AuthError(answer.code ?? 'auth/internal-error', answer.error, answer.pendingSecondFactor)
}
