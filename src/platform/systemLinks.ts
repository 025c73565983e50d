// Addresses that another program opens: the dialler, the messaging app, a map.
import { mapsUrl } from '@/core/settings'

/** Hands a `tel:`, `sms:` or `mailto:` address to the device without leaving the page. */
export function otworzLinkSystemowy(address: string): void {
  clickHiddenLink({ href: address })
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
