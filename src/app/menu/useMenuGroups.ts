import { useEffect, useEffectEvent, useState } from 'react'
import { readStoredJson, writeStored } from '@/platform/deviceStore'
import { holdsEntry, type MenuGroup } from './menuEntries'

const storeKey = 'crm_menu_grupy'

/** Sent on the window with an entry's id as its detail, it opens the group that holds the entry. */
export const showInMenuEvent = 'kelvo:pokaz-w-menu'

/** Which groups of the side menu are open. The device remembers it; the current view's group is always open. */
export function useMenuGroups(groups: readonly MenuGroup[], view: string) {
  const [opened, setOpened] = useState(() => readStoredJson<Record<string, boolean>>(storeKey, {}))

  function setGroupOpen(group: MenuGroup, open: boolean) {
    if (Boolean(opened[group.id]) === open) return
    const next = { ...opened, [group.id]: open }
    setOpened(next)
    writeStored(storeKey, JSON.stringify(next))
  }

  const showEntry = useEffectEvent((event: Event) => {
    const group = event instanceof CustomEvent && groups.find((one) => holdsEntry(one, event.detail))
    if (group) setGroupOpen(group, true)
  })

  useEffect(() => {
    const listener = (event: Event) => showEntry(event)
    window.addEventListener(showInMenuEvent, listener)
    return () => window.removeEventListener(showInMenuEvent, listener)
  }, [])

  const isGroupOpen = (group: MenuGroup) => opened[group.id] === true || holdsEntry(group, view)
  return { isGroupOpen, setGroupOpen }
}
