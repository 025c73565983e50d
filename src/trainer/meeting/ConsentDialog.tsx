/*
 * Asks the agent to confirm that the client knows about the notes, and keeps the submit button
 * disabled until the box is ticked. The tick lives only in this component, so a dialog that is
 * mounted anew starts without it.
 */
import { useState } from 'react'
import { Checkbox } from '@/ui/Checkbox'
import { Dialog } from '@/ui/Dialog'
import { useText } from '@/ui/useText'

interface Props {
  /**
   * Called on submit without `onClose`, so closing the dialog after a start is up to the parent.
   */
  onStart: () => void
  onClose: () => void
}

/** Nobody is listened to before he knows. */
export function ConsentDialog({ onStart, onClose }: Props) {
  const { t } = useText('sek.TrenerAI')
  const [isConfirmed, setIsConfirmed] = useState(false)
  return (
    <Dialog
      size="sm"
      title={t('zanimZaczniesz')}
      dirty={false}
      submitLabel={t('wybierzKarte')}
      submitDisabled={!isConfirmed}
      cancelLabel={t('anuluj')}
      onSubmit={onStart}
      onClose={onClose}
    >
      <p>{t('powiedzKlientowiZeRobiszNotatkiZe')}</p>
      <blockquote className="border-l-2 border-line-strong pl-3 text-soft">
        {t('zebyNiczegoNiePominacSystemRobi')}
      </blockquote>
      <Checkbox label={t('klientWieONotatkachISie')} checked={isConfirmed} onChange={setIsConfirmed} />
    </Dialog>
  )
}
