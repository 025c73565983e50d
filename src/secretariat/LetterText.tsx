import type { ReactNode } from 'react'
import type { SecretariatRequest } from '@/core/records/secretariat'
import { Button } from '@/ui/Button'
import { Fact } from '@/ui/Fact'
import { useText } from '@/ui/useText'

interface Props {
  draft: NonNullable<SecretariatRequest['draft']>
  isShown: boolean
  onShow: (isShown: boolean) => void
  children?: ReactNode
}

/** The letter that an adviser is asked to approve, behind its button. One that he sends back stands nowhere else. */
export function LetterText({ draft, isShown, onShow, children }: Props) {
  const { t } = useText('bossInbox')
  return (
    <div>
      <Button size="sm" aria-expanded={isShown} onClick={() => onShow(!isShown)}>
        {t(isShown ? 'hideDraft' : 'showDraft')}
      </Button>
      {isShown && (
        <div className="mt-2 flex flex-col gap-2 rounded-md bg-fill p-3 text-sm">
          <Fact label={t('subject')}>{draft.subject || '—'}</Fact>
          <Fact label={t('body')}>
            <span className="wrap-anywhere whitespace-pre-wrap">{draft.message}</span>
          </Fact>
          {children}
        </div>
      )}
    </div>
  )
}
