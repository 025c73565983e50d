// The PIN of the lock. It belongs to the device, and only its hash is kept.
import { readStored, removeStored, writeStored } from '@/platform/deviceStore'

export const pinLength = 6

const pinHashKey = 'kelvo_pin_hash'
const salt = 'brixo_seam_w4'

async function hashPin(pin: string): Promise<string> {
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(pin + salt))
  return Array.from(new Uint8Array(digest), (byte) => byte.toString(16).padStart(2, '0')).join('')
}

/** Fails where a full disk leaves the old one in force: the new one must not pass as set. */
export async function savePin(pin: string): Promise<void> {
  const hash = await hashPin(pin)
  writeStored(pinHashKey, hash)
  if (readStored(pinHashKey) !== hash) throw new Error('The browser refused to store the PIN.')
}

export function clearPin(): void {
  removeStored(pinHashKey)
}

export function hasPin(): boolean {
  return Boolean(readStored(pinHashKey))
}

/** Without a stored PIN everything passes. */
export async function passesPin(pin: string): Promise<boolean> {
  return !hasPin() || (await hashPin(pin)) === readStored(pinHashKey)
}
