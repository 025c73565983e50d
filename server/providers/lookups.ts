// The services that only answer questions: company registry, web search, addresses on the map.
import Bir from 'bir1'
import { httpLink } from '@/core/texts/links'
import type { Settings } from '../settings'
import { askOutside, notConfigured, timeoutMs } from './askOutside'
import { type CompanyRegistry, type Geocoder, ProviderFailure, type WebSearch } from './contract'

function withQuery(address: string, query: Record<string, string | undefined>): URL {
  const url = new URL(address)
  for (const [name, value] of Object.entries(query)) if (value) url.searchParams.set(name, value)
  return url
}

interface RegistryRecord {
  Nazwa?: string
  Ulica?: string
  NrNieruchomosci?: string
  NrLokalu?: string
  KodPocztowy?: string
  Miejscowosc?: string
}

const notFound = '4'

/** The register of the statistics office. */
export function companyRegistry({ REGISTRY_KEY: key }: Settings): CompanyRegistry {
  if (!key) return { byTaxNumber: notConfigured }
  return {
    async byTaxNumber(nip) {
      // The number goes into the request as it stands.
      if (!/^\d{10}$/.test(nip)) return null
      // A session lasts an hour and isn't renewed, so each question has its own.
      const answer = await withinTime(new Bir({ key }).search({ nip })).catch((error: unknown) => {
        if ((error as { response?: { ErrorCode?: string } }).response?.ErrorCode === notFound) return null
        throw new ProviderFailure('registry: no readable answer')
      })
      const found: RegistryRecord | null = Array.isArray(answer) ? answer[0] : answer
      if (!found?.Nazwa) return null
      return {
        nazwa: found.Nazwa,
        ulica: found.Ulica ?? '',
        nrDomu: [found.NrNieruchomosci, found.NrLokalu].filter(Boolean).join('/'),
        kodPocztowy: found.KodPocztowy ?? '',
        miasto: found.Miejscowosc ?? '',
      }
    },
  }
}

async function withinTime<Result>(work: Promise<Result>): Promise<Result> {
  const end = AbortSignal.timeout(timeoutMs)
  const ending = new Promise<never>((_, reject) => end.addEventListener('abort', () => reject(end.reason)))
  return Promise.race([work, ending])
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
