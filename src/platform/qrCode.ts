/** The text as a QR code: an address for an `<img>` of any size. */
export async function qrCodeImage(text: string): Promise<string> {
  const { renderSVG } = await import('uqr')
  return `data:image/svg+xml,${encodeURIComponent(renderSVG(text, { ecc: 'M', border: 1 }))}`
}
