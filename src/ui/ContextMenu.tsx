import { Menu as Base } from '@base-ui/react/menu'
import { type MenuItems, MenuPopup } from './Menu'

interface Props {
  /** Where in the window the right click was. */
  at: { x: number; y: number }
  items: MenuItems
  onClose: () => void
}

/** The commands of a right click. It is open while it is drawn. */
export function ContextMenu({ at, items, onClose }: Props) {
  const anchor = { getBoundingClientRect: () => DOMRect.fromRect(at) }
  return (
    <Base.Root open modal={false} onOpenChange={(open) => !open && onClose()}>
      <MenuPopup anchor={anchor} items={items} align="start" />
    </Base.Root>
  )
}
