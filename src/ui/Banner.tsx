/*
 * Draws a coloured box with an icon, an optional title, free content, an optional action and an
 * optional close button. The tone decides the colours, the default icon and how a screen reader
 * announces the box. It keeps no open or closed state of its own.
 */
import { CircleAlert, CircleCheck, Info, TriangleAlert, X } from 'lucide-react'
import type { ReactNode } from 'react'
import { classes } from './classes'
import type { Icon } from './icon'
import { IconButton } from './IconButton'
import { softTones, type Tone } from './tones'
import { useText } from './useText'

/**
 * Partial, because tones without an entry fall back to the Info icon in Banner.
 */
const toneIcons: Partial<Record<Tone, Icon>> = { success: CircleCheck, warning: TriangleAlert, danger: CircleAlert }

interface Props {
  tone?: Tone
  /** Instead of the tone's own. */
  icon?: Icon
  title?: ReactNode
  /** Small buttons at the right. */
  action?: ReactNode
  /**
   * The cross appears only when this is given. A click just calls it, so the parent has to stop
   * rendering the banner.
   */
  onClose?: () => void
  className?: string
  children?: ReactNode
}

/** A lasting state, told inside the page. */
export function Banner({ tone = 'info', icon, title, action, onClose, className, children }: Props) {
  const { t } = useText('kit')
  // The caller's icon goes first, then the tone's, then Info: danger alone gives CircleAlert,
  // neutral gives Info.
  const Picture = icon ?? toneIcons[tone] ?? Info

  // The alert role makes screen readers speak up at once, so only danger gets it; status waits for
  // a pause.
  return (
    <div
      role={tone === 'danger' ? 'alert' : 'status'}
      className={classes('flex items-start gap-2.25 rounded-md px-3 py-2.25 text-sm', softTones[tone], className)}
    >
      <Picture size={16} className="mt-px" />
      <div className="flex min-w-0 flex-1 flex-wrap items-start gap-x-3 gap-y-2">
        <div className="min-w-0 flex-1 basis-56 wrap-break-word">
          {title && <p className="font-semibold">{title}</p>}
          {children}
        </div>
        {action && <div className="flex flex-wrap items-center gap-2 not-touch:-my-1.25">{action}</div>}
      </div>
      {onClose && (
        <IconButton
          label={t('close')}
          icon={X}
          size="sm"
          onClick={onClose}
          className="-my-1.25 -mr-2 text-inherit hover:bg-current/10 touch:-my-3.25"
        />
      )}
    </div>
  )
}
