/*
 * Lets a person set, replace or remove the PIN of the lock. Typed text is reduced to digits in
 * PinField, checked by save for length and equality, and handed to savePin; whether a PIN is set
 * is mirrored in local state, which picks the status line and shows the remove button. Refusals
 * appear in a banner inside the form, successes as a toast.
 */
import { type FormEvent, useState } from 'react'
import type { SetToast } from '@/ui/toastMessage'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { TextInput } from '@/ui/TextInput'
import { useBusy } from '@/ui/useBusy'
import { useText } from '@/ui/useText'
import { normalizeCodeDigits } from './authCodes'
import { pinLength } from './pin'
import { ProtectionStatus } from './ProtectionStatus'
import type { AutoLockState } from './useAutoLock'

interface Props extends Pick<AutoLockState, 'hasPin' | 'savePin' | 'clearPin'> {
  setAiToast: SetToast
}

export function PinSettings({ hasPin, savePin, clearPin, setAiToast }: Props) {
  const { t } = useText()
  // Takes only its first value from hasPin. Later changes of that prop are not followed, so save
  // and remove must update it themselves.
  const [isSet, setIsSet] = useState(hasPin)
  const [pin, setPin] = useState('')
  const [repeated, setRepeated] = useState('')
  const [message, setMessage] = useState('')
  const [saving, run] = useBusy()

  async function save() {
    // The fields already cut input to pinLength, so this catches entries that are too short or
    // empty. Length comes before equality: two equal but short entries are called invalid.
    if (pin.length !== pinLength || repeated.length !== pinLength) return setMessage(t('settings.pinInvalid'))
    if (pin !== repeated) return setMessage(t('settings.pinMismatch'))
    // If this rejects, the steps below are skipped: both entries stay in the fields, the status
    // does not change, and handleSubmit shows the generic error.
    await savePin(pin)
    setPin('')
    setRepeated('')
    setIsSet(true)
    setAiToast(t('settings.pinSaved'))
  }

  function handleSubmit(event: FormEvent) {
    event.preventDefault()
    // Cleared before each try, because save sets a message only when it refuses and would leave an
    // old one standing after a success.
    setMessage('')
    run(save).catch(() => setMessage(t('errors.generic')))
  }

  function remove() {
    clearPin()
    setIsSet(false)
    setAiToast(t('settings.pinRemoved'))
  }

  return (
    <form onSubmit={handleSubmit} className="flex flex-col gap-3">
      <ProtectionStatus isOn={isSet}>
        {t(isSet ? 'settings.pinCurrentSet' : 'settings.pinCurrentNotSet')}
      </ProtectionStatus>
      <FormGrid className="max-w-md">
        <PinField label={t('settings.pinNew')} value={pin} onChange={setPin} />
        <PinField label={t('settings.pinConfirm')} value={repeated} onChange={setRepeated} />
      </FormGrid>
      {message && <Banner tone="danger">{message}</Banner>}
      <div className="flex flex-wrap gap-2">
        <Button type="submit" busy={saving}>
          {t('settings.pinSave')}
        </Button>
        {isSet && (
          <Button variant="danger-quiet" onClick={remove}>
            {t('settings.pinRemove')}
          </Button>
        )}
      </div>
    </form>
  )
}

/**
 * Passes on digits only, at most pinLength of them, so "1a2" reaches the parent as "12" and
 * Arabic-Indic digits arrive as ASCII ones.
 */
function PinField({ label, value, onChange }: { label: string; value: string; onChange: (pin: string) => void }) {
  return (
    <Field label={label}>
      <TextInput
        type="password"
        inputMode="numeric"
        autoComplete="one-time-code"
        value={value}
        onChange={(text) => onChange(normalizeCodeDigits(text, pinLength))}
      />
    </Field>
  )
}
