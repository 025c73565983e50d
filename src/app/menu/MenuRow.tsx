import type { ComponentProps, ReactNode } from 'react'
import { classes } from '@/ui/classes'
import type { Icon } from '@/ui/icon'
import { Tooltip } from '@/ui/Tooltip'

interface Props extends ComponentProps<'button'> {
  icon: Icon
  /** The tooltip and the spoken name of the folded row. */
  label: string
  folded: boolean
  /** Stands at the icon's corner. */
  mark?: ReactNode
}

/** One line of the side menu: the icon and the children, or the icon alone while the menu is folded. */
export function MenuRow({ icon: Picture, label, folded, mark, children, ...button }: Props) {
  return (
    <Tooltip text={folded && label} side="right">
      <button
        type="button"
        data-menu-row
        aria-label={folded ? label : undefined}
        {...button}
        className={classes(
          'group/row flex w-full items-center gap-2.75 rounded-md px-2.5 text-left font-medium text-soft -outline-offset-2 transition-colors',
          'not-aria-[current]:hover:bg-fill-strong not-aria-[current]:hover:text-text',
          'aria-[current]:bg-accent/12 aria-[current]:font-semibold aria-[current]:text-accent-text dark:aria-[current]:bg-accent/24',
          folded ? 'h-9.5 justify-center' : 'min-h-8.5 touch:min-h-11',
        )}
      >
        <span className="relative flex-none text-muted group-aria-[current]/row:text-inherit">
          <Picture size={folded ? 18 : 17} />
          {mark}
        </span>
        {!folded && children}
      </button>
    </Tooltip>
  )
}
