import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react'
import type { LoadedLead } from '@/core/records/lead'
import { useIsNarrow } from '@/ui/Area'
import { WindowedList, type WindowedListHandle } from '@/ui/WindowedList'
import { leadSearch } from './leadSearch'
import { LeadListRow } from './LeadListRow'
import type { RowActions, RowSetting } from './rowTypes'

const oneLine = { rowHeight: 48, underBar: true }
const twoLines = { rowHeight: 85, underBar: false }

interface Props {
  leads: readonly LoadedLead[]
  searchTerm: string
  selected: ReadonlySet<string>
  duplicateOf: (leadId: string) => LoadedLead | undefined
  /** Its whole record, once that has come. */
  openedLead: LoadedLead | undefined
  card: ReactNode
  /** Whenever it changes, the opened row is brought into sight. */
  cardScrollKey: number
  guideAnchorLeadId: string | undefined
  setting: RowSetting
  actions: RowActions
  now: Date
}

/** On a phone the search scrolls away with the list, so it waits until nothing more is typed. */
const typedMs = 600

const idOf = (lead: LoadedLead) => lead.id

export function LeadRows(props: Props) {
  const {
    leads,
    searchTerm,
    selected,
    duplicateOf,
    openedLead,
    card,
    cardScrollKey,
    guideAnchorLeadId,
    setting,
    actions,
    now,
  } = props
  const list = useRef<WindowedListHandle>(null)
  const sizes = useIsNarrow() ? twoLines : oneLine
  const openId = openedLead && leads.some(({ id }) => id === openedLead.id) ? openedLead.id : null

  const shown = useRef<string | null>(null)
  useEffect(() => {
    const opening = openId && `${openId} ${cardScrollKey}`
    // A list that has waited behind another view stands as it was left.
    if (opening === shown.current) return
    // A frame later, when the card that was open before has given its room back.
    const frame = requestAnimationFrame(() => {
      shown.current = opening
      if (openId) list.current?.scrollToKey(openId)
    })
    return () => cancelAnimationFrame(frame)
  }, [openId, cardScrollKey])

  const searched = useRef(searchTerm)
  const showFound = useEffectEvent(() => {
    // What was found at the top is in sight already.
    const isInSight = leads.length < 2 || leads[0].id !== openId || leadSearch(searchTerm)(leads[0])
    if (!isInSight) list.current?.scrollToKey(leads[1].id)
  })
  useEffect(() => {
    if (searchTerm === searched.current) return
    searched.current = searchTerm
    const timer = searchTerm.trim() ? setTimeout(() => showFound(), typedMs) : undefined
    return () => clearTimeout(timer)
  }, [searchTerm])

  return (
    <WindowedList ref={list} items={leads} itemKey={idOf} keepKey={openId} {...sizes}>
      {(lead) => (
        <LeadListRow
          lead={lead.id === openedLead?.id ? openedLead : lead}
          card={lead.id === openId ? card : undefined}
          duplicate={duplicateOf(lead.id)}
          isSelected={selected.has(lead.id)}
          isAnchor={lead.id === guideAnchorLeadId}
          setting={setting}
          actions={actions}
          now={now}
        />
      )}
    </WindowedList>
  )
}
