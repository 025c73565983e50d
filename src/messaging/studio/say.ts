import type { SetToast } from '@/ui/toastMessage'

export type Say = (text: string) => void

/** The studio's messages say with their first sign how it went; the toast shows it in its own way. */
export function sayThrough(setAiToast: SetToast): Say {
  return (text) =>
    setAiToast({
      type: text.startsWith('❌') ? 'error' : 'success',
      message: text.replace(/^[^\p{L}\p{N}]+/u, ''),
    })
}
