import { errorMessage } from '@/core/texts/userError'
import {
  badajTloLogo,
  type ContentBox,
  findContentBounds,
  kolorKrawedziTresci,
  type LogoGround,
} from './logoBackground'

export interface AnalizaLogo extends LogoGround {
  /** Width by height of the picture to draw. */
  proporcja: number
  /** The logo without its empty margins, as a data address; only where there were any. */
  przyciete?: string
}

const longestSideRead = 160
const longestSideKept = 320
const tightEnough = 0.97
const marginShare = 0.12
const mostRemembered = 20

export const pamiecAnalizLogo = new Map<string, AnalizaLogo>()

/** Never rejects: a logo that cannot be read is drawn as it is. */
export async function analizujLogo(address: string): Promise<AnalizaLogo | null> {
  const known = pamiecAnalizLogo.get(address)
  if (known) return known

  const image = await loadImage(address)
  if (!image) return null
  try {
    const analysis = analyse(image)
    if (pamiecAnalizLogo.size > mostRemembered) pamiecAnalizLogo.clear()
    pamiecAnalizLogo.set(address, analysis)
    return analysis
  } catch (error) {
    console.warn('[Logo w menu] analiza:', errorMessage(error))
    return null
  }
}

function loadImage(address: string): Promise<HTMLImageElement | null> {
  return new Promise((resolve) => {
    const image = new Image()
    image.onload = () => resolve(image)
    image.onerror = () => resolve(null)
    image.src = address
  })
}

/** An empty canvas of these proportions, no longer than `longestSide`. */
function sheetFor(width: number, height: number, longestSide: number) {
  const scale = Math.min(1, longestSide / Math.max(width, height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(width * scale))
  canvas.height = Math.max(1, Math.round(height * scale))
  const pen = canvas.getContext('2d')
  if (!pen) throw new Error('No canvas to draw on')
  return { canvas, pen, scale }
}

function analyse(image: HTMLImageElement): AnalizaLogo {
  const [fullWidth, fullHeight] = [Math.max(1, image.naturalWidth), Math.max(1, image.naturalHeight)]
  const { canvas, pen } = sheetFor(fullWidth, fullHeight, longestSideRead)
  const { width, height } = canvas
  pen.drawImage(image, 0, 0, width, height)
  const pixels = pen.getImageData(0, 0, width, height).data

  const whole = { proporcja: fullWidth / fullHeight, ...badajTloLogo(pixels, width, height) }
  const box = findContentBounds(pixels, width, height, whole.kolor)
  if (!box) return whole

  const edgeColor = whole.przezroczyste ? kolorKrawedziTresci(pixels, width, box) : undefined
  const [boxWidth, boxHeight] = [box.x1 - box.x0, box.y1 - box.y0]
  if (!edgeColor && boxWidth >= tightEnough * width && boxHeight >= tightEnough * height) return whole

  const fill = whole.kolor ?? edgeColor
  const margin = whole.kolor ? Math.round(marginShare * Math.min(boxWidth, boxHeight)) : 0
  const copy = crop(image, box, { margin, fill, sx: fullWidth / width, sy: fullHeight / height })
  return {
    proporcja: copy.width / copy.height,
    kolor: fill,
    przezroczyste: whole.przezroczyste && !fill,
    jasnaTresc: whole.jasnaTresc,
    przyciete: copy.toDataURL('image/png'),
  }
}

/** Box and margin count pixels of the small copy that was read; `sx` and `sy` lead back to the image's own. */
function crop(
  image: HTMLImageElement,
  box: ContentBox,
  { margin, fill, sx, sy }: { margin: number; fill?: string; sx: number; sy: number },
): HTMLCanvasElement {
  const [width, height] = [(box.x1 - box.x0) * sx, (box.y1 - box.y0) * sy]
  const [left, top] = [margin * sx, margin * sy]
  const { canvas, pen, scale } = sheetFor(Math.round(width + 2 * left), Math.round(height + 2 * top), longestSideKept)
  if (fill) {
    pen.fillStyle = fill
    pen.fillRect(0, 0, canvas.width, canvas.height)
  }
  pen.scale(scale, scale)
  pen.drawImage(image, box.x0 * sx, box.y0 * sy, width, height, left, top, width, height)
  return canvas
}
