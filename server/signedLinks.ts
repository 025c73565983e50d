import { createHmac, timingSafeEqual } from 'node:crypto'

/** Proves that a value in a link comes from us, and for this purpose. */
export function signatureOf(secret: string, purpose: string, value: string): string {
  return createHmac('sha256', secret).update(`${purpose}\n${value}`).digest('hex').slice(0, 32)
}

export function isSigned(secret: string, purpose: string, value: string, signature: string): boolean {
  const [expected, given] = [signatureOf(secret, purpose, value), signature].map((text) => Buffer.from(text))
  return expected.length === given.length && timingSafeEqual(expected, given)
}
