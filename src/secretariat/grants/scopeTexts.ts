import type { DelegationScopeKey } from '@/core/records/secretariat'

export const scopeTexts: Record<DelegationScopeKey, { label: string; hint: string }> = {
  calendar: { label: 'delegation.scope.calendar', hint: 'delegation.scopeDesc.calendar' },
  notes: { label: 'delegation.scope.notes', hint: 'delegation.scopeDesc.notes' },
  clients: { label: 'delegation.scope.clients', hint: 'delegation.scopeDesc.clients' },
  finance: { label: 'delegation.scope.finance', hint: 'delegation.scopeDesc.finance' },
}
