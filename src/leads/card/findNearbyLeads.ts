import { odczytajCzasMs } from '@/core/time/readTimes'
import type { Lead } from '@/core/records/lead'

const earthRadiusKm = 6371
const geocodingPatienceMs = 10 * 60_000

type Placed = Pick<Lead, 'lat' | 'lng'>

function isLocated<L extends Placed>(lead: L | null | undefined): lead is L & Required<Placed> {
  return Number.isFinite(lead?.lat) && Number.isFinite(lead?.lng)
}

function haversineKm(lat1: number, lng1: number, lat2: number, lng2: number): number {
  const radians = (degrees: number) => (degrees * Math.PI) / 180
  const haversine = (degrees: number) => Math.sin(radians(degrees) / 2) ** 2
  const arc = haversine(lat2 - lat1) + Math.cos(radians(lat1)) * Math.cos(radians(lat2)) * haversine(lng2 - lng1)
  return 2 * earthRadiusKm * Math.asin(Math.sqrt(arc))
}

/** The other clients around a client, nearest first: worth a visit on the same trip. */
export function findNearbyLeads<L extends Lead>(
  lead: Lead | null | undefined,
  leads: readonly L[] | null | undefined,
  maxKm = 20,
  limit = 5,
): { lead: L; distanceKm: number }[] {
  if (!isLocated(lead)) return []
  return (leads ?? [])
    .filter((other) => other.id !== lead.id && !other.deleted)
    .filter(isLocated)
    .map((other) => ({ lead: other, distanceKm: haversineKm(lead.lat, lead.lng, other.lat, other.lng) }))
    .filter(({ distanceKm }) => distanceKm <= maxKm)
    .sort((a, b) => a.distanceKm - b.distanceKm)
    .slice(0, limit)
}

/** Locating the address has failed or stalled, as opposed to being still under way. */
export function needsGeocodeRetry(lead: Lead | null | undefined, now = new Date()): boolean {
  if (!lead?.address) return false
  const { geocodeStatus, updatedAt, createdAt } = lead
  if (isLocated(lead)) return false
  if (geocodeStatus) return geocodeStatus === 'nieznaleziony'
  const changedAt = odczytajCzasMs(updatedAt || createdAt)
  return changedAt !== null && now.getTime() - changedAt > geocodingPatienceMs
}
