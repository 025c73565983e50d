/*
 * Shows an office's commission rate as a button that turns into a small form when pressed. The
 * typed text is also the switch: null means closed, and any text, even an empty one, means open.
 * Saving checks the range, waits for the caller's function and closes only on success.
 */
import { X } from 'lucide-react'
import { useState } from 'react'
import { liczbaZTekstu } from '@/core/amounts/readAmounts'
import { errorMessage } from '@/core/texts/userError'
import { Button } from '@/ui/Button'
import { Field } from '@/ui/Field'
import { IconButton } from '@/ui/IconButton'
import { StoredFields } from '@/ui/StoredFields'
import { TextInput } from '@/ui/TextInput'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'

interface Props {
  /** In percent; null while none is set. */
  stawka: number | null
  /** That of a month which is over stays as it was. */
  biezacy: boolean
  /**
   * Must reject when saving fails. A promise that resolves closes the editor and discards the
   * text.
   */
  zapisz: (stawka: number) => Promise<unknown>
}

/** The commission rate of one office, for its manager and its structure's director. */
export function EdytorStawkiBiura({ stawka, biezacy, zapisz }: Props) {
  const { t } = useText('strukturaDyrektor')
  const { t: common } = useText('common')
  // The text may go without loss while it still equals the stored rate, as it does right after
  // opening.
  const [typed, setTyped] = useDraft<string | null>(null, '', null, { mayGo: (text) => text === String(stawka ?? '') })
  const [error, setError] = useState<string>()

  function close() {
    setTyped(null)
    setError(undefined)
  }

  async function save() {
    const rate = liczbaZTekstu(typed)
    // NaN fails both comparisons and is refused along with values such as -1 or 101.
    if (!(rate >= 0 && rate <= 100)) return setError(t('stawkaZla'))
    try {
      await zapisz(rate)
    } catch (reason) {
      console.warn('[Struktura] zapis stawki:', errorMessage(reason))
      return setError(t('stawkaBlad'))
    }
    close()
  }

  // Goes before an open form: if a past month with a set rate is chosen, the locked button takes
  // its place.
  const isFinal = stawka !== null && !biezacy
  if (typed === null || isFinal) {
    return (
      <Button variant="ghost" disabled={isFinal} onClick={() => setTyped(String(stawka ?? ''))}>
        {stawka === null ? t('ustawStawke') : t('stawkaBiura', { a: stawka })}
      </Button>
    )
  }
  return (
    <Field error={error}>
      <StoredFields className="flex items-center gap-1.5">
        <TextInput
          autoFocus
          size="md"
          inputMode="decimal"
          className="w-24"
          unit="%"
          aria-label={t('stawkaProc')}
          value={typed}
          onChange={setTyped}
          onEnter={save}
        />
        <Button variant="primary" onClick={save}>
          {common('save')}
        </Button>
        <IconButton icon={X} label={common('cancel')} onClick={close} />
      </StoredFields>
    </Field>
  )
}
