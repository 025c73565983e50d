// Addresses that another program opens: the dialler, the messaging app, a map.
import { mapsUrl } from '@/core/settings'
import { isMobileBrowser } from './device'

/** Asks the person for the tap that the address needs, and calls back with the answer. */
export type TapQuestion = (address: string, open: () => void, decline: () => void, until?: AbortSignal) => void

let askForTap: TapQuestion | null = null

/** Gives the function that takes the question back. */
export function askWhenTapIsMissing(question: TapQuestion): () => void {
  askForTap = question
  return () => {
    if (askForTap === question) askForTap = null
  }
}

interface Answers {
  onOpened?: () => void
  onDeclined?: () => void
  /** Takes the question back. */
  until?: AbortSignal
}

/**
 * Hands a `tel:`, `sms:` or `mailto:` address to the device without leaving the page. The browsers of phones begin a
 * call or a message only right after a tap, and say nothing when they don't: so without one the person is asked first.
 */
export function otworzLinkSystemowy(address: string, { onOpened, onDeclined, until }: Answers = {}): void {
  function open() {
    clickHiddenLink({ href: address })
    onOpened?.()
  }
  const needsTap = /^(?:tel|sms):/.test(address) && isMobileBrowser() && navigator.userActivation?.isActive === false
  if (needsTap && askForTap) askForTap(address, open, () => onDeclined?.(), until)
  else open()
}

export function clickHiddenLink(properties: { href: string; download?: string }): void {
  const link = Object.assign(document.createElement('a'), properties, { hidden: true })
  document.body.append(link)
  link.click()
  link.remove()
}

export function openMapDirections(address: string | null | undefined): void {
  if (address) openMap(`/maps/dir/?api=1&destination=${encodeURIComponent(address)}`)
}

export function openMapSearch(address: string | null | undefined): void {
  if (address) openMap(`/maps/search/${encodeURIComponent(address)}`)
}

function openMap(path: string): void {
  window.open(mapsUrl + path, '_blank', 'noopener,noreferrer')
}
