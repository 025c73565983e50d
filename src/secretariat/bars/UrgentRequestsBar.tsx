import { Check, Clock, X } from 'lucide-react'
import { useState } from 'react'
import type { RequestDecision, SecretariatRequest } from '@/core/records/secretariat'
import { withColon } from '@/core/texts/text'
import { db } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import { useSessionHide } from '@/ui/useSessionHide'
import { useQuotes, useText } from '@/ui/useText'
import { decideSecretariatRequest, type ThreadAuthor } from '../requests'
import { useMarkSeen } from '../useMarkSeen'
import { useUrgentRequests } from '../useUrgentRequests'
import { useWriting } from '../useWriting'
import { MatterBar } from './MatterBar'

interface Props {
  user: ThreadAuthor & { uid: string }
  isUnlocked: boolean
  onShowRequest: (requestId: string) => void
  /** False when the new time doesn't suit him after all. */
  mayAgree: (request: SecretariatRequest) => Promise<boolean>
  isOthersClient: (leadId: string) => boolean
}

/** For the adviser: the urgent matter that has waited longest. */
export function UrgentRequestsBar({ user, isUnlocked, onShowRequest, mayAgree, isOthersClient }: Props) {
  const { t } = useText()
  const quoted = useQuotes()
  const { urgent, summary } = useUrgentRequests(user.uid)
  const folding = useSessionHide('kelvo_hide_urgent')
  const [setAside, setSetAside] = useState<readonly string[]>([])
  const { writing, write } = useWriting('[Pasek pilnych]')
  const waiting = urgent.filter(({ id }) => !setAside.includes(id))
  const [request] = waiting
  useMarkSeen(waiting.slice(0, 1), isUnlocked && !folding.ukryty)
  if (!request) return null

  const { kind, proposal, leadId, leadName } = request
  const isReadFirst =
    ['email_approval', 'substitution'].includes(kind) || (kind === 'reschedule' && !!leadId && isOthersClient(leadId))
  const about = [proposal?.date && `${proposal.date} ${proposal.time}`, leadName].filter(Boolean)
  const asker = `${t('urgentBar.from')} ${request.assistantName || request.assistantEmail}`
  const isBusy = writing === request.id
  const decide = (decision: RequestDecision) =>
    write(request.id, async () => {
      if (decision === 'approved' && !(await mayAgree(request))) return
      await decideSecretariatRequest(db, request, decision, user.email)
      const answer = t(decision === 'approved' ? 'urgentBar.yes' : 'urgentBar.no')
      setAiToast({ type: 'success', message: `${withColon(answer)} ${quoted(request.question)}` })
    })

  return (
    <MatterBar
      matter={request.id}
      tone="danger"
      label={t('urgentBar.tag')}
      further={waiting.length - 1}
      title={request.question}
      text={[...about, asker].join(' · ')}
      folding={folding}
      folded={summary(waiting.length)}
      tools={
        <IconButton
          label={t('urgentBar.later')}
          icon={Clock}
          className="text-inherit"
          onClick={() => setSetAside([...setAside, request.id])}
        />
      }
    >
      {isReadFirst ? (
        <Button onClick={() => onShowRequest(request.id)}>{t('urgentBar.readFirst')}</Button>
      ) : (
        <>
          <Button icon={Check} busy={isBusy} onClick={() => decide('approved')}>
            {t('urgentBar.yes')}
          </Button>
          <Button icon={X} disabled={isBusy} onClick={() => decide('rejected')}>
            {t('urgentBar.no')}
          </Button>
        </>
      )}
    </MatterBar>
  )
}
