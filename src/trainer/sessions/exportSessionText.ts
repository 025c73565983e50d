/*
 * Turns a saved session into a plain text file: the lines are built first, the name is made fit
 * for a file, and both go to saveFile. Parts without content leave no heading.
 */
import type { SesjaTrenera } from '@/core/records/trainer'
import { section } from '@/core/texts/text'
import { saveFile } from '@/platform/saveFile'

const longestName = 60

export function sessionText({ name, createdAt, company, summary, tips, transcript }: SesjaTrenera): string {
  const t = section('trenerAI')
  return [
    name || t('savedListTitle'),
    (createdAt ? new Date(createdAt) : new Date()).toLocaleString('pl-PL'),
    ...(company ? [`${t('companyLabel')} ${company}`] : []),
    '',
    ...(summary ? [`== ${t('summaryLabel')} ==`, summary, ''] : []),
    ...(tips.length > 0
      ? [`== ${t('trainerLabel')} ==`, ...tips.map(({ time, text }) => `[${time}] ${text}`), '']
      : []),
    ...(transcript ? [`== ${t('transcriptLabel')} ==`, transcript] : []),
  ].join('\n')
}

export function sessionFileName(name: string): string {
  // "Dom: oferta 1/2" becomes "Dom oferta 12". A name such as "???" loses everything, so the
  // fallback is applied again after the cut.
  const plain = (name || 'rozmowa').replace(/[^a-ząćęłńóśźż\d\-_ ]/gi, '').trim()
  return `${plain.slice(0, longestName) || 'rozmowa'}.txt`
}

export function exportSessionText(session: SesjaTrenera): void {
  saveFile(sessionFileName(session.name), sessionText(session), 'text/plain;charset=utf-8')
}
