import { firstAddress, poprawnyEmail } from '../contact/emails'
import { escapeAttr } from './escapeHtml'
import { cleanPhone } from '../contact/phoneNumbers'
import { publicUrl } from '../settings'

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

const storedFile = /^\/files\/[\w-]{32}\//

/**
 * Every stored or received address passes here before it becomes a link: empty unless it is http or https. A file that
 * was stored before the system had a public address is found under it.
 */
export function httpLink(address: unknown): string {
  const url = parseUrl(address)
  if (url && storedFile.test(url.pathname) && isLocalAddress(url.href)) return publicUrl + url.pathname
  return url && /^https?:$/.test(url.protocol) ? url.href : ''
}

/** An office network may have no https, and its own pages must still open. */
function isOwnPage(address: string): boolean {
  return address === publicUrl || address.startsWith(`${publicUrl}/`)
}

/** The `href` of a link in a mail, ready to stand in double quotes. */
export function safeHref(address: Text): string {
  const isSafe = /^\s*(?:https|mailto|tel):/i.test(address ?? '') || isOwnPage(address?.trim() ?? '')
  return isSafe ? escapeAttr(address) : '#'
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
