/*
 * Draws the icon button that asks for an AI analysis: `canBeAnalysed` decides from the note
 * whether it can be pressed, while `busy` comes from outside.
 */
import { Sparkles } from 'lucide-react'
import type { PersonalNote } from '@/core/records/calendar'
import { IconButton } from '@/ui/IconButton'
import { useText } from '@/ui/useText'
import { canBeAnalysed } from './noteAnalysis'

interface Props {
  note: PersonalNote
  busy: boolean
  onClick: () => unknown
}

export function AnalyzeButton({ note, busy, onClick }: Props) {
  const { t } = useText('app')
  return (
    <IconButton
      label={t('tooltipAiAnalyze')}
      icon={Sparkles}
      busy={busy}
      disabled={!canBeAnalysed(note)}
      onClick={onClick}
    />
  )
}
