import type { Stored } from '@/core/database/documents'
import { leadDisplayName } from '@/core/leads/leadNames'
import type { ProsbaKlienta } from '@/core/records/clientPanel'
import type { Lead, LeadFields } from '@/core/records/lead'
import type { StoredRequest } from '../../../clientPanel/panelRecords'

/** A request as screens show it, with what is on the client's card now. */
export function withClient(
  { orgId: _office, agentUid: _agent, ...request }: Stored<StoredRequest>,
  lead: (LeadFields & Pick<Lead, 'id'>) | undefined,
): ProsbaKlienta {
  return {
    ...request,
    klient: {
      nazwa: lead ? leadDisplayName(lead) : '',
      telefon: lead?.phone ?? '',
      agentEmail: lead?.agentEmail ?? '',
    },
  }
}
