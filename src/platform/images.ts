// Makes pictures small enough to send.
import { fileLimits } from '@/core/limits/fileRules'
import { blobToBase64 } from './base64'

type Picture = ImageBitmap | HTMLImageElement

const JPEG_QUALITY = 0.85
const SCAN_SIDE = 1600
const UPLOAD_SIDE = 2000
const SMALL_PICTURE_BYTES = 1.5 * 1024 * 1024

/** Upright, by the orientation that phone cameras record in the file. Fails with "bad-image". */
async function decode(file: Blob): Promise<Picture> {
  try {
    return await createImageBitmap(file, { imageOrientation: 'from-image' })
  } catch {
    const image = Object.assign(new Image(), { src: URL.createObjectURL(file) })
    await image
      .decode()
      .catch(() => Promise.reject(new Error('bad-image')))
      .finally(() => URL.revokeObjectURL(image.src))
    return image
  }
}

export interface PictureLimits {
  maxWidth: number
  maxHeight?: number
  /** Keeps transparency, for a PNG. Otherwise the ground is white: a JPEG would turn it black. */
  transparent?: boolean
}

/** The picture of a file on a canvas, shrunk to the limits and never enlarged. */
export async function drawScaled(
  file: Blob,
  { maxWidth, maxHeight = Infinity, transparent }: PictureLimits,
): Promise<{ canvas: HTMLCanvasElement; scale: number }> {
  const picture = await decode(file)
  const scale = Math.min(1, maxWidth / picture.width, maxHeight / picture.height)
  const [width, height] = [picture.width, picture.height].map((side) => Math.max(1, Math.round(side * scale)))
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const pen = canvas.getContext('2d')
  if (!pen) throw new Error('bad-image')

  if (!transparent) {
    pen.fillStyle = '#ffffff'
    pen.fillRect(0, 0, width, height)
  }
  pen.imageSmoothingQuality = 'high'
  pen.drawImage(picture, 0, 0, width, height)
  if ('close' in picture) picture.close()
  return { canvas, scale }
}

export function canvasToJpeg(canvas: HTMLCanvasElement): Promise<Blob | null> {
  return new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg', JPEG_QUALITY))
}

export function canvasToJpegBase64(canvas: HTMLCanvasElement, quality = JPEG_QUALITY): string {
  return canvas.toDataURL('image/jpeg', quality).split(',')[1] ?? ''
}

/** The Base64 text of a JPEG whose longer side has at most 1600 pixels. */
export async function downscaleImageToJpeg(file: Blob): Promise<string> {
  const { canvas } = await drawScaled(file, { maxWidth: SCAN_SIDE, maxHeight: SCAN_SIDE })
  return canvasToJpegBase64(canvas)
}

/** A chosen file as Base64, a large photo shrunk. Fails with `plik_za_duzy` or `plik_uszkodzony` as message and `code`. */
export async function przygotujPlikDoWyslania(chosen: File): Promise<{ nazwa: string; dane: string }> {
  const file = await shrunkPhoto(chosen)
  if (file.size > fileLimits.candidateFile.maxBytes) throw fileError('plik_za_duzy')

  const dane = await blobToBase64(file).catch(() => Promise.reject(fileError('plik_uszkodzony')))
  return { nazwa: file.name || 'plik', dane }
}

/** A photo as a JPEG of at most 2000 pixels a side, which takes a fraction of the road. Any other file stays as it is. */
export async function shrunkPhoto(file: File): Promise<File> {
  if (file.type !== 'image/jpeg' && file.type !== 'image/png') return file
  const smaller = await smallerJpeg(file).catch(() => null)
  if (!smaller || smaller.size >= file.size) return file
  const name = file.type === 'image/jpeg' ? file.name : `${file.name.replace(/\.[a-z\d]+$/i, '')}.jpg`
  return new File([smaller], name, { type: smaller.type })
}

async function smallerJpeg(file: File): Promise<Blob | null> {
  const { canvas, scale } = await drawScaled(file, { maxWidth: UPLOAD_SIDE, maxHeight: UPLOAD_SIDE })
  if (scale === 1 && file.size <= SMALL_PICTURE_BYTES) return null
  return canvasToJpeg(canvas)
}

function fileError(code: string): Error {
  return Object.assign(new Error(code), { code })
}
