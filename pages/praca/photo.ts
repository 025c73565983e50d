const ZDJECIE_MAX_PX = 2000
const smallBytes = 1.5 * 1_048_576
const quality = 0.85

/** A photo of a CV made small enough to send, and still legible. Whatever cannot be made smaller goes as it is. */
export async function przygotujZdjecie(file: File): Promise<{ content: Blob; name: string }> {
  const isPhoto = file.type === 'image/jpeg' || file.type === 'image/png'
  const smaller = isPhoto ? await shrunk(file).catch(() => null) : null
  if (!smaller) return { content: file, name: file.name || 'cv.jpg' }
  return { content: smaller, name: `${file.name.replace(/\.[a-z\d]+$/i, '') || 'cv'}.jpg` }
}

async function shrunk(file: File): Promise<Blob | null> {
  const picture = await createImageBitmap(file, { imageOrientation: 'from-image' })
  const scale = Math.min(1, ZDJECIE_MAX_PX / Math.max(picture.width, picture.height))
  if (scale === 1 && file.size <= smallBytes) return null
  const [width, height] = [picture.width, picture.height].map((side) => Math.round(side * scale))
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const pen = canvas.getContext('2d')
  if (!pen) return null
  // A JPEG turns what is transparent black, and the text of the CV with it.
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, width, height)
  pen.drawImage(picture, 0, 0, width, height)
  return new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg', quality))
}
