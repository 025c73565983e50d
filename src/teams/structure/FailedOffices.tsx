/*
 * Names the offices listed in bledneBiura in one warning banner, joined by commas, and renders
 * nothing while that list is empty.
 */
import type { WynikiStruktury } from '@/reports/structure/useWynikiStruktury'
import { Banner } from '@/ui/Banner'
import { useText } from '@/ui/useText'

export function FailedOffices({ S }: { S: Pick<WynikiStruktury, 'bledneBiura' | 'nazwaBiura'> }) {
  const { t } = useText('strukturaDyrektor')
  if (S.bledneBiura.length === 0) return null
  return <Banner tone="warning">{t('bledneBiura', { biura: S.bledneBiura.map(S.nazwaBiura).join(', ') })}</Banner>
}
