// Each value here walks every lead. They are memoised by hand: a key pressed anywhere must never redo one of them.
import { useMemo } from 'react'
import { isLentTo, isOwnLead } from '@/core/leads/leadAccess'
import { isCountedClient, isSampleLead, statusSprzedana } from '@/core/leads/leadVocabulary'
import { isHiddenFromManager } from '@/core/leads/maskLead'
import type { Stored } from '@/core/database/documents'
import type { FormerSales, LoadedLead } from '@/core/records/lead'
import { withFormerSales } from '@/reports/statistics'
import type { FullLeads } from '../listeners/leadCache'
import { isInView, maskFor, type Viewpoint } from './leadsInView'

const pipelineStatuses = ['W obsłudze', 'Kontakt', 'Umówiony', statusSprzedana]

interface Sources extends Viewpoint {
  leads: LoadedLead[]
  trashLeads: LoadedLead[]
  formerSales: readonly Stored<FormerSales>[]
  fullLeads: FullLeads
  isProtected: boolean
}

export function useDerivedLeads(sources: Sources) {
  const {
    leads,
    trashLeads,
    formerSales,
    fullLeads,
    isProtected,
    email,
    orgId,
    isAdmin,
    isActuallyAdminMode,
    selectedAgentFilter,
    actingAs,
    colleagues,
  } = sources

  const maskLead = useMemo(
    () =>
      maskFor(
        { email, orgId, isAdmin, isActuallyAdminMode, selectedAgentFilter: 'all', actingAs, colleagues },
        isProtected,
      ),
    [email, orgId, isAdmin, isActuallyAdminMode, actingAs, colleagues, isProtected],
  )

  const currentLeads = useMemo(() => {
    const viewpoint = { email, orgId, isAdmin, isActuallyAdminMode, selectedAgentFilter, actingAs, colleagues }
    return leads
      .concat(trashLeads)
      .filter((lead) => isInView(lead, viewpoint))
      .map(maskLead)
  }, [
    leads,
    trashLeads,
    maskLead,
    email,
    orgId,
    isAdmin,
    isActuallyAdminMode,
    selectedAgentFilter,
    actingAs,
    colleagues,
  ])

  const openedLeads = useMemo(() => {
    const found = Object.values(fullLeads).filter((lead) => lead !== null)
    return Object.fromEntries(found.map((lead) => [lead.id, maskLead(lead)]))
  }, [fullLeads, maskLead])

  const ownLeads = useMemo(() => leads.filter((lead) => isOwnLead(lead, { email })), [leads, email])

  const phoneBookLeads = useMemo(
    () => (isAdmin && isProtected ? leads.filter((lead) => !isHiddenFromManager(lead, { email })) : leads),
    [leads, isAdmin, isProtected, email],
  )

  return {
    /** What the screens show: masked for a manager, and followed by the trash while that is open. */
    currentLeads,
    /** All whose purchases may be the sales of whoever is in view. Only figures of sales ask it. */
    buyers: useMemo(() => withFormerSales(leads, formerSales), [leads, formerSales]),
    /** Whole records by id, masked alike: the open card's and those opened before it. */
    openedLeads,
    maskLead,
    ownLeads,
    /** What may go to the phone: never a name and number that the mask hides, whichever view is on. */
    phoneBookLeads,
    latestOwnLead: useMemo(() => ownLeads.find((lead) => !isSampleLead(lead)) ?? null, [ownLeads]),
    supportRequestCount: useMemo(() => leads.filter((lead) => isLentTo(lead, { email })).length, [leads, email]),
    getPipelineData: useMemo(() => pipelineOf(currentLeads), [currentLeads]),
  }
}

function pipelineOf(leads: readonly LoadedLead[]) {
  const counts = pipelineStatuses.map(
    (status) => leads.filter((lead) => lead.status === status && isCountedClient(lead)).length,
  )
  const largest = Math.max(...counts, 1)
  return pipelineStatuses.map((status, place) => ({
    status,
    count: counts[place],
    percent: (counts[place] / largest) * 100,
  }))
}
