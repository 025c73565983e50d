// A message's text as it is drawn: plain text, web addresses and e-mail addresses.
import { httpLink } from '@/core/texts/links'
import { publicUrl } from '@/core/settings'

export interface MessagePart {
  kind: 'text' | 'link' | 'email'
  text: string
}

/** An address is looked for only where a word begins: from every letter of a long pasted code it would take minutes. */
const addresses = /(https?:\/\/\S+)|((?<![\w.-])[\w.-]+@[\w.-]+\.[\w-]+)/g

export function messageParts(text: string): MessagePart[] {
  const parts: MessagePart[] = []
  let end = 0
  for (const { 0: found, 1: link, index } of text.matchAll(addresses)) {
    if (index > end) parts.push({ kind: 'text', text: text.slice(end, index) })
    parts.push({ kind: link ? 'link' : 'email', text: found })
    end = index + found.length
  }
  if (end < text.length) parts.push({ kind: 'text', text: text.slice(end) })
  return parts
}

/** Whoever wrote the message chose the address: only https and this system's own files open, anything else is empty. */
export function attachmentLink(address: string): string {
  const link = httpLink(address)
  const ownFiles = [publicUrl, globalThis.location?.origin].map((origin) => `${origin}/files/`)
  return link.startsWith('https:') || ownFiles.some((start) => link.startsWith(start)) ? link : ''
}
