import { translate } from '@/core/texts/text'
import { setAiToast } from './aiToast'
import { holdPage } from './unsavedDraft'

/**
 * Sends files that were chosen together one after the other, and gives those that were taken. Why one was refused, `send`
 * has told; the next one's notice hides that, so at the end the refused ones are named.
 */
export async function sendEach(files: readonly File[], send: (file: File) => unknown): Promise<File[]> {
  const taken: File[] = []
  // Those that still wait are nowhere else.
  const release = holdPage()
  try {
    for (const file of files) if (await send(file)) taken.push(file)
  } finally {
    release()
  }
  const refused = files.filter((file) => !taken.includes(file))
  if (refused.some((file) => file !== files.at(-1))) {
    const message = refused.map(({ name }) => translate('leadCard.fileNotSent', { name })).join('\n')
    setAiToast({ type: 'error', message })
  }
  return taken
}
