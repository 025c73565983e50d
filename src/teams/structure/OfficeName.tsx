/*
 * Renders an office's name with two independent badges, one for the user's own office and one for
 * missing data; both may appear together.
 */
import { Badge } from '@/ui/Badge'
import { useText } from '@/ui/useText'

interface Props {
  nazwa: string
  wlasne: boolean
  /** Its data could not be read. */
  blad?: boolean
}

export function OfficeName({ nazwa, wlasne, blad }: Props) {
  const { t } = useText('strukturaDyrektor')
  return (
    <span className="inline-flex flex-wrap items-center gap-x-2 gap-y-1">
      <span className="font-medium">{nazwa}</span>
      {wlasne && <Badge tone="accent">{t('twojeBiuro')}</Badge>}
      {blad && <Badge tone="warning">{t('brakDanych')}</Badge>}
    </span>
  )
}
