import { Archive, Database, Download, FileDown, Smartphone, Upload } from 'lucide-react'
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
  actions: DataActions
}

/** Import and export. What can be done with a selection also stands beside the menu, where there is room. */
export function DataMenu({ count, mayImport, mayArchive, actions }: Props) {
  const { t } = useText('app')
  const [busy, run] = useBusy()
  const { fileInput, openPicker } = useFilePicker({
    accept: '.csv,.xlsx,.xls',
    onFiles: ([file]) => run(() => actions.handleImportFile(file)),
  })
  const exporting = { label: t('dbExport', { count }), icon: Download, onSelect: () => run(actions.exportToExcel) }
  const archiving = { label: t('dbArchive', { count }), icon: Archive, onSelect: () => run(actions.handleBulkArchive) }
  const forSelection = count === 0 ? [] : mayArchive ? [exporting, archiving] : [exporting]

  return (
    <>
      {forSelection.map(({ label, icon, onSelect }) => (
        <Button key={label} icon={icon} className="narrow:hidden" onClick={onSelect}>
          {label}
        </Button>
      ))}
      <Menu
        trigger={
          <Button id={listAnchors.dataMenu} compact icon={Database} busy={busy} title={t('dbToolsTitle')}>
            {t('dbButtonLabel')}
          </Button>
        }
        items={[
          ...(mayImport ? [{ label: t('dbImportCsv'), icon: Upload, onSelect: openPicker }] : []),
          { label: t('dbDownloadTemplate'), icon: FileDown, onSelect: actions.downloadImportTemplate },
          { label: t('dbSyncPhone'), icon: Smartphone, onSelect: actions.syncContactsToPhone },
          'divider',
          ...forSelection,
        ]}
      />
      {fileInput}
    </>
  )
}
