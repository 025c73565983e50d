import { httpLink } from '@/core/texts/links'
import type { WebSearch } from '../../../providers/contract'

export type FoundPage = Awaited<ReturnType<WebSearch['search']>>[number]

/** Each page once, and only those with a web address. One query at a time: search services limit the rate. */
export async function searchWeb(service: WebSearch, queries: readonly string[], count: number): Promise<FoundPage[]> {
  const pages = new Map<string, FoundPage>()
  for (const query of queries) {
    for (const page of await service.search(query, count)) {
      const url = httpLink(page.url)
      if (url && !pages.has(url)) pages.set(url, { ...page, url })
    }
  }
  return [...pages.values()]
}
