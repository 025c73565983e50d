import { Check, Clock, X } from 'lucide-react'
import { useState } from 'react'
import type { RequestDecision, SecretariatRequest } from '@/core/records/secretariat'
import { db } from '@/platform/database'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import { useSessionHide } from '@/ui/useSessionHide'
import { useText } from '@/ui/useText'
import { useSecretariatRequests } from '../officeLists'
import { decideSecretariatRequest, type ThreadAuthor } from '../requests'
import { useMarkSeen } from '../useMarkSeen'
import { useWriting } from '../useWriting'
import { MatterBar } from './MatterBar'

interface Props {
  user: ThreadAuthor & { uid: string }
  isUnlocked: boolean
  onShowRequest: (requestId: string) => void
  /** False when the new time doesn't suit him after all. */
  mayAgree: (request: SecretariatRequest) => Promise<boolean>
}

/** For the adviser: the urgent matter that has waited longest. */
export function UrgentRequestsBar({ user, isUnlocked, onShowRequest, mayAgree }: Props) {
  const { t } = useText()
  const { records } = useSecretariatRequests({ bossUid: user.uid })
  const folding = useSessionHide('kelvo_hide_urgent')
  const [setAside, setSetAside] = useState<readonly string[]>([])
  const { writing, write } = useWriting('[Pasek pilnych]')
  const waiting = records
    .filter(({ id, status, urgency }) => status === 'open' && urgency === 'urgent' && !setAside.includes(id))
    .toSorted((a, b) => (a.createdAt < b.createdAt ? -1 : 1))
  const [request] = waiting
  useMarkSeen(waiting.slice(0, 1), isUnlocked && !folding.ukryty)
  if (!request) return null

  const { proposal, leadName } = request
  const about = [proposal?.date && `${proposal.date} ${proposal.time}`, leadName].filter(Boolean)
  const asker = `${t('urgentBar.from')} ${request.assistantName || request.assistantEmail}`
  const isBusy = writing === request.id
  const decide = (decision: RequestDecision) =>
    write(request.id, async () => {
      if (decision === 'approved' && !(await mayAgree(request))) return
      await decideSecretariatRequest(db, request, decision, user.email)
    })

  return (
    <MatterBar
      tone="danger"
      label={t('urgentBar.tag')}
      further={waiting.length - 1}
      title={request.question}
      text={[...about, asker].join(' · ')}
      folding={folding}
      folded={
        waiting.length === 1
          ? t('sek.UrgentRequestsBar.n1PilnaSprawaCzekaNaDecyzje')
          : t('sek.UrgentRequestsBar.pilneSprawyCzekajaNaDecyzje', { ile: waiting.length })
      }
      tools={
        <IconButton
          label={t('urgentBar.later')}
          icon={Clock}
          className="text-inherit"
          onClick={() => setSetAside([...setAside, request.id])}
        />
      }
    >
      {request.kind === 'email_approval' || request.kind === 'substitution' ? (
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
