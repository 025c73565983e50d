// A page measured in millimetres from its top left corner, in the fonts that every reader has.
import type { PDFFont, PDFPage, RGB } from '@cantoo/pdf-lib'
import { inLatinLetters } from '@/core/texts/latinLetters'
import { wrapText } from '@/platform/textPdf'

const pointsPerMm = 72 / 25.4

export const pdfSize = { width: 297, height: 210 }

type Channels = readonly [red: number, green: number, blue: number]

export const koloryPdf = {
  black: [15, 23, 42],
  dark: [30, 41, 59],
  muted: [100, 116, 139],
  light: [203, 213, 225],
  bg: [248, 250, 252],
  white: [255, 255, 255],
  emerald: [16, 185, 129],
  emeraldD: [5, 150, 105],
  blue: [59, 130, 246],
  blueD: [37, 99, 235],
  indigo: [99, 102, 241],
  orange: [249, 115, 22],
  red: [239, 68, 68],
  amber: [245, 158, 11],
  rose: [244, 63, 94],
  purple: [168, 85, 247],
  green50: [240, 253, 244],
  red50: [254, 242, 242],
  orange50: [255, 247, 237],
  blue50: [239, 246, 255],
} satisfies Record<string, Channels>

export type PdfColor = keyof typeof koloryPdf | Channels

const letters: Record<string, string> = { ł: 'l', Ł: 'L', đ: 'd', Đ: 'D', ø: 'o', Ø: 'O', ß: 'ss', ı: 'i' }

/** Without marks, and a question mark for what the font lacks: one foreign letter would stop the whole report. */
export function zlozTekstPdf(value: unknown): string {
  if (value === null || value === undefined || value === false) return ''
  return inLatinLetters(String(value))
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/[łŁđĐøØßı]/g, (letter) => letters[letter])
    .replace(/[\u00a0\u202f]/g, ' ')
    .replace(/[‐-―]/g, '-')
    .replace(/[^\x20-\x7e]/gu, '?')
}

export function skrocTekstPdf(value: unknown, length: number): string {
  const text = zlozTekstPdf(value)
  return text.length > length ? `${text.slice(0, length)}.` : text
}

export interface TextStyle {
  size: number
  bold?: boolean
  color?: PdfColor
  align?: 'left' | 'center' | 'right'
}

export class PdfSheet {
  constructor(
    private readonly page: PDFPage,
    private readonly fonts: { regular: PDFFont; bold: PDFFont },
    private readonly rgb: (red: number, green: number, blue: number) => RGB,
  ) {}

  /** `y` is the baseline. */
  text(value: unknown, x: number, y: number, { size, bold, color = 'black', align = 'left' }: TextStyle): void {
    const text = zlozTekstPdf(value)
    const font = bold ? this.fonts.bold : this.fonts.regular
    const width = font.widthOfTextAtSize(text, size)
    const shift = align === 'left' ? 0 : align === 'center' ? width / 2 : width
    this.page.drawText(text, { font, size, x: x * pointsPerMm - shift, y: this.fromTop(y), color: this.colorOf(color) })
  }

  /** Broken into lines of that width; what does not fit is left out. */
  lines(value: string, x: number, y: number, width: number, most: number, style: TextStyle): void {
    const font = style.bold ? this.fonts.bold : this.fonts.regular
    const fits = (line: string) => font.widthOfTextAtSize(line, style.size) <= width * pointsPerMm
    const lineHeight = (style.size * 1.25) / pointsPerMm
    wrapText(zlozTekstPdf(value), fits)
      .slice(0, most)
      .forEach((line, place) => this.text(line, x, y + place * lineHeight, style))
  }

  rect(x: number, y: number, width: number, height: number, color: PdfColor, radius = 0): void {
    const [w, h, r] = [width, height, Math.min(radius, width / 2, height / 2)].map((mm) => mm * pointsPerMm)
    const corner = (path: string) => (r > 0 ? path : '')
    const outline = [
      `M ${r} 0 H ${w - r}`,
      corner(`Q ${w} 0 ${w} ${r}`),
      `V ${h - r}`,
      corner(`Q ${w} ${h} ${w - r} ${h}`),
      `H ${r}`,
      corner(`Q 0 ${h} 0 ${h - r}`),
      `V ${r}`,
      corner(`Q 0 0 ${r} 0`),
      'Z',
    ]
    this.page.drawSvgPath(outline.join(' '), {
      x: x * pointsPerMm,
      y: this.fromTop(y),
      color: this.colorOf(color),
      borderWidth: 0,
    })
  }

  line(x1: number, y1: number, x2: number, y2: number, color: PdfColor = 'light', width = 0.3): void {
    this.page.drawLine({
      start: { x: x1 * pointsPerMm, y: this.fromTop(y1) },
      end: { x: x2 * pointsPerMm, y: this.fromTop(y2) },
      thickness: width * pointsPerMm,
      color: this.colorOf(color),
    })
  }

  /** A bar on a grey track. */
  bar(x: number, y: number, width: number, height: number, value: number, max: number, color: PdfColor): void {
    this.rect(x, y, width, height, 'light', height / 2)
    const filled = Math.min(1, Math.max(0, value / Math.max(max, 1))) * width
    if (filled > 0.5) this.rect(x, y, filled, height, color, height / 2)
  }

  /** A grey panel with a title over a line. */
  box(title: string, x: number, y: number, width: number, height: number): void {
    this.rect(x, y, width, height, 'bg', 3)
    this.text(title, x + 6, y + 9, { size: 7, bold: true })
    this.line(x + 6, y + 11, x + width - 6, y + 11)
  }

  private fromTop(y: number): number {
    return (pdfSize.height - y) * pointsPerMm
  }

  private colorOf(color: PdfColor): RGB {
    const [red, green, blue] = typeof color === 'string' ? koloryPdf[color] : color
    return this.rgb(red / 255, green / 255, blue / 255)
  }
}
