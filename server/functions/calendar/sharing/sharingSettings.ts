/*
 * Checks what is asked of a calendar's sharing: an unlisted level of detail is refused, an unknown
 * language becomes English.
 */
import { z } from 'zod'
import { isLanguageCode } from '@/core/texts/languages'

/** How a person's calendar is sent out. */
export const sharingSettings = z.object({
  szczegoly: z.enum(['skrot', 'pelne']),
  jezyk: z.string().transform((code): string => (isLanguageCode(code) ? code : 'en')),
})

export type SharingSettings = z.output<typeof sharingSettings>

export interface Sharing extends SharingSettings {
  uid: string
  email: string
}
