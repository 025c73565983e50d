import { hasMail, hasOutbox, hasSms } from '@/core/settings'

/** Where a link went that this server cannot mail. It says the same of every address, so that nobody learns which exist. */
export function unsentLinkKey(): string | null {
  if (hasMail) return null
  return hasOutbox ? 'auth.linkInOutbox' : 'auth.linkNowhere'
}

export function unsentCodeKey(): string | null {
  if (hasSms) return null
  return hasOutbox ? 'auth.codeInOutbox' : 'auth.codeNowhere'
}
