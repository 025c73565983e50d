import type { SupportAccessWindow } from '../records/user'

export const supportAccessMinutes = 5

/** Whether a sign-in is older than the account's last "sign out everywhere". */
export function sesjaUniewazniona(uniewaznioneAt: string | null | undefined, authTimeMs: number): boolean {
  return Number.isFinite(authTimeMs) && authTimeMs < Date.parse(uniewaznioneAt ?? '')
}

type ConsentTimes = Partial<Pick<SupportAccessWindow, 'grantedAt' | 'expiresAt'>> | null | undefined

/** When the consent ends; 0 without one. `expiresAt` comes from the device's clock, so the server's time caps it. */
export function supportAccessEnd(consent: ConsentTimes): number {
  if (!consent?.expiresAt) return 0
  const latest = consent.grantedAt ? consent.grantedAt.toMillis() + supportAccessMinutes * 60_000 : Infinity
  return Math.min(consent.expiresAt.toMillis(), latest)
}

export function isSupportAccessOpen(consent: ConsentTimes, now = Date.now()): boolean {
  return now < supportAccessEnd(consent)
}
