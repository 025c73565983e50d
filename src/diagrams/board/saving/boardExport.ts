import { explainMissingCode } from '@/platform/missingCode'
import { saveBase64File, saveFile } from '@/platform/saveFile'
import type { BoardEditor } from '../model/boardEditor'

const fileName = 'diagram-kelvo'

/** The view as it is, without the grid and with the product's name, as the Base64 text of a PNG. */
function pictureOfView({ state, canvas, redraw }: BoardEditor): string {
  state.exportMode = true
  redraw()
  const [, picture] = canvas.toDataURL('image/png').split(',')
  state.exportMode = false
  redraw()
  return picture
}

export function exportBoardPng(editor: BoardEditor): void {
  saveBase64File(`${fileName}.png`, pictureOfView(editor), 'image/png')
}

/** One page of the canvas's own size. */
export async function exportBoardPdf(editor: BoardEditor): Promise<void> {
  const picture = pictureOfView(editor)
  const { PDFDocument } = await import('@cantoo/pdf-lib').catch(explainMissingCode)
  const pdf = await PDFDocument.create()
  const image = await pdf.embedPng(picture)
  const { width, height } = image
  pdf.addPage([width, height]).drawImage(image, { x: 0, y: 0, width, height })
  saveFile(`${fileName}.pdf`, new Uint8Array(await pdf.save()), 'application/pdf')
}
