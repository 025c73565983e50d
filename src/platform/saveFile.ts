import { base64ToBytes } from './base64'
import { clickHiddenLink } from './systemLinks'

/** Some browsers read the address only a while after the click. */
const RELEASE_AFTER_MS = 5000

/** Offers a download. A CSV text gets its byte-order mark from `csvText`, not here. */
export function saveFile(name: string, content: BlobPart, type = content instanceof Blob ? content.type : ''): void {
  const address = URL.createObjectURL(new Blob([content], { type }))
  clickHiddenLink({ href: address, download: name })
  setTimeout(() => URL.revokeObjectURL(address), RELEASE_AFTER_MS)
}

export function saveBase64File(name: string, base64: string, type = 'application/pdf'): void {
  saveFile(name, base64ToBytes(base64), type)
}
