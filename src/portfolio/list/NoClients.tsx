import { BriefcaseBusiness, SearchX } from 'lucide-react'
import type { ReactNode } from 'react'
import { EmptyState } from '@/ui/EmptyState'
import { LoadFailed } from '@/ui/LoadFailed'
import { Skeleton } from '@/ui/Skeleton'
import { useIsOnline } from '@/ui/useIsOnline'
import { useText } from '@/ui/useText'

export interface Loading {
  isLoading: boolean
  hasFailed: boolean
}

interface Props extends Loading {
  isFiltered: boolean
  /** Leads to those whom the same filter finds among the clients of the other type. */
  elsewhere: ReactNode
}

/** What stands in place of the clients. */
export function NoClients({ isLoading, hasFailed, isFiltered, elsewhere }: Props) {
  const { t } = useText()
  const isOnline = useIsOnline()
  if (hasFailed) return <LoadFailed title={t('sek.NoLeads.listaNieWczytana')} onRetry={() => location.reload()} />
  if (isLoading && isOnline) return <Skeleton avatar lines={10} className="p-5" />
  return isFiltered ? (
    <EmptyState
      icon={SearchX}
      title={t('sek.PortfolioView.nicNiePasuje')}
      text={t('sek.PortfolioView.nicNiePasujeOpis')}
      action={elsewhere}
    />
  ) : (
    <EmptyState
      icon={BriefcaseBusiness}
      title={t('sek.PortfolioView.pusto')}
      text={t('sek.PortfolioView.pustoOpis')}
      action={elsewhere}
    />
  )
}
