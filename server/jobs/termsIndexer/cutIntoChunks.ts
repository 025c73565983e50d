import { createHash } from 'node:crypto'
import { normalizujTekstOwu } from '@/core/texts/foldText'
import type { FragmentOwu, KotwicaOwu, StronaPlikuOwu } from '@/core/records/terms'
import { extractKeywords, wordStarts } from '@/core/terms/termsWords'

const usualLength = 1200

/** By the words of the normalised text. */
const anchorSigns: Record<KotwicaOwu, RegExp> = {
  definitions: /definicj|oznacza|rozumie sie|w rozumieniu|uwaza sie/,
  exclusions: /wylacz|ogranicz|nie odpowiada|nie ponosi|nie (?:jest|sa) objet|nie (?:wy)?plac/,
  obligations: /obowiaz|niezwlocznie|zawiadom|zglos/,
  table: /tabel/,
  waiting_period: /karencj|okres(?:u|ie)? oczekiwania/,
  critical_illness: /zachorowan|nowotwor|zawal|udar/,
  benefits: /swiadczen|(?:wy)?plac/,
}
const mostSumsInProse = 3

function anchorsOf(text: string, norm: string): KotwicaOwu[] {
  const found = (Object.keys(anchorSigns) as KotwicaOwu[]).filter((anchor) => anchorSigns[anchor].test(norm))
  const isList = (text.match(/\d\s*(?:%|zł|PLN)/gi)?.length ?? 0) > mostSumsInProse
  return isList && !found.includes('table') ? [...found, 'table'] : found
}

/** Cuts between sentences; one that is longer than a whole piece, between words. */
function pieces(text: string): string[] {
  const sentences = text
    .split(/(?<=[.;:!?])\s+|\n+/)
    .flatMap((sentence) =>
      sentence.length <= usualLength ? [sentence] : (sentence.match(/.{1,1200}(?:\s|$)|.{1200}/gs) ?? []),
    )
  const found: string[] = []
  for (const sentence of sentences.map((part) => part.trim()).filter(Boolean)) {
    const last = found.at(-1)
    if (last !== undefined && last.length + sentence.length < usualLength)
      found[found.length - 1] = `${last} ${sentence}`
    else found.push(sentence)
  }
  return found
}

/** In the order of their ids they read as the terms do. The same text at the same place keeps its id. */
export function cutIntoChunks(pages: readonly StronaPlikuOwu[]): Map<string, FragmentOwu> {
  const counts = new Map<number, number>()
  const chunks = pages.flatMap(({ pageNumber, content }) =>
    pieces(content).map((text) => {
      const norm = normalizujTekstOwu(text)
      const place = counts.get(pageNumber) ?? 0
      counts.set(pageNumber, place + 1)
      const hash = createHash('sha256').update(text).digest('hex').slice(0, 12)
      const id = [String(pageNumber).padStart(4, '0'), String(place).padStart(4, '0'), hash].join('-')
      return [id, { text, norm, anchors: anchorsOf(text, norm), pageNumber }] as const
    }),
  )
  return new Map(chunks)
}

/** Whatever a question may be looked up by: words, numbers, and the beginnings of long words. */
export function wordsOfChunk(norm: string): string[] {
  const words = [...extractKeywords(norm), ...(norm.match(/\d+|\p{L}{3,}/gu) ?? [])]
  return [...new Set(words.flatMap((word) => [word, ...wordStarts(word)]))]
}
