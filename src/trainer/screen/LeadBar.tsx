/*
 * Shows which lead the talk is linked to, with the way back to it and a button to undo the link.
 * It keeps no state: both buttons only call the parent, which does the work.
 */
import { ArrowLeft, Unlink, User } from 'lucide-react'
import type { TrainerLeadContext } from '@/core/records/trainer'
import { formatPhone } from '@/core/contact/phoneNumbers'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import { useText } from '@/ui/useText'

interface Props {
  lead: TrainerLeadContext
  /**
   * At zero the line about included notes is left out altogether.
   */
  noteCount: number
  /**
   * Locks the return and the unlinking together, since either would take the lead away from this
   * screen.
   */
  disabled: boolean
  onReturn: () => void
  onUnlink: () => void
}

/**
 * A lead without a phone number shows the name alone, with no separator after it.
 */
export function LeadBar({ lead, noteCount, disabled, onReturn, onUnlink }: Props) {
  const { t } = useText('trenerAI')
  return (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-2 rounded-md bg-accent-soft px-3 py-2">
      <User size={16} className="text-accent-text" />
      <p className="min-w-0 flex-1 basis-56 wrap-anywhere">
        <span className="text-muted">{t('linkedToLead')}</span> <strong>{lead.name}</strong>
        {lead.phone && <span className="num"> · {formatPhone(lead.phone)}</span>}
        {noteCount > 0 && <span className="caption block">{t('notesIncludedLabel', { count: noteCount })}</span>}
      </p>
      <Button size="sm" icon={ArrowLeft} title={t('returnToLeadTooltip')} disabled={disabled} onClick={onReturn}>
        {t('returnToLead')}
      </Button>
      <IconButton size="sm" icon={Unlink} label={t('unlinkTooltip')} disabled={disabled} onClick={onUnlink} />
    </div>
  )
}
