import { EyeOff } from 'lucide-react'
import type { ReactNode } from 'react'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { IconButton } from '@/ui/IconButton'
import { softTones, type Tone } from '@/ui/tones'
import type { useSessionHide } from '@/ui/useSessionHide'
import { useText } from '@/ui/useText'
import { firstClickOnly } from '../firstClickOnly'

interface Props {
  tone: Tone
  /** What kind of matter it is. */
  label: string
  /** How many more wait behind it. */
  further: number
  /** A second word about it, such as how soon it is wanted. */
  extra?: string
  title: string
  text: string
  folding: ReturnType<typeof useSessionHide>
  /** The line that is left of the folded bar. */
  folded: string
  /** Its answers. */
  children: ReactNode
}

/** One waiting matter, above every screen. Folded, it is a line that says how many wait. */
export function MatterBar({ tone, label, further, extra, title, text, folding, folded, children }: Props) {
  const { t } = useText('sek.MatterBar')

  if (folding.ukryty) {
    return (
      <section aria-label={label} className="flex flex-none items-center gap-2 border-b bg-fill px-3 @2xl/area:px-5">
        <p className="caption min-w-0 flex-1 truncate py-1">
          {folded} {t('schowaneNaTeraz')}
        </p>
        <Button variant="ghost" size="sm" onClick={folding.pokaz}>
          {t('pokaz')}
        </Button>
      </section>
    )
  }

  return (
    <section
      {...firstClickOnly}
      aria-label={label}
      className={classes(
        'flex min-h-12.5 flex-none flex-wrap items-center gap-x-3 gap-y-1.5 border-b px-3 py-1.5 @2xl/area:px-5',
        softTones[tone],
      )}
    >
      <div className="min-w-0 flex-1 basis-64">
        <p className="flex min-w-0 items-center gap-1.5">
          <Badge solid tone={tone}>
            {label}
            {further > 0 && ` +${further}`}
          </Badge>
          {extra && <span className="flex-none text-2xs font-semibold">{extra}</span>}
          <b className="truncate text-sm font-semibold" title={title}>
            {title}
          </b>
        </p>
        <p className="truncate text-xs">{text}</p>
      </div>
      <div className="ml-auto flex items-center gap-1.5">
        {children}
        <IconButton label={t('schowaj')} icon={EyeOff} className="text-inherit" onClick={folding.ukryj} />
      </div>
    </section>
  )
}
