import { type FormEvent, useId, useRef, useState } from 'react'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'
import { otpCodeLength } from '../authCodes'
import { CodeInput } from '../CodeInput'
import type { SignInOutcome } from '../signIn'

interface Props {
  busy: boolean
  onSubmit: (code: string) => Promise<SignInOutcome>
  onBack: () => void
}

export function SecondFactorForm({ busy, onSubmit, onBack }: Props) {
  const { t } = useText('twoFactor')
  const [code, setCode] = useState('')
  const field = useRef<HTMLInputElement>(null)
  const fieldId = useId()
  const isComplete = code.length === otpCodeLength

  async function handleSubmit(event: FormEvent) {
    event.preventDefault()
    if (!isComplete || busy) return
    const { isCodeWrong } = await onSubmit(code)
    if (!isCodeWrong) return
    setCode('')
    field.current?.focus()
  }

  return (
    <form onSubmit={handleSubmit} className="flex flex-col gap-3">
      <label htmlFor={fieldId} className="text-soft">
        {t('loginPrompt')}
      </label>
      <CodeInput ref={field} id={fieldId} autoFocus value={code} onChange={setCode} />
      <Button type="submit" variant="primary" size="touch" block busy={busy} disabled={!isComplete}>
        {t('confirmCodeBtn')}
      </Button>
      <Button variant="ghost" size="touch" block onClick={onBack}>
        {t('backToLoginBtn')}
      </Button>
    </form>
  )
}
