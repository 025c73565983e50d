import type { Stored } from '@/core/database/documents'
import { leadDisplayName } from '@/core/leads/leadNames'
import { maskPlaceholders } from '@/core/leads/maskLead'
import type { ProsbaKlienta } from '@/core/records/clientPanel'
import type { Lead, LeadFields } from '@/core/records/lead'
import { onlyFields } from '../../../access/fields'
import type { StoredRequest } from '../../../clientPanel/panelRecords'

const shownOfHidden = ['id', 'leadId', 'typ', 'pora', 'termin', 'status', 'prowadzi', 'kiedy']

/** What a manager sees of a request when its client is hidden from him. */
export function ofHiddenClient(request: ProsbaKlienta, lead: Lead): ProsbaKlienta {
  return {
    ...(onlyFields(request, shownOfHidden) as unknown as ProsbaKlienta),
    tekst: maskPlaceholders.message,
    klient: { nazwa: lead.name ?? '', telefon: '', agentEmail: lead.agentEmail ?? '' },
  }
}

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
