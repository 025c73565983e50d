import { X } from 'lucide-react'
import type { ComponentProps } from 'react'
import { classes } from './classes'
import { Dot } from './Dot'
import type { Icon } from './icon'
import { solidTones, type Tone } from './tones'
import { useText } from './useText'

interface Props extends ComponentProps<'button'> {
  pressed?: boolean
  /** Its colour while pressed. */
  tone?: Tone
  icon?: Icon
  /** The colour of a dot before the text. */
  dot?: string
  count?: number
  /** Shows a cross: a press takes the chip away. */
  removable?: boolean
}

export function Chip({
  pressed,
  tone = 'accent',
  icon: Leading,
  dot,
  count,
  removable,
  className,
  children,
  ...button
}: Props) {
  const { t } = useText()
  return (
    <button
      type="button"
      aria-pressed={pressed}
      title={removable ? t('common.delete') : undefined}
      {...button}
      className={classes('chip', pressed && `border-transparent ${solidTones[tone]}`, className)}
    >
      {Leading && <Leading size={14} />}
      {dot && <Dot color={dot} />}
      {children}
      {count ? <span className={classes('num font-semibold', !pressed && 'opacity-80')}>{count}</span> : null}
      {removable && <X size={12} className="-mr-0.5" />}
    </button>
  )
}
