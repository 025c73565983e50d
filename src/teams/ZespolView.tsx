import { ShieldAlert } from 'lucide-react'
import { czyMenadzerBiura } from '@/core/people/roles'
import { EmptyState } from '@/ui/EmptyState'
import { useText } from '@/ui/useText'
import { OfficePanel } from './panel/OfficePanel'
import type { ZespolProps } from './panel/panelProps'

/** A manager's panel of his office. */
export function ZespolView(props: ZespolProps) {
  const { t } = useText('sek.ZespolView')
  const { userOrgId, currentUserRole } = props
  if (!userOrgId || !czyMenadzerBiura(currentUserRole, userOrgId)) {
    return <EmptyState icon={ShieldAlert} title={t('panelDostepnyTylkoDlaMenadzera')} />
  }
  return <OfficePanel key={userOrgId} {...props} orgId={userOrgId} />
}
