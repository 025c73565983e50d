import { classes } from './classes'
import type { Icon } from './icon'
import { softTones, type Tone } from './tones'

interface Props {
  icon: Icon
  tone?: Tone
  large?: boolean
  /** For the entries of a time line. */
  round?: boolean
}

/** The kind of a task, an entry or a document, as an icon on a soft ground. */
export function IconTile({ icon: Picture, tone = 'neutral', large, round }: Props) {
  return (
    <span
      className={classes(
        'grid flex-none place-items-center',
        large ? 'size-9' : 'size-6.5',
        round ? 'rounded-full' : 'rounded-md',
        softTones[tone],
      )}
    >
      <Picture size={large ? 18 : 14} />
    </span>
  )
}
