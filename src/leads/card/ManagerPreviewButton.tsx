import { Eye, EyeOff } from 'lucide-react'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'
import type { CardProps } from './cardProps'

/** Lifts the mask for the manager. Only the owner decides that. */
export function ManagerPreviewButton({ lead, viewer, actions }: CardProps) {
  const { t } = useText('leadCard')
  if (lead.deleted || viewer.isAdminView || !viewer.isOwner) return null
  const isRevealed = Boolean(lead.revealedToManager)

  return (
    <Button
      className="grow"
      icon={isRevealed ? EyeOff : Eye}
      pressed={isRevealed}
      onClick={() => actions.toggleManagerPreview(lead)}
    >
      {isRevealed ? t('hideFromManager') : t('showToManager')}
    </Button>
  )
}
