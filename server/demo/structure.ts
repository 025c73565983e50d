// The structure that the sample office belongs to, and its two smaller offices.
import type { Organization } from '@/core/records/organization'
import type { Role } from '@/core/records/user'

export const strukturaId = 'struktura-wielkopolska'
export const structureName = 'Struktura Wielkopolska'

interface OtherPerson {
  /** The first part of his address. */
  key: string
  name: string
  role: Role
  phone: string
  /** His percentage of the office's clients. */
  share: number
}

interface OtherOffice {
  orgId: string
  record: Partial<Organization> & { name: string }
  people: { manager: OtherPerson; agent: OtherPerson; assistant: OtherPerson }
  clients: number
  firstSerial: number
  /** The usual goal of one person. */
  goal: number
}

const adviser = { role: 'Doradca' } as const
const manager = { role: 'Manager Zespołu' } as const

export const otherOffices: readonly OtherOffice[] = [
  {
    orgId: 'biuro-dworcowa',
    record: { name: 'Biuro Dworcowa', companyName: 'Dworcowa Ubezpieczenia', stawkaProwizjiBiura: 18 },
    people: {
      manager: { ...manager, key: 'dworcowa', name: 'Beata Rudnicka', phone: '+48600100211', share: 20 },
      agent: { ...adviser, key: 'dworcowa2', name: 'Tomasz Olejnik', phone: '+48600100212', share: 50 },
      assistant: { ...adviser, key: 'dworcowa3', name: 'Sylwia Hanke', phone: '+48600100213', share: 30 },
    },
    clients: 36,
    firstSerial: 400_000,
    goal: 9000,
  },
  {
    orgId: 'biuro-polna',
    // Its manager and the director see whole clients.
    record: { name: 'Biuro Polna', ochronaDanychAgentow: false },
    people: {
      manager: { ...manager, key: 'polna', name: 'Jerzy Stasiak', phone: '+48600100221', share: 45 },
      agent: { ...adviser, key: 'polna2', name: 'Magda Cieplik', phone: '+48600100222', share: 35 },
      assistant: { ...adviser, key: 'polna3', name: 'Kamil Frąckowiak', phone: '+48600100223', share: 20 },
    },
    clients: 20,
    firstSerial: 500_000,
    goal: 6000,
  },
]
