import { type Stored, where } from '@/core/database/documents'
import { czyOchronaDanych, isHiddenFromManager, maskLeadForManager } from '@/core/leads/maskLead'
import {
  claimsCollection,
  directorViewsCollection,
  leadIndexCollection,
  leadsCollection,
  organizationPath,
} from '@/core/database/paths'
import type { Lead, LeadIndexRecord } from '@/core/records/lead'
import type { Organization } from '@/core/records/organization'
import type { Documents } from '../../../database/contract'
import { inPages } from '../../../database/inPages'

/** Whoever takes the office's copy home. */
export interface Reader {
  uid: string
  email: string
}

export interface HiddenClients {
  /** Whether the files of this client or claim stay out. */
  hasFilesOf(recordId: string): boolean
  /** Null where the record stays out. */
  shown(collection: string, record: object): object | null
}

/** The clients that the office's protection hides from this manager: their records are masked as on his screens. */
export async function hiddenClients(documents: Documents, orgId: string, reader: Reader): Promise<HiddenClients> {
  const office = await documents.find<Organization>(organizationPath(orgId))
  if (!czyOchronaDanych(office)) return { hasFilesOf: () => false, shown: (_collection, record) => record }

  const ofOffice = where('orgId', '==', orgId)
  const hidden = new Set<string>()
  for await (const lead of inPages<LeadIndexRecord>(documents, [leadIndexCollection], ofOffice))
    if (isHiddenFromManager(lead, reader)) hidden.add(lead.id)
  const claims = new Set(await documents.ids([claimsCollection], [ofOffice, where('leadId', 'in', [...hidden])]))

  return {
    hasFilesOf: (id) => hidden.has(id) || claims.has(id),
    shown(collection, record) {
      if (collection === leadsCollection) return maskLeadForManager(record as Stored<Lead>, reader, true, office)
      // They tell who has looked, and nothing of the client.
      if (collection === directorViewsCollection) return record
      return clientsNamedBy(record).some((id) => hidden.has(id)) ? null : record
    },
  }
}

interface NamesClients {
  leadId?: string
  /** Of a referral: whom the office knew before. */
  znanyLeadId?: string
  leadIds?: string[]
}

const clientsNamedBy = ({ leadId = '', znanyLeadId = '', leadIds }: NamesClients) => [
  leadId,
  znanyLeadId,
  ...(Array.isArray(leadIds) ? leadIds : []),
]
