import { BriefcaseBusiness, SearchX } from 'lucide-react'
import { EmptyState } from '@/ui/EmptyState'
import { LoadFailed } from '@/ui/LoadFailed'
import { Skeleton } from '@/ui/Skeleton'
import { useText } from '@/ui/useText'

export interface Loading {
  isLoading: boolean
  hasFailed: boolean
}

/** What stands in place of the clients. */
export function NoClients({ isLoading, hasFailed, isFiltered }: Loading & { isFiltered: boolean }) {
  const { t } = useText()
  if (hasFailed) return <LoadFailed title={t('sek.NoLeads.listaNieWczytana')} onRetry={() => location.reload()} />
  if (isLoading) return <Skeleton avatar lines={10} className="p-5" />
  return isFiltered ? (
    <EmptyState
      icon={SearchX}
      title={t('sek.PortfolioView.nicNiePasuje')}
      text={t('sek.PortfolioView.nicNiePasujeOpis')}
    />
  ) : (
    <EmptyState icon={BriefcaseBusiness} title={t('sek.PortfolioView.pusto')} text={t('sek.PortfolioView.pustoOpis')} />
  )
}
