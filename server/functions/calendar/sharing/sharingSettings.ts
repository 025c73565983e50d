import { z } from 'zod'
import { isLanguageCode } from '@/core/languages'
import { isTimeZone } from './zonedTime'

const homeZone = 'Europe/Warsaw'

/** How a person's calendar is sent out. Items hold the times of his wall clock, so the zone is his device's. */
export const sharingSettings = z.object({
  szczegoly: z.enum(['skrot', 'pelne']),
  strefa: z
    .string()
    .max(64)
    .transform((zone) => (isTimeZone(zone) ? zone : homeZone)),
  jezyk: z.string().transform((code): string => (isLanguageCode(code) ? code : 'en')),
})

export type SharingSettings = z.output<typeof sharingSettings>

export interface Sharing extends SharingSettings {
  uid: string
  email: string
}
