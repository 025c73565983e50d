import type { KeyboardEvent, MouseEvent } from 'react'
import { translate } from '@/core/texts/text'

/** A click on the row itself: not on a control in it, nor in a menu or window that such a control opened. */
function isRowClick({ currentTarget: row, target }: MouseEvent): boolean {
  if (!(target instanceof Element) || !row.contains(target)) return false
  const control = target.closest('a, button, input, label, textarea')
  return !control || !row.contains(control)
}

/** The attributes of a row that opens by click, Enter or space while its own controls keep working, and says so. */
export function pressableRow(onPress: (() => void) | undefined, isOpen = false) {
  if (!onPress) return {}
  return { ...pressable(onPress), 'aria-description': translate(isOpen ? 'kit.rowCloses' : 'kit.rowOpens') }
}

/** The same without a word, for what has a description of its own. */
export function pressable(onPress: () => void) {
  return {
    tabIndex: 0,
    onClick(event: MouseEvent) {
      if (isRowClick(event)) onPress()
    },
    onKeyDown(event: KeyboardEvent) {
      if (event.target !== event.currentTarget || (event.key !== 'Enter' && event.key !== ' ')) return
      event.preventDefault()
      onPress()
    },
  }
}
