/*
 * Fixes the people, insurers and labels on which the sample office is built. A key of `staff`
 * serves as the person's handle in code and as the first part of the e-mail address, and
 * `createLogins` adds the account's details to each entry. The shares add up to 100.
 */
import type { LeadLabel, Role } from '@/core/records/user'

export const demoOrgId = 'biuro-lipowa'

/** The people of the sample office by the first part of their address. `share` is their percentage of the clients. */
export const staff = {
  owner: { name: 'Robert Kalinowski', role: 'Administrator Systemu', phone: '+48600100201', share: 10 },
  manager: { name: 'Marta Zielińska', role: 'Manager Zespołu', phone: '+48600100202', share: 12 },
  agent: { name: 'Joanna Malinowska', role: 'Doradca', phone: '+48600100203', share: 40 },
  agent2: { name: 'Piotr Wrona', role: 'Doradca', phone: '+48600100204', share: 20 },
  agent3: { name: 'Karolina Sadowska', role: 'Doradca', phone: '+48600100205', share: 13 },
  assistant: { name: 'Ewa Bielak', role: 'Doradca', phone: '+48600100206', share: 0 },
  director: { name: 'Andrzej Górecki', role: 'Manager Zespołu', phone: '+48600100207', share: 3 },
  admin: { name: 'Michał Lipski', role: 'Administrator Biura', phone: '+48600100208', share: 2 },
} satisfies Record<string, { name: string; role: Role; phone: string; share: number }>

/**
 * `inventPolicy` draws from these when a product names no insurer, and `iddOf` lists them for each
 * adviser.
 */
export const officeInsurers = ['PZU', 'Warta', 'Allianz', 'Ergo Hestia', 'Generali', 'Compensa', 'Uniqa']

export type StaffKey = keyof typeof staff
/**
 * A person counts as complete only with an account, hence the `uid` and `email` on top of the
 * fixed data.
 */
export type DemoPerson = (typeof staff)[StaffKey] & { uid: string; email: string }
export type DemoPeople = Record<StaffKey, DemoPerson>

/** Everybody starts with the same labels. */
export const demoLabels = [
  { id: 'flota', name: 'Flota', color: '#06b6d4' },
  { id: 'nowy-dom', name: 'Nowy dom', color: '#f59e0b' },
  { id: 'rodzina', name: 'Rodzina', color: '#ec4899' },
  { id: 'vip', name: 'VIP', color: '#8b5cf6' },
] as const satisfies LeadLabel[]
