// What an office's logo stands on and where its drawing ends, read from its pixels: four bytes each, row by row.

type Pixels = ArrayLike<number>
type Pixel = [red: number, green: number, blue: number, alpha: number]

/** `x1` and `y1` lie one past the last column and row. */
export interface ContentBox {
  x0: number
  y0: number
  x1: number
  y1: number
}

export interface LogoGround {
  /** The solid colour behind the drawing, as `#rrggbb`. */
  kolor?: string
  przezroczyste: boolean
  jasnaTresc: boolean
}

const logoModes = ['auto', 'jasne', 'ciemne', 'brak'] as const
export type TloLogo = (typeof logoModes)[number]

const visibleAlpha = 40
const opaqueAlpha = 200
const backgroundTolerance = 48
const sameColorTolerance = 40
const lightLuminance = 0.7
const widestSquare = 1.4

export function normalizujTloLogo(value: unknown): TloLogo {
  return logoModes.find((mode) => mode === value) ?? 'auto'
}

export function ksztaltLogo(proporcja: number | undefined): 'kwadrat' | 'szerokie' {
  return proporcja && proporcja > 0 && proporcja <= widestSquare ? 'kwadrat' : 'szerokie'
}

/** The tile under a logo: its ground, whether it has a frame, and whether the picture fills it to the edge. */
export function dobierzTloLogo(
  mode: unknown,
  ground?: LogoGround | null,
): { tlo: string; ramka: boolean; dopasowane: boolean } {
  const light = { tlo: '#ffffff', ramka: true, dopasowane: false }
  const none = { tlo: 'transparent', ramka: false, dopasowane: true }
  const chosen = normalizujTloLogo(mode)
  if (chosen !== 'auto') return { jasne: light, ciemne: { ...light, tlo: '#0f172a' }, brak: none }[chosen]
  if (ground?.kolor) return { tlo: ground.kolor, ramka: true, dopasowane: true }
  return ground?.przezroczyste && ground.jasnaTresc ? none : light
}

export function findContentBounds(
  pixels: Pixels,
  width: number,
  height: number,
  background?: string,
): ContentBox | null {
  const ground = background ? [1, 3, 5].map((start) => parseInt(background.slice(start, start + 2), 16)) : null
  const isGround = (at: number) =>
    ground?.every((value, channel) => Math.abs(pixels[at + channel] - value) <= backgroundTolerance)
  const box = { x0: width, y0: height, x1: 0, y1: 0 }

  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const at = (y * width + x) * 4
      if (pixels[at + 3] < visibleAlpha || isGround(at)) continue
      box.x0 = Math.min(box.x0, x)
      box.y0 = Math.min(box.y0, y)
      box.x1 = Math.max(box.x1, x + 1)
      box.y1 = y + 1
    }
  }
  return box.x1 > 0 ? box : null
}

/** Judges the ground by the four corners and the drawing by its mean brightness. */
export function badajTloLogo(pixels: Pixels, width: number, height: number): LogoGround {
  const corners = [0, width - 1].flatMap((x) => [0, height - 1].map((y) => pixelAt(pixels, y * width + x)))
  const visible = Array.from({ length: width * height }, (_, place) => pixelAt(pixels, place)).filter(isVisible)
  const luminance = mean(visible.map(([red, green, blue]) => (0.2126 * red + 0.7152 * green + 0.0722 * blue) / 255))
  return {
    kolor: corners.every(isOpaque) ? sharedColor(corners) : undefined,
    przezroczyste: !corners.some(isVisible),
    jasnaTresc: luminance > lightLuminance,
  }
}

/** The solid colour along the edge of the drawing, as a badge has it. Its corners may be round, so they are left out. */
export function kolorKrawedziTresci(pixels: Pixels, width: number, box: ContentBox): string | undefined {
  const at = (x: number, y: number) => pixelAt(pixels, y * width + x)
  const samples = [
    ...middleSteps(box.x0, box.x1).flatMap((x) => [at(x, box.y0 + 1), at(x, box.y1 - 2)]),
    ...middleSteps(box.y0, box.y1).flatMap((y) => [at(box.x0 + 1, y), at(box.x1 - 2, y)]),
  ]
  const opaque = samples.filter(isOpaque)
  return opaque.length >= 4 && opaque.length >= 0.8 * samples.length ? sharedColor(opaque) : undefined
}

function middleSteps(from: number, to: number): number[] {
  const length = to - from
  const step = Math.max(1, Math.floor(length / 12))
  const places = []
  for (let place = from + Math.ceil(0.2 * length); place < to - 0.2 * length; place += step) places.push(place)
  return places
}

function sharedColor(samples: Pixel[]): string | undefined {
  const means = [0, 1, 2].map((channel) => mean(samples.map((sample) => sample[channel])))
  const alike = samples.every((sample) =>
    means.every((value, channel) => Math.abs(sample[channel] - value) <= sameColorTolerance),
  )
  return alike ? `#${means.map((value) => Math.round(value).toString(16).padStart(2, '0')).join('')}` : undefined
}

function pixelAt(pixels: Pixels, place: number): Pixel {
  const at = place * 4
  return [pixels[at], pixels[at + 1], pixels[at + 2], pixels[at + 3]]
}

const isVisible = (pixel: Pixel) => pixel[3] >= visibleAlpha
const isOpaque = (pixel: Pixel) => pixel[3] >= opaqueAlpha
const mean = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length
