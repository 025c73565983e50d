/*
 * Draws one row of the lead list, with a possible risk notice and duplicate alert above the
 * client's line and the opened card beneath it. It first works out the standing of the lead
 * (overdue, anniversary, risk, labels), then turns that into colours passed down as CSS variables,
 * and hands the same results to the line so that they are not worked out twice. When the card goes
 * away, a ref cleanup passes the focus back to the row.
 */
import { Coins, Target, TriangleAlert, VolumeX } from 'lucide-react'
import { type CSSProperties, memo, type ReactNode } from 'react'
import { getLeadRiskFlags } from './leadRisk'
import { policyAnniversaryWindow } from '@/core/policies/policyAnniversary'
import type { LoadedLead } from '@/core/records/lead'
import { classes } from '@/ui/classes'
import type { Icon } from '@/ui/icon'
import { statusTint } from '@/ui/StatusBadge'
import { useText } from '@/ui/useText'
import { listAnchors } from '../guideAnchors'
import { DuplicateAlert } from './DuplicateAlert'
import { sampleDuplicate } from './guideSamples'
import { meetingStanding } from './meetingStanding'
import { PasekKlienta } from './PasekKlienta'
import { RowNotice } from './RowNotice'
import type { RowActions, RowSetting } from './rowTypes'
import './leadRow.css'

/**
 * Risk flags carry an emoji as their icon; one that is not listed here is drawn as a warning
 * triangle.
 */
const riskIcons: Record<string, Icon | undefined> = { '🔇': VolumeX, '💰': Coins, '🎯': Target }

interface Props {
  lead: LoadedLead
  /** Another lead with the same number. */
  duplicate?: LoadedLead
  isSelected: boolean
  /** The guide points at this row. */
  isAnchor: boolean
  setting: RowSetting
  actions: RowActions
  now: Date
  /** Given to the opened row alone. */
  card?: ReactNode
}

/** Memoised, because the windowed list makes its rows anew at every scroll. */
export const LeadListRow = memo(function LeadListRow(props: Props) {
  // The memo compares props by identity, so it helps only while the parent passes the same
  // `setting`, `actions` and `now`. A fresh Date draws the row again.
  const { lead, duplicate, isSelected, isAnchor, setting, actions, now, card } = props
  const { t } = useText()
  // Only undefined means closed. A card of null still counts as open and gets the ring and the
  // margin.
  const isOpen = card !== undefined
  const { nextMeeting, isLeadOverdue } = meetingStanding(lead, setting, now)
  const isAnniversary = !lead.deleted && policyAnniversaryWindow(lead, now).isWindow
  // Only an explicit false turns the alerts off; a preference never set leaves them on. Of several
  // flags the first alone is shown.
  const risk = setting.rowPreferences.showRiskAlerts === false ? undefined : getLeadRiskFlags(lead, t, now).at(0)
  // Keeps the order of the lead's own ids and drops those without a matching label. With ids b, x,
  // a and the labels a and b, the result is b, a, and b gives the edge its colour.
  const labels = (lead.labelIds ?? []).flatMap((labelId) => setting.labels.filter(({ id }) => id === labelId))
  // The label's colour gives way on overdue and deleted rows.
  const edge = isLeadOverdue || lead.deleted ? undefined : labels.at(0)?.color
  // The cast is needed because the React style type does not know custom properties.
  const colors = { '--tint': tintOf(lead, isAnniversary, isLeadOverdue), '--edge': edge } as CSSProperties

  return (
    <div className={isOpen ? 'mx-3 mt-2 mb-3 rounded-lg shadow-open ring-2 ring-accent narrow:mx-1.5' : undefined}>
      <div
        style={colors}
        data-labelled={edge && ''}
        className={classes('lead-ground border-b', isOpen && 'rounded-t-lg', lead.deleted && 'border-dashed grayscale')}
      >
        {risk && (
          <RowNotice
            id={isAnchor ? listAnchors.risk : undefined}
            icon={riskIcons[risk.icon] ?? TriangleAlert}
            isGrave={risk.level === 'critical'}
            title={risk.detail}
          >
            {risk.label}
          </RowNotice>
        )}
        {/* A hidden number cannot be compared. */}
        {duplicate && !lead.deleted && !lead.isMaskedByRodo && (
          <DuplicateAlert
            id={isAnchor ? listAnchors.duplicate : undefined}
            duplicate={duplicate}
            onCompare={() => actions.handleCompareDuplicate(lead.phone)}
            onMute={
              setting.mayEdit && duplicate !== sampleDuplicate
                ? () => actions.handleMuteDuplicate(lead, duplicate)
                : undefined
            }
          />
        )}
        <PasekKlienta
          row={{ lead, labels, nextMeeting, isLeadOverdue, isAnniversary, isOpen, isSelected, isAnchor, now }}
          setting={setting}
          actions={actions}
        />
      </div>
      {isOpen && <div ref={returnsFocusToRow}>{card}</div>}
    </div>
  )
})

/**
 * When a card closes with the focus in it, the keyboard goes on from its row and not from the top of the page. The list
 * brings the row into sight, at the same place each time.
 */
function returnsFocusToRow(card: HTMLDivElement) {
  // React runs this as the ref's cleanup when the card is taken away. The outer function is
  // defined at module level, so it stays the same between renders and the cleanup does not run on
  // an ordinary redraw.
  return () => {
    const row = card.parentElement?.querySelector<HTMLElement>('.lead-row')
    if (card.contains(document.activeElement)) row?.focus({ preventScroll: true })
  }
}

/**
 * The order sets the priority: deleted, anniversary, overdue, then status. A lead that is both
 * overdue and in its anniversary window gets the anniversary tint.
 */
function tintOf(lead: LoadedLead, isAnniversary: boolean, isOverdue: boolean): string | undefined {
  if (lead.deleted) return 'var(--color-fill)'
  if (isAnniversary) return 'var(--color-anniversary-row)'
  return isOverdue ? 'var(--color-overdue-row)' : statusTint(lead.status)
}
