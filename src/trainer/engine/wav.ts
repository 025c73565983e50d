/*
 * Puts a 44-byte header before the samples and copies them unchanged, frame after frame. Numbers
 * are written little-endian, which the `true` in the calls asks for.
 */
import { probkowanie } from './sound'

const headerBytes = 44
const sampleBytes = 2

/** Frames of 16 kHz mono as a WAV file. */
export function zakodujWav(frames: readonly Int16Array[]): Uint8Array {
  const dataBytes = frames.reduce((count, frame) => count + frame.length, 0) * sampleBytes
  const file = new Uint8Array(headerBytes + dataBytes)
  const view = new DataView(file.buffer)
  const word = (at: number, text: string) => file.set(new TextEncoder().encode(text), at)

  word(0, 'RIFF')
  // The RIFF size leaves out its own first 8 bytes: 160 samples make 320 data bytes, so 36 + 320 =
  // 356 stands here.
  view.setUint32(4, headerBytes - 8 + dataBytes, true)
  word(8, 'WAVEfmt ')
  view.setUint32(16, 16, true)
  view.setUint16(20, 1, true)
  view.setUint16(22, 1, true)
  view.setUint32(24, probkowanie, true)
  view.setUint32(28, probkowanie * sampleBytes, true)
  view.setUint16(32, sampleBytes, true)
  view.setUint16(34, sampleBytes * 8, true)
  word(36, 'data')
  view.setUint32(40, dataBytes, true)

  let at = headerBytes
  for (const frame of frames) {
    for (const sample of frame) {
      view.setInt16(at, sample, true)
      at += sampleBytes
    }
  }
  return file
}
