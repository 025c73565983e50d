import { NotebookPen, PhoneCall } from 'lucide-react'
import { Button } from '@/ui/Button'
import { Dialog } from '@/ui/Dialog'
import { DictatedTextarea } from '@/ui/dictation/DictatedTextarea'
import { useBusy } from '@/ui/useBusy'
import { useDictatedText } from '@/ui/dictation/useDictatedText'
import { useText } from '@/ui/useText'
import type { CallNote } from './calls'

interface Props {
  leadName?: string
  mode: 'call' | 'note'
  onSave: (note: CallNote) => Promise<void>
  onClose: () => void
}

export function CallSummaryModal({ leadName = '', mode, onSave, onClose }: Props) {
  const { t } = useText()
  const draft = useDictatedText({ listeningText: t('app.toastListeningCall') })
  const [isSaving, run] = useBusy()
  const title = mode === 'note' ? t('secretariat.noteTitle') : t('app.callSummaryTitle')
  const save = () => run(async () => onSave(await draft.finish()))

  return (
    <Dialog
      title={title}
      subtitle={`${t('app.callClientLabel')} ${leadName}`}
      icon={mode === 'note' ? NotebookPen : PhoneCall}
      dirty={draft.text.trim() !== ''}
      onClose={onClose}
      footer={
        <>
          <Button size="lg" variant="ghost" disabled={isSaving} onClick={onClose}>
            {t('app.cancelNoSave')}
          </Button>
          <Button size="lg" variant="primary" data-zostaw-mikrofon busy={isSaving} onClick={save}>
            {isSaving ? t('app.callProcessing') : t('app.callSaveHistory')}
          </Button>
        </>
      }
    >
      <DictatedTextarea
        draft={draft}
        rows={5}
        aria-label={title}
        placeholder={t('app.callNoteOptional')}
        listeningPlaceholder={t('app.listening')}
        micLabel={t('app.tooltipDictate')}
        onSend={save}
      />
    </Dialog>
  )
}
