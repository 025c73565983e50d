/*
 * Asks for a new password twice and sends it with the code from the mail's link. The checks made
 * here stop a submit before anything is sent; a refusal from the server comes back as text in the
 * same banner. On success the form only calls `onDone`, and the parent decides what is shown next.
 */
import { LoaderCircle } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { confirmPasswordReset } from '@/platform/accounts'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Checkbox } from '@/ui/Checkbox'
import { TextInput } from '@/ui/TextInput'
import { useBusy } from '@/ui/useBusy'
import { useText } from '@/ui/useText'
import { komunikatBledu, type PasswordLink } from './actionLink'

/**
 * Counted by `length` on the text as typed, with blanks included. The server can still refuse a
 * longer password as too weak.
 */
const shortestPassword = 8

export function SetPasswordForm({ link, onDone }: { link: PasswordLink; onDone: () => void }) {
  const { t } = useText('emailAction')
  const [password, setPassword] = useState('')
  const [repeated, setRepeated] = useState('')
  const [isShown, setIsShown] = useState(false)
  // An empty string means that there is no error and hides the banner.
  const [error, setError] = useState('')
  const [saving, run] = useBusy()

  function handleSubmit(event: FormEvent) {
    // Without this the browser would submit the form itself and load the page anew.
    event.preventDefault()
    // Length is judged first, so a five-letter password is called too short even when the
    // repetition differs as well.
    if (password.length < shortestPassword) return setError(t('passwordTooShort'))
    if (password !== repeated) return setError(t('passwordsDiffer'))
    // Removes the message of an earlier try before the new one is sent.
    setError('')
    const showFailure = (failure: unknown) => setError(komunikatBledu(failure, t('newPasswordLinkHint')))
    // `showFailure` is the second argument of `then`, not a later `catch`, so an error thrown by
    // `onDone` isn't shown as a refused password.
    void run(() => confirmPasswordReset(link.oobCode, password).then(onDone, showFailure))
  }

  // Both fields share these settings, so the checkbox shows or hides them together. The name is
  // also given as a label, since a placeholder disappears once something is typed. `as const`
  // keeps the values as literals, such as 'touch', and not plain strings.
  const passwordField = (name: string) =>
    ({
      type: isShown ? 'text' : 'password',
      autoComplete: 'new-password',
      autoCapitalize: 'none',
      spellCheck: false,
      size: 'touch',
      'aria-label': name,
      placeholder: name,
    }) as const

  return (
    <form onSubmit={handleSubmit} className="flex flex-col gap-3">
      <p className="wrap-anywhere">
        {t('account')} <b>{link.email}</b>
      </p>
      {/* Tells a password manager whose password this is. */}
      <input hidden readOnly autoComplete="username" value={link.email} />
      <TextInput {...passwordField(t('newPassword'))} autoFocus value={password} onChange={setPassword} />
      <TextInput {...passwordField(t('repeatPassword'))} value={repeated} onChange={setRepeated} />
      <Checkbox label={t('showPassword')} checked={isShown} onChange={setIsShown} />
      {/* On a page that the browser has translated, a text doesn't change; a new one comes. */}
      {error && (
        <Banner key={error} tone="danger">
          {error}
        </Banner>
      )}
      <Button type="submit" variant="primary" size="touch" block busy={saving} icon={saving ? LoaderCircle : undefined}>
        {t(saving ? 'saving' : 'setPassword')}
      </Button>
    </form>
  )
}
