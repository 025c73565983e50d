// For whoever needs a code at once. Others go through `qrCode`, which loads this on first use.
import { encode, renderSVG } from 'uqr'

export function qrSvg(text: string): string {
  return `data:image/svg+xml,${encodeURIComponent(renderSVG(text, { ecc: 'M', border: 1 }))}`
}

/** A picture to print and keep, with the white edge that scanners need. */
export function qrPng(text: string, side: number): string {
  const { data, size } = encode(text, { ecc: 'M', border: 2 })
  const canvas = Object.assign(document.createElement('canvas'), { width: side, height: side })
  const pen = canvas.getContext('2d')
  if (!pen) throw new Error('This browser draws no pictures.')
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, side, side)
  pen.fillStyle = '#000'
  const edge = (n: number) => Math.round((n * side) / size)
  data.forEach((row, y) =>
    row.forEach((isDark, x) => {
      if (isDark) pen.fillRect(edge(x), edge(y), edge(x + 1) - edge(x), edge(y + 1) - edge(y))
    }),
  )
  return canvas.toDataURL('image/png')
}
