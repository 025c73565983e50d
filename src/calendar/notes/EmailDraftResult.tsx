/*
 * Shows a generated e-mail with a switch between its two versions and buttons to start again, copy
 * it or open it in the mail program. Text and version both live in the `email` object, so a switch
 * goes out through `setVersion` and comes back as another render. Copying and the mail link use
 * the text on show. Starting again only clears the drafts; generating new ones is left to whoever
 * shows this component.
 */
import { RefreshCw, Send } from 'lucide-react'
import type { ReactNode } from 'react'
import type { SetToast } from '@/ui/toastMessage'
import { Button } from '@/ui/Button'
import { CopyButton } from '@/ui/CopyButton'
import { LinkButton } from '@/ui/LinkButton'
import { Segments } from '@/ui/Segments'
import { useText } from '@/ui/useText'
import { draftMailLink } from './emailDrafts'
import type { EmailDrafting } from './useEmailDrafts'

interface Props {
  email: EmailDrafting
  setAiToast: SetToast
  /** A further button. Without one, opening the mail program is the main action. */
  children?: ReactNode
}

/**
 * Without a draft an empty string stands in, since the copy button and the mail link are given the
 * text in any case.
 */
export function EmailDraftResult({ email: { text = '', version, setVersion, clear }, setAiToast, children }: Props) {
  const { t } = useText('notes')
  // `as const` keeps the values as the literals 'formal' and 'casual', not just any string.
  const versions = [
    { value: 'formal', label: t('editorFormal') },
    { value: 'casual', label: t('editorCasual') },
  ] as const

  return (
    <div className="space-y-3">
      <Segments label={t('mailTitle')} options={versions} value={version} onChange={setVersion} />
      <p className="rounded-md bg-fill px-3.5 py-3 wrap-anywhere whitespace-pre-wrap">{text}</p>
      <div className="flex flex-wrap justify-end gap-2 narrow:*:grow">
        <Button variant="ghost" icon={RefreshCw} className="@2xl/area:mr-auto" onClick={clear}>
          {t('editorGenerateAgain')}
        </Button>
        <CopyButton text={text} onCopied={() => setAiToast({ type: 'success', message: t('toastCopied') })}>
          {t('mailCopy')}
        </CopyButton>
        {children}
        <LinkButton variant={children ? 'secondary' : 'primary'} icon={Send} href={draftMailLink(text)}>
          {t('mailOpenClient')}
        </LinkButton>
      </div>
    </div>
  )
}
