/*
 * Connects an Enrollment to React and renders the part that fits its current step. The instance
 * reports through setState, and the step components call its methods straight from their buttons,
 * so they hold no enrolment state themselves. Reaching 'gotowe' renders no step; an effect then
 * hands the signed-in account to onWlaczone.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { type Account, auth } from '@/platform/accounts'
import { Button } from '@/ui/Button'
import { Loading } from '@/ui/Loading'
import { PasswordInput } from '@/ui/PasswordInput'
import { useText } from '@/ui/useText'
import { CodeStep, type StepProps } from './CodeStep'
import { Enrollment, enrollmentStart } from './Enrollment'
import { MessageBanner } from './MessageBanner'
import { forgetTotpSecret } from './pendingTotpSecret'

interface Props {
  onWlaczone: (account: Account) => void
  onAnuluj: () => void
}

/** Leads through setting up a second factor. */
export function TwoFactorEnrollment({ onWlaczone, onAnuluj }: Props) {
  const { t } = useText('twoFactor')
  const [state, setState] = useState(enrollmentStart)
  // The initializer makes one instance per mount, so re-rendering does not restart the set-up.
  // With nobody signed in it is null and only the loading text appears.
  const [enrollment] = useState(() => auth.currentUser && new Enrollment(auth.currentUser, setState))
  const { step, secret } = state
  // An effect event sees the latest onWlaczone, so a new callback from the parent does not run the
  // effect below a second time.
  const finish = useEffectEvent(() => auth.currentUser && onWlaczone(auth.currentUser))

  useEffect(() => void enrollment?.start(), [enrollment])
  useEffect(() => {
    if (step === 'gotowe') finish()
  }, [step])

  if (!enrollment || step === 'start') return <Loading text={t('przygotowuje')} />

  // Cancelling forgets the secret, and the next attempt gets a new QR code. Merely unmounting does
  // not, so whoever returns finds the same one.
  function cancel() {
    forgetTotpSecret()
    onAnuluj()
  }

  const cancelButton = (
    <Button variant="ghost" onClick={cancel}>
      {t('cancelBtn')}
    </Button>
  )
  const stepProps = { enrollment, state, cancelButton }

  return (
    <div className="flex max-w-xl flex-col gap-3">
      {step === 'kod' && secret && <CodeStep {...stepProps} secret={secret} />}
      {step === 'haslo' && <IdentityStep {...stepProps} />}
      {step === 'email' && <EmailStep {...stepProps} />}
      {step === 'blad' && <FailureStep {...stepProps} />}
    </div>
  )
}

function StepHead({ title, text }: { title: string; text: string }) {
  return (
    <div className="text-sm">
      <h3 className="font-semibold">{title}</h3>
      <p className="text-muted">{text}</p>
    </div>
  )
}

function IdentityStep({ enrollment, state, cancelButton }: StepProps) {
  const { t } = useText('twoFactor')
  // Lives as long as this step is shown: a wrong password stays in the field for correction, and
  // moving on discards it.
  const [password, setPassword] = useState('')
  const hasPassword = enrollment.account.providers.includes('password')
  const isAnswered = !hasPassword || password !== ''

  function confirm() {
    // Enter does not pass through the disabled button, hence the check here. An account without a
    // password sends the empty string, which confirmIdentity takes as a request for the provider's
    // pop-up.
    if (isAnswered) void enrollment.confirmIdentity(password)
  }

  return (
    <>
      <StepHead title={t('tozsamoscTytul')} text={t(hasPassword ? 'tozsamoscHaslo' : 'tozsamoscGoogle')} />
      <MessageBanner message={state.message} />
      {hasPassword && (
        <PasswordInput
          autoComplete="current-password"
          autoFocus
          aria-label={t('hasloPlaceholder')}
          placeholder={t('hasloPlaceholder')}
          className="max-w-sm"
          value={password}
          onChange={setPassword}
          onEnter={confirm}
        />
      )}
      <div className="flex flex-wrap gap-2">
        <Button variant="primary" busy={state.busy} disabled={!isAnswered} onClick={confirm}>
          {t(hasPassword ? 'tozsamoscDalej' : 'tozsamoscGoogleBtn')}
        </Button>
        {cancelButton}
      </div>
    </>
  )
}

/**
 * The buttons are marked busy with aria-disabled and still receive clicks; Enrollment drops a
 * press that comes while a request runs. A confirmed address leads to a newly generated secret.
 */
function EmailStep({ enrollment, state, cancelButton }: StepProps) {
  const { t } = useText('twoFactor')
  return (
    <>
      <StepHead title={t('emailTytul')} text={t('emailOpis', { email: enrollment.account.email })} />
      <MessageBanner message={state.message} />
      <div className="flex flex-wrap gap-2">
        <Button variant="primary" aria-disabled={state.busy} onClick={() => enrollment.sendEmailLink()}>
          {t('emailWyslij')}
        </Button>
        <Button aria-disabled={state.busy} onClick={() => enrollment.checkEmailConfirmed()}>
          {t('emailJuz')}
        </Button>
        {cancelButton}
      </div>
    </>
  )
}

/**
 * Shown when no secret could be generated and no detour applies. Trying again leaves this step in
 * place until the request settles, while #run has already cleared the message.
 */
function FailureStep({ enrollment, state, cancelButton }: StepProps) {
  const { t } = useText('twoFactor')
  return (
    <>
      <MessageBanner message={state.message} />
      <div className="flex flex-wrap gap-2">
        <Button variant="primary" onClick={() => enrollment.startAfresh()}>
          {t('sprobujPonownie')}
        </Button>
        {cancelButton}
      </div>
    </>
  )
}
