import { Banner } from '@/ui/Banner'
import { useText } from '@/ui/useText'

/** Why a director's structure cannot be shown. */
export function StructureFault({ blad }: { blad: string }) {
  const { t } = useText('strukturaDyrektor')
  return <Banner tone="warning">{blad === 'brak' ? t('brakStruktury') : t('bladStruktury')}</Banner>
}
