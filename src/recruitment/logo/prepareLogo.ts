import { blobToBase64 } from '@/platform/base64'
import { drawScaled } from '@/platform/images'

const types = ['image/png', 'image/jpeg', 'image/webp']
const longestSide = 400
const mostPngBytes = 290 * 1024
const jpegQuality = 0.88

const encoded = (canvas: HTMLCanvasElement, type: string) =>
  new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, type, jpegQuality))

/** Small enough for everybody's menu, as Base64. Fails with a code of recruitment's errors as its message. */
export async function przygotujLogoBiura(file: File): Promise<string> {
  if (!types.includes(file.type)) throw new Error('logo_typ')
  const limits = { maxWidth: longestSide, maxHeight: longestSide }
  try {
    const png = await encoded((await drawScaled(file, { ...limits, transparent: true })).canvas, 'image/png')
    const isLight = png !== null && png.size <= mostPngBytes
    const logo = isLight ? png : await encoded((await drawScaled(file, limits)).canvas, 'image/jpeg')
    return await blobToBase64(logo!)
  } catch {
    throw new Error('plik_uszkodzony')
  }
}
