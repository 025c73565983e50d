import { ConfirmModal } from '@/ui/ConfirmModal'
import { useText } from '@/ui/useText'
import { Binders } from './binders/Binders'
import { windowBinders } from './binders/binderTables'
import type { BinderProps } from './root'

/** The console has windows of its own, and these. */
const consoleWindows = windowBinders.filter(({ name }) => ['messenger', 'addContact', 'unsavedChanges'].includes(name))

/** What floats above every view: the open windows, and over them the first question in line. */
export function GlobalModals({ root, isConsole }: BinderProps & { isConsole: boolean }) {
  const { confirmDialog, setAiToast } = root
  const { t } = useText('sek.App')
  const reportFailure = () => setAiToast({ type: 'error', message: t('nieUdaloSieOtworzycOkna') })

  return (
    <>
      <Binders of={isConsole ? consoleWindows : windowBinders} root={root} onFailure={reportFailure} />
      {confirmDialog && <ConfirmModal key={confirmDialog.id} isOpen {...confirmDialog} />}
    </>
  )
}
