import { currentLanguage, intlLocale, translate } from '@/core/texts/text'
import { elementPicture } from '@/platform/elementPicture'
import { explainMissingCode } from '@/platform/missingCode'
import { saveFile } from '@/platform/saveFile'
import { setAiToast } from '@/ui/aiToast'
import type { ReportPeriod } from '../reportPeriods'
import { reportFileName } from './reportFileName'
import type { ReportFigures } from './reportFigures'

async function reported(tag: string, run: () => Promise<void>): Promise<void> {
  try {
    await run()
  } catch (error) {
    console.error(tag, error)
    setAiToast({ type: 'error', message: translate('raporty.exportFailed') })
  }
}

/** The active tab as a picture. */
export function exportPicture(content: HTMLElement): Promise<void> {
  return reported('PNG:', async () => {
    const picture = await elementPicture(content)
    saveFile(reportFileName(intlLocale(), 'png'), picture, 'image/png')
  })
}

export function exportPdf(figures: ReportFigures, period: ReportPeriod): Promise<void> {
  return reported('PDF:', async () => {
    const { generujRaportPdf } = await import('../pdf/managementPdf').catch(explainMissingCode)
    await generujRaportPdf(figures, period, currentLanguage())
  })
}
