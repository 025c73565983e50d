/** The text as a QR code: an address for an `<img>` of any size. */
export async function qrCodeImage(text: string): Promise<string> {
  return (await import('./qrPicture')).qrSvg(text)
}

/** The same as a picture to print and keep. */
export async function qrCodePng(text: string, side = 480): Promise<string> {
  return (await import('./qrPicture')).qrPng(text, side)
}
