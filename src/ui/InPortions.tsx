import { type ReactNode, useState } from 'react'
import { Button } from './Button'
import { useText } from './useText'

interface Props<Item> {
  items: readonly Item[]
  portion?: number
  /** Gives a keyed `<li>`. */
  children: (item: Item) => ReactNode
}

/** Fills a list of cards that is mostly short, but may hold thousands: the next portion is drawn on request. */
export function InPortions<Item>({ items, portion = 24, children }: Props<Item>) {
  const { t } = useText('kit')
  const [shown, setShown] = useState(portion)
  const left = items.length - shown

  return (
    <>
      {items.slice(0, shown).map((item) => children(item))}
      {left > 0 && (
        <li className="col-span-full flex flex-none items-center justify-center">
          <Button onClick={() => setShown(shown + portion)}>{t('showMoreOf', { left })}</Button>
        </li>
      )}
    </>
  )
}
