import { useEffect } from 'react'
import type { Root } from '../root'
import { useActions } from '../useActions'
import { openDeepLink } from './openDeepLink'

/** Follows the page's address and a tapped notification, each once the leads are there. */
export function useDeepLinks(root: Root): void {
  const { pendingDeepLink, setPendingDeepLink } = root
  // Some of them lead an assistant elsewhere than an adviser.
  const isReady = root.delegationsLoaded && (root.leadsLoaded || root.leads.length > 0)
  const actions = useActions(root, { openDeepLink })

  useEffect(() => {
    const query = new URLSearchParams(location.search)
    if (!isReady || !query.has('pushType')) return
    // A reload must not repeat it.
    history.replaceState(history.state, '', location.pathname)
    const [leadId, senderEmail, ownerUid] = ['leadId', 'senderEmail', 'ownerUid'].map((name) => query.get(name))
    actions.openDeepLink(query.get('pushType'), { leadId, senderEmail, ownerUid })
  }, [isReady, actions])

  useEffect(() => {
    if (!isReady || !pendingDeepLink) return
    setPendingDeepLink(null)
    actions.openDeepLink(pendingDeepLink.type, pendingDeepLink)
  }, [isReady, pendingDeepLink, setPendingDeepLink, actions])
}
