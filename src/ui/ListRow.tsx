import type { ComponentProps, CSSProperties, ReactNode } from 'react'
import { classes } from './classes'
import { pressableRow } from './pressableRow'

interface Props extends Omit<ComponentProps<'div'>, 'title' | 'onClick'> {
  /** An avatar, a tile or a checkbox. */
  leading?: ReactNode
  title?: ReactNode
  /** The second line. */
  text?: ReactNode
  /** Its ground, as a CSS colour. */
  tint?: string
  /** A colour from data at its left edge. */
  edge?: string
  open?: boolean
  selected?: boolean
  onClick?: () => void
  /** What the row carries while it is open; both then share the accent frame. */
  details?: ReactNode
}

/** A row of a list. Its children follow the title; without a title they are the whole row. */
export function ListRow(props: Props) {
  const { leading, title, text, tint, edge, open, selected, onClick, details, className, style, children, ...row } =
    props
  const colors = { '--tint': selected ? 'var(--color-accent-soft)' : tint, '--edge': edge, ...style } as CSSProperties

  return (
    <div
      className={
        open ? 'm-3 rounded-lg shadow-open ring-2 ring-accent narrow:mx-1.5' : 'border-b last:not-only:border-b-0'
      }
    >
      <div
        {...row}
        {...(onClick && { role: 'group', 'aria-label': typeof title === 'string' ? title : undefined })}
        {...pressableRow(onClick, open)}
        data-open={open || undefined}
        data-selected={selected || undefined}
        data-pressable={onClick ? true : undefined}
        style={colors}
        className={classes('list-row', className)}
      >
        {leading}
        {title && (
          <div className="min-w-0 flex-1">
            <div className="truncate font-medium">{title}</div>
            {text && <div className="caption truncate">{text}</div>}
          </div>
        )}
        {children}
      </div>
      {open && details}
    </div>
  )
}
