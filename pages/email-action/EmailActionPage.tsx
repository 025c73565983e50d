/*
 * Shows what became of an account mail's link. `stage` is null until the promise settles, and then
 * holds either a valid password link, which brings up the form, or an ending with its buttons.
 * Setting the password replaces the link with an ending, so both ways finish in the same last
 * view.
 */
import { BadgeCheck, CircleAlert, KeyRound } from 'lucide-react'
import { type ComponentProps, useEffect, useState } from 'react'
import { mailtoLink } from '@/core/texts/links'
import { publicUrl, supportAddress } from '@/core/settings'
import { Button } from '@/ui/Button'
import { GateCard } from '@/ui/GateCard'
import { IconTile } from '@/ui/IconTile'
import { LinkButton } from '@/ui/LinkButton'
import { Spinner } from '@/ui/Spinner'
import { useText } from '@/ui/useText'
import type { Ending, PasswordLink } from './actionLink'
import { SetPasswordForm } from './SetPasswordForm'

interface Props {
  /**
   * Only chooses the words shown while waiting; what comes next depends on the result.
   */
  setsPassword: boolean
  /**
   * The link is followed outside the component, so rendering again doesn't use its code a second
   * time.
   */
  following: Promise<Ending | PasswordLink>
}

export function EmailActionPage({ setsPassword, following }: Props) {
  const { t } = useText('emailAction')
  const [stage, setStage] = useState<Ending | PasswordLink | null>(null)
  // `void` makes the effect return nothing, since React would take a returned promise for a
  // cleanup function.
  useEffect(() => void following.then(setStage), [following])

  if (!stage) {
    return (
      <Frame
        mark={<Spinner size={36} className="p-1.5 text-muted" />}
        title={t(setsPassword ? 'passwordTitle' : 'workingTitle')}
        text={t(setsPassword ? 'checkingLink' : 'working')}
      >
        <Button variant="primary" size="touch" block disabled>
          {t('toLogin')}
        </Button>
      </Frame>
    )
  }

  // Only a password link has this field, so the check also tells TypeScript which of the two types
  // it holds.
  if ('oobCode' in stage) {
    // Without `retry` this ending is drawn as a success, with the badge and a single button.
    const done = { title: t('passwordSetTitle'), text: t('passwordSet', { email: stage.email }), loginUrl: publicUrl }
    return (
      <Frame mark={<IconTile icon={KeyRound} tone="accent" large />} title={t('passwordTitle')} text={t('typeTwice')}>
        <SetPasswordForm link={stage} onDone={() => setStage(done)} />
      </Frame>
    )
  }

  const { title, text, loginUrl, retry } = stage
  // `retry` exists only on failures, so it decides the icon and tone as well as the second button.
  const mark = <IconTile icon={retry ? CircleAlert : BadgeCheck} tone={retry ? 'danger' : 'success'} large />
  return (
    <Frame mark={mark} title={title} text={text}>
      <LinkButton variant="primary" size="touch" block href={loginUrl}>
        {t('toLogin')}
      </LinkButton>
      {retry && (
        <LinkButton size="touch" block href={retry.url}>
          {retry.label}
        </LinkButton>
      )}
    </Frame>
  )
}

/**
 * Puts the same support line under each stage. `below` comes after the spread, so it replaces one
 * passed in, and without a support address no line is shown.
 */
function Frame(card: ComponentProps<typeof GateCard>) {
  const { t } = useText('emailAction')
  const support = supportAddress && (
    <p className="caption text-center">
      {t('writeToSupport')}{' '}
      <a href={mailtoLink(supportAddress)} className="link">
        {supportAddress}
      </a>
    </p>
  )
  return <GateCard {...card} below={support} />
}
