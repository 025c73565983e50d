/** Between threads a `Buffer` loses its methods. */
export function asBuffer<V>(value: V): V {
  if (!(value instanceof Uint8Array)) return value
  return Buffer.from(value.buffer, value.byteOffset, value.byteLength) as Uint8Array as V
}
