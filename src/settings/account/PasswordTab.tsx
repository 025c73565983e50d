/*
 * Collects a new password and its repetition and hands both to onChange, whose report goes on to
 * AccountForm. The two entries are not compared here, so a mismatch is for the handler to report.
 */
import { useState } from 'react'
import type { ActionReport } from '@/ui/toastMessage'
import { Field } from '@/ui/Field'
import { PasswordInput } from '@/ui/PasswordInput'
import { useText } from '@/ui/useText'
import { AccountForm } from './AccountForm'

export function PasswordTab({ onChange }: { onChange: (password: string, repeated: string) => Promise<ActionReport> }) {
  const { t } = useText('app')
  const [password, setPassword] = useState('')
  const [repeated, setRepeated] = useState('')

  async function change() {
    const report = await onChange(password, repeated)
    // Both fields are emptied only after success; after another report the entries stay and can be
    // corrected.
    if (report.type === 'success') {
      setPassword('')
      setRepeated('')
    }
    return report
  }

  return (
    <AccountForm submitLabel={t('settingsChangePassword')} onSubmit={change}>
      <Field label={t('settingsNewPassword')}>
        <PasswordInput autoComplete="new-password" value={password} onChange={setPassword} />
      </Field>
      <Field label={t('settingsRepeatPassword')}>
        <PasswordInput autoComplete="new-password" value={repeated} onChange={setRepeated} />
      </Field>
    </AccountForm>
  )
}
