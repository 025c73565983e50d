// The services that only answer questions: company registry, web search, addresses on the map.
import { httpLink } from '@/core/links'
import type { Settings } from '../settings'
import { askOutside, bearer, notConfigured } from './askOutside'
import type { Company, CompanyRegistry, Geocoder, WebSearch } from './contract'

function withQuery(address: string, query: Record<string, string | undefined>): URL {
  const url = new URL(address)
  for (const [name, value] of Object.entries(query)) if (value) url.searchParams.set(name, value)
  return url
}

export function companyRegistry({ REGISTRY_URL, REGISTRY_KEY }: Settings): CompanyRegistry {
  if (!REGISTRY_URL) return { byTaxNumber: notConfigured }
  return {
    byTaxNumber: (nip) =>
      askOutside<Company>('registry', withQuery(REGISTRY_URL, { nip }), {
        headers: bearer(REGISTRY_KEY),
        noneAt: [404],
      }),
  }
}

export function webSearch({ SEARCH_URL, SEARCH_KEY = '' }: Settings): WebSearch {
  if (!SEARCH_URL) return { search: notConfigured }
  return {
    async search(q, count) {
      type Answer = { web?: { results?: { title: string; description?: string; url: string }[] } }
      const url = withQuery(SEARCH_URL, { q, count: String(count) })
      const answer = await askOutside<Answer>('search', url, { headers: { 'x-subscription-token': SEARCH_KEY } })
      const results = answer?.web?.results?.filter((result) => httpLink(result.url)) ?? []
      return results.map(({ title, description = '', url }) => ({ title, description, url }))
    },
  }
}

export function geocoder({ GEOCODER_URL, GEOCODER_KEY }: Settings): Geocoder {
  if (!GEOCODER_URL) return { locate: notConfigured }
  return {
    async locate(q) {
      const url = withQuery(GEOCODER_URL, { q, format: 'json', limit: '1', key: GEOCODER_KEY })
      const [place] = (await askOutside<{ lat: string; lon: string }[]>('geocoder', url, { noneAt: [404] })) ?? []
      return place ? { lat: Number(place.lat), lng: Number(place.lon) } : null
    },
  }
}
