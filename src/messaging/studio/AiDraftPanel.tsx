import { Sparkles } from 'lucide-react'
import { useState } from 'react'
import type { EmailTemplate } from '@/core/records/messages'
import { errorMessage } from '@/core/texts/userError'
import { AiRefusal } from '@/platform/aiRefusal'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { useLatest } from '@/ui/useLive'
import { useNewest } from '@/ui/useNewest'
import { useText } from '@/ui/useText'
import { generateCampaignDraft } from './generateCampaignDraft'
import type { Say } from './say'

interface Props {
  campaign: string
  agentEmail: string
  /** False when the person would rather keep what he has. */
  onDraft: (changes: Partial<EmailTemplate>) => Promise<boolean>
  say: Say
}

export function AiDraftPanel({ campaign, agentEmail, onDraft, say }: Props) {
  const { t } = useText('emailStudio')
  const [brief, setBrief] = useState('')
  const latest = useLatest()
  const take = useNewest(onDraft)

  async function generate() {
    if (!brief.trim()) return say(t('aiBriefRequired'))
    try {
      // Never into the template of another campaign, opened meanwhile.
      const draft = await latest(generateCampaignDraft(brief, campaign, agentEmail))
      // He may have gone on writing.
      if (await take.current(draft)) say(t('aiCampaignGenerated'))
    } catch (error) {
      if (!(error instanceof AiRefusal)) say(t('aiGenerationError', { error: errorMessage(error) }))
    }
  }

  return (
    <Card icon={Sparkles} title={t('aiGeneratorTitle')} text={t('aiGeneratorHint')}>
      <div className="flex flex-col items-start gap-3">
        <PoleTekstowe
          className="w-full"
          wiersze={3}
          podpowiedz={t('aiBriefPlaceholder')}
          value={brief}
          onChange={setBrief}
        />
        <Button saves icon={Sparkles} onClick={generate}>
          {t('aiGenerateButton')}
        </Button>
        <p className="caption">{t('aiGeneratorWarning')}</p>
      </div>
    </Card>
  )
}
