/*
 * Makes random tokens of 64 hex digits, and SHA-256 digests of texts.
 */
import { createHash, randomBytes } from 'node:crypto'

export function newToken(): string {
  return randomBytes(32).toString('hex')
}

export function digestOf(text: string): string {
  return createHash('sha256').update(text).digest('hex')
}
