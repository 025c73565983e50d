import { httpLink } from '@/core/texts/links'

const mostCandidates = 5

const fileNameOf = (address: string) => new URL(address).pathname.split('/').at(-1)?.toLowerCase() ?? ''

/** Without years, numbers and signs, two editions of one document have the same name. */
const stemOf = (address: string) => fileNameOf(address).replace(/[^\p{L}]+/gu, '')

/** Other editions of the same document to which a page links. */
export function findEditions(html: string, pageAddress: string, known: string): string[] {
  const links = [...html.matchAll(/href\s*=\s*["']([^"']+)["']/gi)].map(([, href]) => {
    const plain = href.replaceAll('&amp;', '&')
    return URL.canParse(plain, pageAddress) ? httpLink(new URL(plain, pageAddress)) : ''
  })
  const wanted = stemOf(known)
  return [...new Set(links)]
    .filter((link) => link && link !== known && stemOf(link) === wanted)
    .slice(0, mostCandidates)
}
