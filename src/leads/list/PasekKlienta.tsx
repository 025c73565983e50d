/*
 * Lays out a lead's line as a grid of a tick, pin, labels, avatar, name, status, next step,
 * origin, phone and end controls. It keeps no lead data itself: the standing comes ready in `row`,
 * what the user may do and wants to see in `setting`, and presses go out through `actions`.
 * Pressing the line toggles the card, while the buttons carry their own actions. Several parts are
 * left out by permission or preference, so the grid areas are named and do not depend on their
 * order.
 */
import { ArchiveRestore, ChevronDown, Phone, Pin } from 'lucide-react'
import { translateMask } from '@/core/leads/maskLead'
import { getSoldCategories } from '@/core/policies/policyCategories'
import { getPolicyLines } from '@/core/policies/policyLines'
import { formatPhone } from '@/core/contact/phoneNumbers'
import { withColon } from '@/core/texts/text'
import { Avatar } from '@/ui/Avatar'
import { Button } from '@/ui/Button'
import { Checkbox } from '@/ui/Checkbox'
import { classes } from '@/ui/classes'
import { IconButton } from '@/ui/IconButton'
import { pressableRow } from '@/ui/pressableRow'
import { useBusy } from '@/ui/useBusy'
import { useText } from '@/ui/useText'
import { listAnchors } from '../guideAnchors'
import { LeadSourceBadge } from '../LeadSourceBadge'
import { PolicyLineChips } from '../PolicyLineChips'
import { LeadLabelsMenu } from './LeadLabelsMenu'
import { RowName } from './RowName'
import { RowNextStep, RowStatus } from './RowProgress'
import type { RowProps } from './rowTypes'

/** A lead in one line, with its quick actions. A press anywhere else opens or closes the card. */
export function PasekKlienta({ row, setting, actions }: RowProps) {
  const { t } = useText()
  const { lead, isOpen, isSelected, isAnchor } = row
  // The number is shown unless the preference is explicitly false; one never set shows it. This
  // also governs the origin, which is left out together with the call button.
  const showsPhone = !!lead.phone && setting.rowPreferences.showPhone !== false

  // Without edit rights the pin stays visible but disabled, while the labels menu is not drawn.
  // The avatar takes the first letter after trimming, so " Anna" gives A, and a missing or blank
  // name gives a dash. Restoring uses the bulk action with a list of one id.
  return (
    <div
      role="group"
      aria-label={translateMask(lead.name)}
      {...pressableRow(() => actions.handleRowClick(lead.id), isOpen)}
      data-open={isOpen || undefined}
      className="lead-row"
    >
      <Checkbox
        aria-label={t('app.selectContacts')}
        checked={isSelected}
        onChange={() => actions.toggleLeadSelection(lead.id)}
        className="items-center self-stretch [grid-area:tick] @2xl/area:justify-start"
      />
      <IconButton
        id={isAnchor ? listAnchors.pin : undefined}
        size="sm"
        idle={!lead.isPinned}
        disabled={!setting.mayEdit}
        icon={Pin}
        label={t(lead.isPinned ? 'app.unpinContact' : 'app.pinContact')}
        onClick={() => actions.togglePin(lead)}
        className={classes(
          'justify-self-end [grid-area:pin] touch:size-10',
          lead.isPinned && 'text-accent-text [&>svg]:fill-accent/25',
        )}
      />
      {setting.mayEdit && (
        <LeadLabelsMenu
          lead={lead}
          labels={setting.labels}
          actions={actions}
          anchorId={isAnchor ? listAnchors.labels : undefined}
        />
      )}
      <Avatar
        name={lead.name?.trim().charAt(0) || '-'}
        company={lead.clientType === 'Instytucja'}
        active={isOpen}
        className="[grid-area:avatar] @max-5xl/area:hidden"
      />
      <RowName row={row} setting={setting} actions={actions} />
      <RowStatus row={row} setting={setting} />
      <RowNextStep row={row} setting={setting} />
      {showsPhone && <Origin row={row} setting={setting} />}
      {showsPhone && <CallButton row={row} actions={actions} />}
      <span className="flex items-center gap-2 [grid-area:end] narrow:self-end">
        {lead.deleted && setting.isTrash && setting.mayArchive && (
          <RestoreButton onRestore={() => actions.handleBulkRestore([lead.id])} />
        )}
        <ChevronDown className={classes('text-faint transition-transform narrow:hidden', isOpen && 'rotate-180')} />
      </span>
    </div>
  )
}

