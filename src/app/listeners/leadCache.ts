import { useEffect, useState } from 'react'
import { toHistoryArray } from '@/core/leads/leadHistory'
import { isSellersCopy } from '@/core/leads/marketLeads'
import { leadPath } from '@/core/database/paths'
import { type LeadFields, type LoadedLead, withLeadDefaults } from '@/core/records/lead'
import { db, listenDocument, type Stop } from '@/platform/database'

const mostKept = 20

/** By id. Null: there is no such lead, or not for this person. */
export type FullLeads = Record<string, LoadedLead | null>

/** The whole records of the leads that were opened last. Each stays live, so none is ever stale. */
export function useLeadCache(expandedLeadId: string | null) {
  const [fullLeads, setFullLeads] = useState<FullLeads>({})
  const [cache] = useState(() => leadCache(setFullLeads))

  useEffect(() => cache.stop, [cache])
  useEffect(() => cache.open(expandedLeadId), [cache, expandedLeadId])

  return { fullLeads, refreshLeadCache: cache.keep }
}

function leadCache(change: (update: (leads: FullLeads) => FullLeads) => void) {
  /** Oldest first. */
  const listeners = new Map<string, Stop>()
  let openId: string | null = null

  function listen(leadId: string): Stop {
    const store = (lead: LoadedLead | null) => change((leads) => ({ ...leads, [leadId]: lead }))
    let known: LeadFields | null | undefined
    return listenDocument<LeadFields>(
      db,
      leadPath(leadId),
      ({ record }) => {
        if (record === known) return
        known = record
        const isHis = record && !isSellersCopy(record)
        store(isHis ? withLeadDefaults({ ...record, history: toHistoryArray(record.history) }) : null)
      },
      (error) => {
        console.warn('[lazyLead] błąd:', error.code)
        listeners.delete(leadId)
        store(null)
      },
    )
  }

  function forget(leadId: string): void {
    listeners.get(leadId)?.()
    listeners.delete(leadId)
    change(({ [leadId]: _forgotten, ...others }) => others)
  }

  function keep(leadId: string): void {
    const stop = listeners.get(leadId) ?? listen(leadId)
    listeners.delete(leadId)
    listeners.set(leadId, stop)
    if (listeners.size <= mostKept) return
    const [oldest, next] = listeners.keys()
    forget(oldest === openId ? next : oldest)
  }

  return {
    keep,
    open(leadId: string | null) {
      openId = leadId
      if (leadId) keep(leadId)
    },
    stop: () => [...listeners.keys()].forEach(forget),
  }
}
