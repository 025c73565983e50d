/*
 * Shows the sign-in page and sends each attempt, whether by password, stored credentials, provider
 * or second-factor code, through follow, which puts the awaited result into the outcome state.
 * That outcome decides what is drawn: an error gives a banner, and a codeStep swaps the password
 * form and its neighbours for the code form. The notice for a person arriving is separate state,
 * filled from a mark on the device or from the address. Marks are read while the first state is
 * built and erased by effects afterwards, so that order has to stay.
 */
import { useEffect, useState } from 'react'
import { websiteUrl } from '@/core/settings'
import { sendPasswordResetEmail } from '@/platform/accounts'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { GateCard } from '@/ui/GateCard'
import { LanguageSwitcher } from '@/ui/LanguageSwitcher'
import { useText } from '@/ui/useText'
import { AgencyLogo } from './AgencyLogo'
import { forgetReloginReason, type ReloginReason, reloginReason } from './deviceMarks'
import { BiometricSignInButton } from './login/BiometricSignInButton'
import { forgetTurningAway, wasTurnedAway } from './login/checkAccessAfterSignIn'
import { LegalLinks } from './login/LegalLinks'
import { PasswordForm } from './login/PasswordForm'
import { ProviderButton } from './login/ProviderButton'
import { SecondFactorForm } from './login/SecondFactorForm'
import {
  lockdownKey,
  passingTroubleKey,
  signInByCode,
  signInByPassword,
  signInByProvider,
  signInByStoredCredentials,
  type SignInOutcome,
} from './signIn'
import { unsentLinkKey } from './unsentNotice'

const reloginNotices: Record<ReloginReason, string> = {
  weekly: 'lock.weeklyReloginMessage',
  restored: 'auth.stateRestored',
  replaced: 'auth.sessionReplaced',
  pin: 'lock.signedOutByPin',
  offline: 'auth.signedOutOffline',
}

/** What the person is told on arrival, by the lock or by the page that sent him here. */
function arrivalNoticeKey(): string | null {
  // A reason left on the device wins over the address, and verified=1 wins over registered=true,
  // so one notice at most is shown.
  const query = new URLSearchParams(location.search)
  const reason = reloginReason()
  if (reason) return reloginNotices[reason]
  if (query.get('verified') === '1') return 'sek.LoginScreen.emailZweryfikowany'
  return query.get('registered') === 'true' ? 'sek.LoginScreen.kontoUtworzone' : null
}

export function LoginScreen() {
  const { t } = useText()
  const [email, setEmail] = useState('')
  // Passed as a function, so it runs for the first render only. The notice then lives on in state
  // after the effect below has erased its mark.
  const [noticeKey, setNoticeKey] = useState(arrivalNoticeKey)
  const [outcome, setOutcome] = useState<SignInOutcome>(() => (wasTurnedAway() ? { error: t(lockdownKey) } : {}))
  const [busy, setBusy] = useState(false)
  const { error, codeStep } = outcome

  // Erasing in an effect, not while rendering, lets the initial state read the mark first; a later
  // visit does not repeat the notice.
  useEffect(forgetReloginReason, [])
  // Runs after mounting and again after each change of the error text, so a mark set while this
  // screen is open is cleared too.
  useEffect(forgetTurningAway, [error])

  /** After a success the screen stays busy until the root replaces it. */
  async function follow(attempt: Promise<SignInOutcome>): Promise<SignInOutcome> {
    // Drops the old error but keeps codeStep, or the code form would give way to the password form
    // while a code is being checked.
    setOutcome({ codeStep })
    setBusy(true)
    const result = await attempt
    if (!result.isSignedIn) {
      setOutcome(result)
      // The address that comes with a code step replaces the typed one; otherwise the updater
      // keeps whatever the field holds by now, not what it held when the attempt began.
      setEmail((typed) => result.codeStep?.email ?? typed)
      setBusy(false)
    }
    return result
  }

  async function sendResetLink() {
    if (!email.trim()) return setOutcome({ error: t('auth.errors.generic') })
    try {
      await sendPasswordResetEmail(email.trim())
      // Asked only once the send has resolved; a key found here takes the place of the success
      // text and turns the banner into a warning.
      setNoticeKey(unsentLinkKey() ?? 'auth.resetSent')
      setOutcome({})
    } catch (failure) {
      setOutcome({ error: t(passingTroubleKey(failure) ?? 'errors.generic') })
    }
  }

  return (
    <>
      <GateCard
        mark={<AgencyLogo alt={t('sek.LoginScreen.logo')} />}
        title={t('auth.title')}
        below={
          websiteUrl && (
            <a href={websiteUrl} className="caption hover:underline">
              {t('sek.LoginScreen.stronaGlowna')}
            </a>
          )
        }
      >
        {error && <Banner tone="danger">{error}</Banner>}
        {noticeKey && (
          <Banner tone={[unsentLinkKey(), reloginNotices.pin].includes(noticeKey) ? 'warning' : 'success'}>
            {t(noticeKey)}
          </Banner>
        )}
        {codeStep ? (
          <SecondFactorForm
            busy={busy}
            onSubmit={(code) => follow(signInByCode(codeStep, code))}
            onBack={() => setOutcome({})}
          />
        ) : (
          <>
            <PasswordForm
              email={email}
              onEmailChange={setEmail}
              busy={busy}
              onSubmit={(password) => void follow(signInByPassword(email.trim(), password))}
            />
            <BiometricSignInButton
              disabled={busy}
              onRecognised={(credentials) => void follow(signInByStoredCredentials(credentials))}
            />
            <ProviderButton disabled={busy} onClick={() => void follow(signInByProvider())} />
            <Button variant="ghost" className="self-center text-accent-text" onClick={sendResetLink}>
              {t('auth.forgotPassword')}
            </Button>
          </>
        )}
        <LegalLinks />
      </GateCard>
      <div className="absolute top-[max(0.75rem,env(safe-area-inset-top))] right-4">
        <LanguageSwitcher variant="compact" />
      </div>
    </>
  )
}