/** Where his adviser sells several kinds of policies, the client's. Otherwise, and until there is one: where he came from. */
function Origin({ row: { lead, isOpen }, setting: { rowPreferences, adviserOf } }: Omit<RowProps, 'actions'>) {
  // What is sold comes from the preferences of the lead's adviser, while `showSource` is the one
  // in the row's setting. With a and b sold and a client who has only c, the closed row shows the
  // source and the opened one the policy chips. With a single kind sold it stays with the source
  // in both.
  const sold = getSoldCategories(adviserOf(lead).rowPreferences)
  // The opened row then has the source beside the name.
  const showsPolicies = sold.length > 1 && (isOpen || getPolicyLines(lead).some(({ id }) => sold.includes(id)))
  return (
    <span className="flex max-w-40 pl-1.5 [grid-area:source] @max-5xl/area:hidden">
      {showsPolicies ? (
        <PolicyLineChips lead={lead} onlyIds={sold} />
      ) : (
        rowPreferences.showSource !== false && <LeadSourceBadge plain source={lead.source} />
      )}
    </span>
  )
}

/**
 * On narrow screens the button is a round icon, so it gets a standing background there instead of
 * one that appears on hover.
 */
const callLooks = {
  open: 'text-muted hover:bg-fill-strong narrow:bg-fill-strong',
  overdue: 'text-danger-text hover:bg-danger/14 narrow:bg-danger/14',
  usual: 'text-success-text hover:bg-success-soft narrow:bg-success-soft',
}

/**
 * An open row takes the quiet look even when the lead is overdue. The number is hidden in a small
 * area, so the accessible label repeats it. A masked lead keeps the button, but disabled.
 */
function CallButton({ row: { lead, isOpen, isLeadOverdue, isAnchor }, actions }: Omit<RowProps, 'setting'>) {
  const { t } = useText()
  return (
    <button
      type="button"
      id={isAnchor ? listAnchors.call : undefined}
      title={t('kanban.callButton')}
      aria-label={`${withColon(t('kanban.callButton'))} ${formatPhone(lead.phone)}`}
      disabled={lead.isMaskedByRodo}
      onClick={() => actions.handleInitiateCall(lead)}
      className={classes(
        'num flex h-7 touch:h-11 max-w-full items-center gap-1.5 justify-self-start rounded-md px-2 text-sm font-medium [grid-area:call]',
        'narrow:size-10 narrow:touch:size-10 narrow:justify-center narrow:self-end narrow:justify-self-center narrow:rounded-full narrow:p-0',
        'disabled:bg-transparent disabled:text-faint',
        isOpen ? callLooks.open : callLooks[isLeadOverdue ? 'overdue' : 'usual'],
      )}
    >
      <Phone size={14} className="flex-none touch:size-4.5" />
      <span className="truncate @max-3xl/area:hidden">{formatPhone(lead.phone)}</span>
    </button>
  )
}

/**
 * The action must return its promise, because `run` is given the function and `busy` drives both
 * the button's state and its wording.
 */
function RestoreButton({ onRestore }: { onRestore: () => Promise<void> }) {
  const { t } = useText('kosz')
  const [busy, run] = useBusy()
  return (
    <Button
      size="sm"
      compact
      className="narrow:size-10!"
      icon={ArchiveRestore}
      busy={busy}
      onClick={() => run(onRestore)}
    >
      {t(busy ? 'przywracam' : 'przywroc')}
    </Button>
  )
}
