// What the guide shows on its anchor lead while it explains a feature. None of it is stored.
import { type LoadedLead, withLeadDefaults } from '@/core/records/lead'

export const guideDemoId = '__guide_demo__'

export const sampleDuplicate = withLeadDefaults({ id: guideDemoId, name: 'Kolega z biura', status: 'Kontakt' })

export function withSampleAddress(lead: LoadedLead): LoadedLead {
  return lead.address ? lead : { ...lead, address: 'ul. Kwiatowa 12, 00-001 Warszawa' }
}
