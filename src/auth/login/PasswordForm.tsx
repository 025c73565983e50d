import { LoaderCircle, Lock, Mail } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { isPhoneWidth } from '@/platform/device'
import { Button } from '@/ui/Button'
import { PasswordInput } from '@/ui/PasswordInput'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'

interface Props {
  email: string
  onEmailChange: (email: string) => void
  busy: boolean
  onSubmit: (password: string) => void
}

export function PasswordForm({ email, onEmailChange, busy, onSubmit }: Props) {
  const { t } = useText()
  const [password, setPassword] = useState('')

  function handleSubmit(event: FormEvent) {
    event.preventDefault()
    if (email.trim() && password && !busy) onSubmit(password)
  }

  return (
    <form onSubmit={handleSubmit} className="flex flex-col gap-3">
      <TextInput
        type="email"
        name="email"
        autoComplete="username"
        autoFocus={!isPhoneWidth()}
        required
        size="touch"
        icon={Mail}
        aria-label={t('auth.email')}
        placeholder={t('auth.email')}
        value={email}
        onChange={onEmailChange}
      />
      <PasswordInput
        name="password"
        autoComplete="current-password"
        required
        size="touch"
        icon={Lock}
        aria-label={t('auth.password')}
        placeholder={t('auth.password')}
        value={password}
        onChange={setPassword}
      />
      <Button type="submit" variant="primary" size="touch" block busy={busy} icon={busy ? LoaderCircle : undefined}>
        {t(busy ? 'common.loading' : 'auth.loginButton')}
      </Button>
    </form>
  )
}
