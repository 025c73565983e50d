/*
 * Shows a text as a square QR code whose picture is made asynchronously, with the fallback in its
 * place meanwhile.
 */
import { type ReactNode, useEffect, useState } from 'react'
import { qrCodeImage } from '@/platform/qrCode'

interface Props {
  text: string
  size: number
  alt: string
  /** Stands in its place until it is drawn, and for good when drawing fails. */
  fallback?: ReactNode
}

export function QrImage({ text, size, alt, fallback }: Props) {
  // The text is kept beside its picture, so after a change of text the old code disappears at
  // once.
  const [drawn, setDrawn] = useState<{ text: string; address: string } | null>(null)

  useEffect(() => {
    let isWanted = true
    qrCodeImage(text).then(
      (address) => isWanted && setDrawn({ text, address }),
      (error) => console.warn('QR code not drawn:', error),
    )
    return () => {
      // A picture that arrives after unmounting or a newer text is dropped.
      isWanted = false
    }
  }, [text])

  return (
    <span style={{ width: size }} className="grid aspect-square max-w-full flex-none place-items-center">
      {drawn?.text === text ? (
        <img src={drawn.address} alt={alt} className="size-full rounded-md bg-white p-1.5" />
      ) : (
        fallback
      )}
    </span>
  )
}
