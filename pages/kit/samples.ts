/*
 * Builds sample data once at import: a long deterministic client list, plus helpers for option
 * lists and simulated delays.
 */
import { leadStatuses } from '@/core/leads/leadVocabulary'
import type { Option } from '@/ui/option'

const firstNames = ['Paulina', 'Tomasz', 'Halina', 'Łukasz', 'Natalia', 'Zbigniew', 'Ewa']
const lastNames = ['Wilczek', 'Wiercioch', 'Brzostek', 'Żuraw', 'Gierasz', 'Tarka', 'Sobol', 'Dudziak', 'Mróz']

/**
 * Seven first names against nine last names repeat after 63 places, so rows must be told apart by
 * id. Place 1 gives 604771358 + 7919, shown as "604 779 277".
 */
export const clients = Array.from({ length: 10_000 }, (_, place) => ({
  id: `client-${place}`,
  name: `${firstNames[place % firstNames.length]} ${lastNames[place % lastNames.length]}`,
  phone: String(604_771_358 + place * 7919).replace(/\B(?=(\d{3})+$)/g, ' '),
  status: leadStatuses[place % leadStatuses.length],
}))

export function optionsOf(...labels: string[]): Option[] {
  return labels.map((label) => ({ value: label, label }))
}

/**
 * Resolves after 1.2 seconds and never rejects.
 */
export function pretendToWork(): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, 1200))
}
