import { CheckCheck } from 'lucide-react'
import { useState } from 'react'
import type { SecretariatRequest } from '@/core/records/secretariat'
import { db } from '@/platform/database'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import type { Tone } from '@/ui/tones'
import { useSessionHide } from '@/ui/useSessionHide'
import { useQuotes, useText } from '@/ui/useText'
import { useSecretariatRequests } from '../officeLists'
import { markRequestReadByAssistant } from '../requests'
import { useWriting } from '../useWriting'
import { MatterBar } from './MatterBar'

interface Props {
  user: { uid: string }
  onGoToRequests: () => void
}

const approved = { tone: 'success', labelKey: 'sek.DecisionsBar.zgoda' } as const
const decisionStyles: Partial<Record<SecretariatRequest['status'], { tone: Tone; labelKey: string }>> = {
  approved,
  rejected: { tone: 'neutral', labelKey: 'sek.DecisionsBar.odmowa' },
  acknowledged: { tone: 'info', labelKey: 'sek.DecisionsBar.przyjeteDoWiadomosci' },
}

/** For the assistant: the oldest answer that she has not yet taken note of. */
export function DecisionsBar({ user, onGoToRequests }: Props) {
  const { t } = useText()
  const quoted = useQuotes()
  const { records } = useSecretariatRequests({ assistantUid: user.uid })
  const folding = useSessionHide('kelvo_hide_decisions')
  const { writing, write } = useWriting('[Pasek decyzji]')
  // Of a colleague for whom she stands in: there it stays new until she is back.
  const [noted, setNoted] = useState<readonly string[]>([])
  const isOwn = ({ assistantUid }: SecretariatRequest) => assistantUid === user.uid
  const answered = records
    .filter(({ id, status, readByAssistant }) => status && status !== 'open' && !readByAssistant && !noted.includes(id))
    .toSorted((a, b) => ((a.decidedAt ?? '') < (b.decidedAt ?? '') ? -1 : 1))
  const [request] = answered
  if (!request) return null

  const { tone, labelKey } = decisionStyles[request.status] ?? approved
  function take(taken: typeof answered) {
    setNoted([...noted, ...taken.filter((one) => !isOwn(one)).map(({ id }) => id)])
    return write(request.id, () => Promise.all(taken.filter(isOwn).map(({ id }) => markRequestReadByAssistant(db, id))))
  }

  return (
    <MatterBar
      matter={request.id}
      tone={tone}
      label={t(labelKey)}
      further={answered.length - 1}
      extra={isOwn(request) ? undefined : request.assistantName || request.assistantEmail}
      title={`${request.bossName || request.bossEmail}: ${request.question}`}
      text={request.answer ? quoted(request.answer) : request.leadName || t('decisionsBar.general')}
      folding={folding}
      folded={
        answered.length === 1
          ? t('sek.DecisionsBar.n1DecyzjaDoradcyDoPrzeczytania')
          : t('sek.DecisionsBar.decyzjeDoradcyDoPrzeczytania', { ile: answered.length })
      }
    >
      {request.leadId && <Button onClick={onGoToRequests}>{t('decisionsBar.details')}</Button>}
      <Button busy={writing !== null} onClick={() => take([request])}>
        {t('decisionsBar.gotIt')}
      </Button>
      {answered.length > 1 && (
        <IconButton
          label={t('decisionsBar.allTitle')}
          icon={CheckCheck}
          className="text-inherit"
          disabled={writing !== null}
          onClick={() => void take(answered)}
        />
      )}
    </MatterBar>
  )
}
