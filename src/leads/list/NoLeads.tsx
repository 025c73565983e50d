/*
 * Picks the one message or placeholder that stands where the rows would be. The checks run from
 * strongest to weakest, so a failure wins over loading, and loading over any claim that there is
 * nothing to show.
 */
import { Archive, SearchX, Users } from 'lucide-react'
import { EmptyState } from '@/ui/EmptyState'
import { LoadFailed } from '@/ui/LoadFailed'
import { Skeleton } from '@/ui/Skeleton'
import { useText } from '@/ui/useText'

interface Props {
  isTrash: boolean
  isLoading: boolean
  hasFailed: boolean
  /** There are leads, but the filters let none through. */
  isFilteredOut: boolean
}

/** What stands in place of the rows. */
export function NoLeads({ isTrash, isLoading, hasFailed, isFilteredOut }: Props) {
  const { t } = useText('sek.NoLeads')
  // Trying again reloads the whole page, not just the list.
  if (hasFailed)
    return (
      <LoadFailed title={t(isTrash ? 'archiwumNieWczytane' : 'listaNieWczytana')} onRetry={() => location.reload()} />
    )
  if (isLoading) return <Skeleton avatar lines={10} className="p-5" />
  // Comes before the archive check, so an archive emptied by filters is reported as having no
  // match and not as empty.
  if (isFilteredOut)
    return <EmptyState icon={SearchX} title={t('nikogoNieZnaleziono')} text={t('zmienWidokLubFiltry')} />
  if (isTrash) return <EmptyState icon={Archive} title={t('archiwumJestPuste')} text={t('tuTrafiajaZarchiwizowani')} />
  return <EmptyState icon={Users} title={t('nieMaJeszczeKlientow')} text={t('dodajPierwszego')} />
}
