/*
 * Gives a lead's row a tag button that opens a popover for ticking, deleting and creating labels.
 * The row starts with a bare button, and the popover takes its place at the first press. Inside,
 * the ticks are read from the lead and changes go out through the actions, so a tick moves once a
 * changed lead comes back as a prop.
 */
import { Plus, Tag, Trash2 } from 'lucide-react'
import { useState } from 'react'
import type { Lead } from '@/core/records/lead'
import type { LeadLabel } from '@/core/records/user'
import { IconButton } from '@/ui/IconButton'
import { Popover } from '@/ui/Popover'
import { useText } from '@/ui/useText'
import { NewLabelForm } from './NewLabelForm'
import type { LabelActions } from './rowTypes'
import { TickRow } from './TickRow'

interface Props {
  lead: Lead
  labels: readonly LeadLabel[]
  actions: LabelActions
  anchorId?: string
}

/**
 * The first press takes `isOpen` from null to true, so the popover is mounted already open. From
 * then on it switches between true and false, and the popover stays in place.
 */
export function LeadLabelsMenu({ lead, labels, actions, anchorId }: Props) {
  const { t } = useText('labels')
  // Null until the first press: a popover in every row would cost more than the rest of the row.
  const [isOpen, setIsOpen] = useState<boolean | null>(null)
  // Shared by the bare button and the popover's trigger, so the swap does not change the look. The
  // wrapper takes `anchorId` itself and the button a derived one: `x` gives `x-btn`, and no anchor
  // gives no id.
  const button = {
    id: anchorId && `${anchorId}-btn`,
    size: 'sm',
    idle: true,
    icon: Tag,
    label: t('labels'),
    className: 'touch:h-10',
  } as const

  return (
    <span id={anchorId} className="flex [grid-area:tag]">
      {isOpen === null ? (
        <IconButton {...button} aria-haspopup="dialog" aria-expanded={false} onClick={() => setIsOpen(true)} />
      ) : (
        <Popover
          flush
          title={t('clientLabels')}
          trigger={<IconButton {...button} />}
          open={isOpen}
          onOpenChange={setIsOpen}
          className="w-68"
        >
          <LabelChoices lead={lead} labels={labels} actions={actions} />
        </Popover>
      )}
    </span>
  )
}

/**
 * Ticking passes the lead's id and the label's, while deleting passes the label's alone, since it
 * concerns the label itself and not its place on this lead. The creation form replaces the button
 * that opened it and also hides the hint about having no labels.
 */
function LabelChoices({ lead, labels, actions }: Props) {
  const { t } = useText('labels')
  const [isCreating, setIsCreating] = useState(false)

  return (
    <>
      {labels.length === 0 && !isCreating && <p className="caption px-2.25 pb-2">{t('noLabels')}</p>}
      <div className="max-h-56 overflow-y-auto">
        {labels.map(({ id, name, color }) => (
          <div key={id} className="flex items-center">
            <TickRow
              label={name}
              dot={{ color }}
              checked={!!lead.labelIds?.includes(id)}
              onToggle={() => actions.handleToggleLeadLabel(lead.id, id)}
            />
            <IconButton
              size="sm"
              idle
              icon={Trash2}
              label={t('deleteLabel')}
              onClick={() => actions.handleDeleteLabel(id)}
            />
          </div>
        ))}
      </div>
      <hr className="my-1" />
      {isCreating ? (
        <NewLabelForm onCreate={actions.handleSaveLabel} onClose={() => setIsCreating(false)} />
      ) : (
        <button type="button" className="popup-row" onClick={() => setIsCreating(true)}>
          <Plus className="text-muted" />
          {t('newLabel')}
        </button>
      )}
    </>
  )
}
