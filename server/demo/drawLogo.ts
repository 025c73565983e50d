/*
 * Computes a square picture pixel by pixel from formulas and packs it by hand into a PNG, chunk by
 * chunk.
 */
import { crc32, deflateSync } from 'node:zlib'

const side = 200
const green = [22, 128, 82, 255]

/** The sample office's logo, the leaf of a lime tree, as a PNG's data address. */
export function drawLogo(): string {
  // Each row starts with a 0, PNG's mark for an unfiltered line.
  const rows = Array.from({ length: side }, (_, y) => [
    0,
    ...Array.from({ length: side }, (_, x) => pixel(x, y)).flat(),
  ])
  const header = Buffer.alloc(13)
  header.writeUInt32BE(side, 0)
  header.writeUInt32BE(side, 4)
  // Eight bits per channel, colour type 6 for RGBA; the three bytes left at zero select the
  // standard methods without interlacing.
  header.set([8, 6], 8)
  const png = [
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(Buffer.from(rows.flat()))),
    chunk('IEND', Buffer.alloc(0)),
  ]
  return `data:image/png;base64,${Buffer.concat(png).toString('base64')}`
}

function pixel(column: number, row: number): number[] {
  const x = ((column - side / 2) / side) * 2.5
  // Rows count downwards, so the sign is turned to make y grow upwards.
  const y = ((side / 2 - row) / side) * 2.5 + 0.1
  const isLeaf = (x * x + y * y - 1) ** 3 <= x * x * y ** 3
  const isVein = Math.abs(x) < 0.03 || Math.abs(Math.abs(x) * 0.8 - y - 0.1) < 0.025
  return isLeaf && !isVein ? green : [0, 0, 0, 0]
}

/**
 * The length counts the data alone, while the checksum covers the type too.
 */
function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type), data])
  const ends = Buffer.alloc(8)
  ends.writeUInt32BE(data.length, 0)
  ends.writeUInt32BE(crc32(body), 4)
  return Buffer.concat([ends.subarray(0, 4), body, ends.subarray(4)])
}
