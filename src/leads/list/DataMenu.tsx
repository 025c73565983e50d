import { Archive, Database, Download, FileDown, Smartphone, Upload } from 'lucide-react'
import type { Translate } from '@/core/texts/text'
import { Button } from '@/ui/Button'
import { Menu } from '@/ui/Menu'
import { useBusy } from '@/ui/useBusy'
import { useFilePicker } from '@/ui/useFilePicker'
import { useText } from '@/ui/useText'
import { listAnchors } from '../guideAnchors'

export interface DataActions {
  handleImportFile: (file: File) => unknown
  downloadImportTemplate: () => unknown
  syncContactsToPhone: () => void
  exportToExcel: () => unknown
  handleBulkArchive: () => Promise<void>
}

interface Props {
  /** Of selected clients. */
  count: number
  mayImport: boolean
  mayArchive: boolean
  /** Its word gives way on small laptops, so that the bar keeps to two rows. */
  isCrowded: boolean
  actions: DataActions
}

type Selection = Pick<Props, 'count' | 'mayArchive' | 'actions'>

function forSelection({ count, mayArchive, actions }: Selection, t: Translate) {
  const exporting = { label: t('dbExport', { count }), icon: Download, action: actions.exportToExcel }
  const archiving = { label: t('dbArchive', { count }), icon: Archive, action: actions.handleBulkArchive }
  return count === 0 ? [] : mayArchive ? [exporting, archiving] : [exporting]
}

/** They stand beside the search, which gives them room: the list must not move under the pointer at the first tick. */
export function SelectionActions(props: Selection) {
  const { t } = useText('app')
  return forSelection(props, t).map(({ label, icon, action }) => (
    <Button key={label} icon={icon} className="hidden wide:inline-flex" onClick={action}>
      {label}
    </Button>
  ))
}

/** Import and export, and what can be done with a selection. */
export function DataMenu({ mayImport, isCrowded, ...selection }: Props) {
  const { actions } = selection
  const { t } = useText('app')
  const [busy, run] = useBusy()
  const { fileInput, openPicker } = useFilePicker({
    accept: '.csv,.txt,.xlsx,.xls',
    onFiles: ([file]) => run(() => actions.handleImportFile(file)),
  })

  return (
    <>
      <Menu
        trigger={
          <Button
            id={listAnchors.dataMenu}
            compact
            icon={Database}
            busy={busy}
            title={t('dbToolsTitle')}
            className={isCrowded ? '@max-6xl/area:px-2 @max-6xl/area:[&>span]:sr-only' : undefined}
          >
            {t('dbButtonLabel')}
          </Button>
        }
        items={[
          ...(mayImport ? [{ label: t('dbImportCsv'), icon: Upload, onSelect: openPicker }] : []),
          { label: t('dbDownloadTemplate'), icon: FileDown, onSelect: actions.downloadImportTemplate },
          { label: t('dbSyncPhone'), icon: Smartphone, onSelect: actions.syncContactsToPhone },
          'divider',
          ...forSelection(selection, t).map(({ action, ...item }) => ({ ...item, onSelect: () => run(action) })),
        ]}
      />
      {fileInput}
    </>
  )
}
