import { Menu as Base } from '@base-ui/react/menu'
import { Check, Ellipsis } from 'lucide-react'
import type { ReactElement } from 'react'
import { classes } from './classes'
import { Dot } from './Dot'
import type { Icon } from './icon'
import { IconButton } from './IconButton'
import { floating, type Placement } from './placement'
import { useText } from './useText'

export interface MenuItem {
  label: string
  onSelect: () => unknown
  icon?: Icon
  /** The colour of a dot in the icon's place. */
  dot?: string
  hint?: string
  checked?: boolean
  danger?: boolean
  disabled?: boolean
}

/** An item that is `false` is left out. */
export type MenuItems = readonly (MenuItem | 'divider' | false)[]

interface Props extends Placement {
  /** A Button or IconButton; three dots when left out. */
  trigger?: ReactElement
  items: MenuItems
}

/** Commands that do not stand as buttons. */
export function Menu({ trigger, items, side = 'bottom', align = 'end' }: Props) {
  const { t } = useText('kit')
  return (
    <Base.Root>
      <Base.Trigger render={trigger ?? <IconButton label={t('moreActions')} icon={Ellipsis} />} />
      <MenuPopup items={items} side={side} align={align} />
    </Base.Root>
  )
}

interface PopupProps extends Placement {
  items: MenuItems
  /** What it stands at; the trigger when left out. */
  anchor?: { getBoundingClientRect: () => DOMRect }
}

export function MenuPopup({ items, ...place }: PopupProps) {
  return (
    <Base.Portal>
      <Base.Positioner {...floating} {...place}>
        <Base.Popup className="popup min-w-52 p-1">
          {items.map((item, place) =>
            item === 'divider' ? (
              <Base.Separator key={place} className="my-1 border-t first:hidden last:hidden" />
            ) : (
              item && <MenuRow key={place} item={item} />
            ),
          )}
        </Base.Popup>
      </Base.Positioner>
    </Base.Portal>
  )
}

function MenuRow({ item }: { item: MenuItem }) {
  const { label, onSelect, icon: Leading, dot, hint, checked, danger, disabled } = item
  return (
    <Base.Item
      {...(checked !== undefined && { role: 'menuitemcheckbox', 'aria-checked': checked })}
      disabled={disabled}
      onClick={() => onSelect()}
      className={classes('popup-row', danger && !disabled && 'text-danger-text')}
    >
      {Leading && <Leading size={16} className={danger || disabled ? '' : 'text-muted'} />}
      {dot && <Dot color={dot} className="mx-1" />}
      <span className="min-w-0 flex-1">
        {label}
        {hint && <span className="caption block">{hint}</span>}
      </span>
      {checked && <Check className="text-accent-text" />}
    </Base.Item>
  )
}
