// What the guide does to the app while it plays, and what it watches there.
import { begin, change } from '../navigation/trail'
import { moveOrAsk } from '../navigation/unsavedTexts'
import type { Root } from '../root'
import type { Actions } from '../useActions'
import { isStandIn, standInFor, withDemoLead, withoutDemoLead } from './guideDemoLead'
import type { GuideFacts } from './guideGates'
import { recordOpening, recordWatched } from './guideProgress'
import type { Demonstration, GuideAction, GuideStep } from './guideStep'

export const stageHandlers = { enterStep, runAction, leaveStep, readFacts, recordOpening, recordWatched }

export type GuideStage = Actions<typeof stageHandlers>

const demonstrations: Record<Demonstration, (root: Root) => void> = {
  demoLabelOn: (root) => root.setGuideDemo((shown) => ({ ...shown, label: true })),
  demoAddressOn: (root) => root.setGuideDemo((shown) => ({ ...shown, address: true })),
  demoDuplicateOn: (root) => root.setGuideDemo((shown) => ({ ...shown, duplicate: true })),
  demoFillLead: (root) => root.setNewLead(withDemoLead),
  openQuickCapture: (root) => root.setIsQuickCaptureOpen(true),
  openPlanner: (root) => showTimeline(root, 'planner'),
  closePlanner: (root) => showTimeline(root, 'important'),
  openSalesDemo(root) {
    if (!root.latestOwnLead || root.isSalesModalOpen) return
    root.setLeadForSale(standInFor(root.latestOwnLead))
    root.setIsSalesModalOpen(true)
  },
  openCallResultDemo(root) {
    if (!root.latestOwnLead || root.isCallResultModalOpen) return
    root.setCallResultLead(standInFor(root.latestOwnLead))
    root.setIsCallResultModalOpen(true)
  },
}

function showTimeline({ latestOwnLead, setTimelineModes }: Root, mode: string): void {
  if (latestOwnLead) setTimelineModes((modes) => ({ ...modes, [latestOwnLead.id]: mode }))
}

/** Every move that could lose typed text asks first, as it does without the guide. */
function enterStep(root: Root, { nav, openFocusLead, closeFocusLead }: GuideStep): void {
  const focusId = root.latestOwnLead?.id
  const show = (leadId: string | null) =>
    moveOrAsk(root, () => root.setTrail(begin({ view: 'list', leadId, isFromRow: true })))
  if (nav === 'list') root.setTrail(change({ view: nav }))
  else if (nav && nav !== root.view) root.handleViewChange(nav)

  if (openFocusLead && focusId) {
    if (root.view !== 'list' || root.expandedLeadId !== focusId) show(focusId)
  } else if (closeFocusLead && root.expandedLeadId) show(null)
}

/** False while the element that the action is for has not been drawn yet. */
function runAction(root: Root, action: GuideAction): boolean {
  if (!isDemonstration(action)) return press(action)
  demonstrations[action](root)
  return true
}

function isDemonstration(action: GuideAction): action is Demonstration {
  return action in demonstrations
}

function press(action: string): boolean {
  const [verb, id] = action.split(':')
  const element = document.getElementById(id)
  const button = verb === 'open' ? element?.querySelector<HTMLElement>('[aria-expanded]') : element
  if (button?.ariaExpanded !== 'true') button?.click()
  return Boolean(button)
}

/** Takes back what the step has shown. A window that the person has opened himself stays. */
function leaveStep(root: Root, { timedActions = [] }: GuideStep): void {
  root.setGuideDemo({ label: false, address: false, duplicate: false })
  root.setNewLead(withoutDemoLead)
  if (isStandIn(root.leadForSale)) root.setIsSalesModalOpen(false)
  if (isStandIn(root.callResultLead)) {
    root.setIsCallResultModalOpen(false)
    root.setCallResultLead(null)
  }
  if (timedActions.some(({ action }) => action === 'openQuickCapture')) root.setIsQuickCaptureOpen(false)
}

function readFacts({ view, latestOwnLead, openedLeads, userLabels }: Root): GuideFacts {
  const focusLead = latestOwnLead ? openedLeads[latestOwnLead.id] : undefined
  return {
    view,
    focusLeadId: latestOwnLead?.id,
    counts: {
      noteSaved: focusLead?.history.length,
      meetingAdded: focusLead?.meetings.length,
      labelCreated: userLabels.length,
    },
  }
}
