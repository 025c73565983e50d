// Built on getRandomValues alone: randomUUID is missing on pages served over plain http, as in an office network.

function randomBytes(count: number): number[] {
  return [...crypto.getRandomValues(new Uint8Array(count))]
}

function toHex(bytes: number[]): string {
  return bytes.map((byte) => byte.toString(16).padStart(2, '0')).join('')
}

export function randomBase36(length: number): string {
  return randomBytes(length)
    .map((byte) => (byte % 36).toString(36))
    .join('')
}

/** A random UUID, version 4. */
export function newId(): string {
  const bytes = randomBytes(16)
  bytes[6] = (bytes[6] & 0x0f) | 0x40
  bytes[8] = (bytes[8] & 0x3f) | 0x80
  return toHex(bytes).replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-')
}

/** Always the same for these two, and as long as any other. */
export function idFromBoth(uuid: string, other: string): string {
  const mixed = (digit: string, place: number) => ((parseInt(digit, 16) ^ other.charCodeAt(place)) & 15).toString(16)
  return uuid.replace(/[\da-f]/g, mixed)
}

export function losoweId32(): string {
  return randomBase36(32)
}

export function randomHexToken(): string {
  return toHex(randomBytes(16))
}

/** A short id for an element of a list inside one record. */
export function makeItemId(now: Date | number = Date.now()): string {
  return Number(now).toString(36) + randomBase36(4)
}
