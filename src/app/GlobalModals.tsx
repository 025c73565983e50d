import { ConfirmModal } from '@/ui/ConfirmModal'
import { useText } from '@/ui/useText'
import { Binders } from './binders/Binders'
import { windowBinders } from './binders/binderTables'
import type { BinderProps } from './root'

/** What floats above every view: the open windows, and over them the first question in line. */
export function GlobalModals({ root, withWindows }: BinderProps & { withWindows: boolean }) {
  const { confirmDialog, setAiToast } = root
  const { t } = useText('sek.App')
  const reportFailure = () => setAiToast({ type: 'error', message: t('nieUdaloSieOtworzycOkna') })

  return (
    <>
      {withWindows && <Binders of={windowBinders} root={root} onFailure={reportFailure} />}
      {confirmDialog && <ConfirmModal key={confirmDialog.id} isOpen {...confirmDialog} />}
    </>
  )
}
