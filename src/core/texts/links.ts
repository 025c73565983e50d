import { firstAddress, poprawnyEmail } from '../contact/emails'
import { escapeAttr } from './escapeHtml'
import { cleanPhone } from '../contact/phoneNumbers'
import { formerUrls, publicUrl } from '../settings'

type Text = string | null | undefined

const googleShortLinkHosts = ['g.page', 'goo.gl', 'maps.app.goo.gl']
const googleHost = /^(?:(?:.+\.)?google\.com|(?:www\.)?google\.(?:com?\.)?[a-z]{2})$/

function parseUrl(address: unknown): URL | null {
  try {
    return new URL(String(address ?? '').trim())
  } catch {
    return null
  }
}

/** Links that begin with such an address open on this machine alone. */
export function isLocalAddress(address: string): boolean {
  return ['localhost', '127.0.0.1', '[::1]'].includes(new URL(address).hostname)
}

const storedFile = /^\/(?:files\/[\w-]{32}|i\/mail_assets_agents)\//

/**
 * Records name a stored file by its whole address. One that was stored before the system had a public address, or while
 * it had another, is found under today's; any other address stays as it is.
 */
export function presentAddress(address: Text): string {
  const href = parseUrl(address)?.href ?? ''
  const former = formerUrls.find((start) => href.startsWith(`${start}/`))
  const path = former ? href.slice(former.length) : href && isLocalAddress(href) ? new URL(href).pathname : ''
  return storedFile.test(path) ? publicUrl + path : (address ?? '')
}

/** Every stored or received address passes here before it becomes a link: empty unless it is http or https. */
export function httpLink(address: unknown): string {
  const url = parseUrl(typeof address === 'string' ? presentAddress(address) : address)
  return url && /^https?:$/.test(url.protocol) ? url.href : ''
}

/** An office network may have no https, and its own pages must still open. */
function isOwnPage(address: string): boolean {
  return address === publicUrl || address.startsWith(`${publicUrl}/`)
}

/** The `href` of a link in a mail, ready to stand in double quotes. */
export function safeHref(address: Text): string {
  const present = presentAddress(address)
  const isSafe = /^\s*(?:https|mailto|tel):/i.test(present) || isOwnPage(present.trim())
  return isSafe ? escapeAttr(present) : '#'
}

/** What somebody typed as the address of a link, with the beginning that it lacks. What no mail would open stays as it is. */
export function completeLink(address: Text): string {
  const typed = address?.trim() ?? ''
  if (safeHref(typed) !== '#') return typed
  if (poprawnyEmail(typed)) return `mailto:${typed}`
  const place = typed.replace(/^http:\/\//i, '')
  return /^[^\s:/?#@]+\.[^\s:/?#@.]{2,}(?:[:/?#]\S*)?$/.test(place) ? `https://${place}` : typed
}

/** The address is encoded, so a stored one cannot bring recipients or text of its own. */
export function mailtoLink(email: Text, message: { subject?: string; body?: string } = {}): string {
  const address = encodeURIComponent(firstAddress(email) || (email?.trim() ?? '')).replaceAll('%40', '@')
  const query = Object.entries(message)
    .filter(([, text]) => text !== undefined)
    .map(([name, text]) => `${name}=${encodeURIComponent(text)}`)
    .join('&')
  return `mailto:${address}${query && `?${query}`}`
}

export function telLink(phone: Text): string {
  return `tel:${cleanPhone(phone)}`
}

export function isGoogleReviewUrl(address: Text): boolean {
  const url = parseUrl(address)
  return url?.protocol === 'https:' && (googleShortLinkHosts.includes(url.hostname) || googleHost.test(url.hostname))
}
