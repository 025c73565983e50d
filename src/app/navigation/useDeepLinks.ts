import { useEffect } from 'react'
import type { Root } from '../root'
import { openClientOfOffice } from '../handlers/managerPanel'
import { useActions } from '../useActions'
import { openDeepLink } from './openDeepLink'

/** A manager is told of his agents' clients, too. */
function openForReader(root: Root, type: unknown, data: Record<string, unknown>): void {
  const navigateToLead = async (leadId: string) => openClientOfOffice(root, leadId)
  openDeepLink({ ...root, navigateToLead }, type, data)
}

/** Follows the page's address and a tapped notification, each once the leads are there. */
export function useDeepLinks(root: Root): void {
  const { pendingDeepLink, setPendingDeepLink } = root
  // Some of them lead an assistant elsewhere than an adviser.
  const isReady = root.delegationsLoaded && (root.leadsLoaded || root.leads.length > 0)
  const actions = useActions(root, { openForReader })

  useEffect(() => {
    const query = new URLSearchParams(location.search)
    if (!isReady || !query.has('pushType')) return
    // A reload must not repeat it.
    history.replaceState(history.state, '', location.pathname)
    const [leadId, senderEmail, ownerUid] = ['leadId', 'senderEmail', 'ownerUid'].map((name) => query.get(name))
    actions.openForReader(query.get('pushType'), { leadId, senderEmail, ownerUid })
  }, [isReady, actions])

  useEffect(() => {
    if (!isReady || !pendingDeepLink) return
    setPendingDeepLink(null)
    actions.openForReader(pendingDeepLink.type, pendingDeepLink)
  }, [isReady, pendingDeepLink, setPendingDeepLink, actions])
}
