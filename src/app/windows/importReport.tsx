import { ImportReport } from '@/leads/importExport/ImportReport'
import type { BinderProps } from '../root'

export default function ImportReportWindow({ root }: BinderProps) {
  const { importReport, setImportReport } = root
  return importReport && <ImportReport matters={importReport} onClose={() => setImportReport(null)} />
}
