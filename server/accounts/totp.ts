// Time-based one-time codes (RFC 6238), with the parameters that every authenticator app knows.
import { randomBytes } from 'node:crypto'
import { base32 } from '@better-auth/utils/base32'
import { createOTP } from '@better-auth/utils/otp'
import { constantTimeEqual } from 'better-auth/crypto'

export const totpParameters = { hashingAlgorithm: 'SHA1', codeLength: 6, codeIntervalSeconds: 30 }

/** Base32, as the authenticator app takes it. */
export function newTotpKey(): string {
  return base32.encode(randomBytes(20), { padding: false })
}

function stepAt(time: number): number {
  return Math.floor(time / 1000 / totpParameters.codeIntervalSeconds)
}

export function totpCode(key: string, time = Date.now()): Promise<string> {
  return createOTP(base32.decode(key)).hotp(stepAt(time))
}

/** The interval to which a code belongs, allowing for a phone whose clock is one interval off; null for a wrong code. */
export async function stepOfCode(key: string, code: string, now = Date.now()): Promise<number | null> {
  for (const intervalsOff of [0, -1, 1]) {
    const time = now + intervalsOff * totpParameters.codeIntervalSeconds * 1000
    if (constantTimeEqual(code, await totpCode(key, time))) return stepAt(time)
  }
  return null
}
