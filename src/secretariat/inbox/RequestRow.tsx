import { Check, MessageSquarePlus, X } from 'lucide-react'
import type { RequestDecision, RequestKind, SecretariatRequest } from '@/core/records/secretariat'
import type { Stored } from '@/core/database/documents'
import { appendDictation } from '@/core/ai/dictatedText'
import { addressesIn, firstAddress } from '@/core/contact/emails'
import { hasMail } from '@/core/settings'
import { type Translate, withColon } from '@/core/texts/text'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { DictationField } from '@/ui/dictation/DictationField'
import { IconButton } from '@/ui/IconButton'
import { StoredFields } from '@/ui/StoredFields'
import { TextInput } from '@/ui/TextInput'
import { useWordsInRow } from '@/ui/useWordsInRow'
import { useText } from '@/ui/useText'
import { AttachmentLink } from '../AttachmentLink'
import { LetterText } from '../LetterText'
import { MatterRow } from '../MatterRow'
import type { ThreadAuthor } from '../requests'
import { requestKindBadges } from '../requestVocabulary'
import { TaskThread } from '../TaskThread'
import { WhatYouGive } from './WhatYouGive'

interface Props {
  request: Stored<SecretariatRequest>
  user: ThreadAuthor
  isBusy: boolean
  /** The typed answer; null while its field is closed. */
  answer: string | null
  onAnswer: (text: string | null) => void
  showsDraft: boolean
  onShowDraft: (isShown: boolean) => void
  /** The client's address as his card has it. */
  cardEmail?: string
  /** He stands in for the client's adviser, and has no right to the client. */
  isOthersClient: boolean
  /** His consent lets a substitute in who has no access of her own. */
  opensAccess: boolean
  /** Else she reads nothing that he writes to her. */
  isAskerThere: boolean
  onDecide: (decision: RequestDecision, mailTo?: string) => Promise<void>
}

type Choice = [decision: RequestDecision, labelKey: string]

const yesOrNo: Choice[] = [
  ['approved', 'bossInbox.approve'],
  ['rejected', 'bossInbox.reject'],
]
const choices: Partial<Record<RequestKind, Choice[]>> = {
  info: [['acknowledged', 'bossInbox.ack']],
  email_approval: [
    ['approved', 'bossInbox.send'],
    ['rejected', 'bossInbox.dontSend'],
  ],
}
/** What he can say where neither an appointment nor a mail would follow. */
const answersAlone: Choice[] = [
  ['acknowledged', 'bossInbox.ack'],
  ['rejected', 'bossInbox.reject'],
]
const longestAnswer = 1000

/** The one that the assistant had, and what the client's card has by now. */
function addressesOf({ leadEmail }: SecretariatRequest, cardEmail?: string): string[] {
  return [...new Set([firstAddress(leadEmail) || leadEmail, ...addressesIn(cardEmail)])].filter(Boolean)
}

interface AnswerButton {
  decision: RequestDecision
  label: string
  to?: string
}

/** Where a mail could go to several addresses, he says to which. */
function answersTo(offered: Choice[], mailTo: string[], t: Translate): AnswerButton[] {
  return offered.flatMap(([decision, labelKey]): AnswerButton[] =>
    decision === 'approved' && mailTo.length > 1
      ? mailTo.map((to) => ({ decision, to, label: `${withColon(t(labelKey))} ${to}` }))
      : [{ decision, to: decision === 'approved' ? mailTo[0] : undefined, label: t(labelKey) }],
  )
}

export function RequestRow(props: Props) {
  const { request, user, isBusy, answer, onAnswer, showsDraft, onShowDraft, cardEmail } = props
  const { isOthersClient, opensAccess, isAskerThere, onDecide } = props
  const { kind, urgency, question, projectName, proposal, draft, substitute, leadName } = request
  const { t } = useText()
  const badge = requestKindBadges[kind] ?? requestKindBadges.decision
  const isUrgent = urgency === 'urgent'
  useWordsInRow(leadName || question, answer ?? '', isBusy)

  const mailTo = kind === 'email_approval' ? addressesOf(request, cardEmail) : []
  const canOnlyAnswer = isOthersClient && (kind === 'reschedule' || kind === 'email_approval')
  const offered = canOnlyAnswer ? answersAlone : (choices[kind] ?? yesOrNo)
  const buttons = answersTo(offered, mailTo, t).map(({ decision, label, to }, place) => (
    <Button
      key={label}
      saves
      icon={decision === 'rejected' ? X : Check}
      disabled={isBusy && place > 0}
      busy={isBusy && place === 0}
      onClick={() => onDecide(decision, to)}
    >
      {label}
    </Button>
  ))

  return (
    <MatterRow
      title={question}
      tone={isUrgent ? 'danger' : undefined}
      badges={
        <>
          <Badge tone={badge.tone}>{badge.label()}</Badge>
          {isUrgent && <Badge tone="danger">{t('bossInbox.urgentTag')}</Badge>}
          {projectName && <Badge tone="outline">{projectName}</Badge>}
          {proposal?.date && (
            <Badge tone="warning" className="num">
              {proposal.date} {proposal.time}
            </Badge>
          )}
        </>
      }
      meta={
        <>
          {leadName || '—'} {mailTo.length === 1 && <span className="wrap-anywhere">{mailTo[0]} </span>}
          {t('bossInbox.from')} {request.assistantName || request.assistantEmail}{' '}
          <AttachmentLink attachment={request.attachment} />
        </>
      }
      actions={
        <>
          {/* A finger apart, since they count at once. */}
          <div className="flex flex-wrap gap-2 touch:gap-x-11">{buttons}</div>
          {kind !== 'info' && answer === null && (
            <IconButton
              label={t('bossInbox.addNote')}
              icon={MessageSquarePlus}
              disabled={isBusy}
              onClick={() => onAnswer('')}
            />
          )}
        </>
      }
    >
      {canOnlyAnswer && <p className="text-sm text-soft">{t('bossInbox.othersClient')}</p>}
      {kind === 'substitution' && substitute && opensAccess && <WhatYouGive substitute={substitute} />}
      {kind === 'email_approval' && draft && (
        <>
          <LetterText draft={draft} isShown={showsDraft} onShow={onShowDraft}>
            {hasMail && <p className="caption">{t('bossInbox.mailNote')}</p>}
          </LetterText>
          {!hasMail && <p className="text-sm text-warning-text">{t('emailStudio.noMailServer')}</p>}
        </>
      )}
      <TaskThread task={request} user={user} side="boss" kind="request" isReadOnly={!isAskerThere} />
      {answer !== null && (
        <StoredFields isStoring={isBusy} className="flex items-center gap-1.5">
          <DictationField
            className="flex-1"
            onTekst={(spoken) => onAnswer(appendDictation(answer, spoken, 'tekst', longestAnswer))}
          >
            <TextInput
              size="md"
              autoFocus
              aria-label={t('bossInbox.addNote')}
              placeholder={t('bossInbox.replyPlaceholder')}
              value={answer}
              onChange={onAnswer}
            />
          </DictationField>
          <IconButton label={t('common.cancel')} icon={X} onClick={() => onAnswer(null)} />
        </StoredFields>
      )}
    </MatterRow>
  )
}
