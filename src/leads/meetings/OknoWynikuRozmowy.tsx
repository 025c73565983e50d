import { CalendarClock, CircleCheck, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { appointmentLimits } from '@/core/limits/textLimits'
import { Button } from '@/ui/Button'
import { Dialog } from '@/ui/Dialog'
import { DictatedTextarea } from '@/ui/dictation/DictatedTextarea'
import { Field } from '@/ui/Field'
import { LeavingButton } from '@/ui/LeavingButton'
import { useBusy } from '@/ui/useBusy'
import { useDictatedText } from '@/ui/dictation/useDictatedText'
import { useText } from '@/ui/useText'

interface Props {
  action: 'success' | 'delete'
  /** For a client's meeting, which the server alone changes. */
  needsConnection?: boolean
  /** Whose result it is: the client's id, or "global", then the task's. */
  taskName: string
  /** Gives the sentence to show when it has failed. */
  onSave: (text: string) => Promise<string | undefined>
  onReschedule: () => void
  onClose: () => void
}

const wordings = {
  success: {
    icon: CircleCheck,
    variant: 'primary',
    title: 'sek.OknoWynikuRozmowy.zamykaszZadanie',
    label: 'app.taskResultLabel',
    placeholder: 'app.taskResultPlaceholder',
    confirm: 'sek.OknoWynikuRozmowy.potwierdzWykonanie',
  },
  delete: {
    icon: Trash2,
    variant: 'danger',
    title: 'sek.OknoWynikuRozmowy.usuwaszZadanie',
    label: 'app.taskDeleteLabel',
    placeholder: 'app.taskDeletePlaceholder',
    confirm: 'sek.OknoWynikuRozmowy.potwierdzUsuniecie',
  },
} as const

/** Asks what came of a task, or why it is cancelled. */
export function OknoWynikuRozmowy({ action, taskName, needsConnection, onSave, onReschedule, onClose }: Props) {
  const { t } = useText()
  const draft = useDictatedText({ form: 'outcome', recordId: `${taskName} ${action}` })
  const [failure, setFailure] = useState<{ text: string; message?: string }>()
  const [isSaving, run] = useBusy()
  const wording = wordings[action]
  // The message goes with the next key pressed.
  const error = failure?.text === draft.text && failure.message

  const save = () =>
    run(async () => {
      const said = await draft.finish()
      if (said) setFailure({ text: said.text, message: await onSave(said.text) })
    })

  return (
    <Dialog
      icon={wording.icon}
      title={t(wording.title)}
      subtitle={t('sek.OknoWynikuRozmowy.krotkieWyjasnienie')}
      draft={draft}
      needsConnection={needsConnection}
      isStoring={isSaving && !draft.voice.holdsSpeech}
      onClose={onClose}
      footerStart={
        <LeavingButton size="lg" icon={CalendarClock} disabled={isSaving} onClick={onReschedule}>
          {t('sek.OknoWynikuRozmowy.zmienTermin')}
        </LeavingButton>
      }
      footer={
        <>
          <Button size="lg" variant="ghost" disabled={isSaving} onClick={onClose}>
            {t('sek.OknoWynikuRozmowy.wroc')}
          </Button>
          <Button data-zostaw-mikrofon size="lg" variant={wording.variant} busy={isSaving} onClick={save}>
            {t(wording.confirm)}
          </Button>
        </>
      }
    >
      <Field label={t(wording.label)} hint={t('sek.OknoWynikuRozmowy.opcjonalnie')} error={error}>
        <DictatedTextarea
          draft={draft}
          rows={4}
          longest={appointmentLimits.text}
          placeholder={t(wording.placeholder)}
          micLabel={t('app.taskDictate')}
          onSend={save}
        />
      </Field>
    </Dialog>
  )
}
