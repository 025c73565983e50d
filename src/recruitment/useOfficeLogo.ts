import { recruitmentLogosCollection } from '@/core/database/paths'
import { useDocument } from '@/ui/useLive'

const picture = /^data:image\/(?:png|jpeg);base64,/

/** The office's logo as a data address; empty without one. */
export function useOfficeLogo(orgId: string | null): string {
  const { record } = useDocument<{ logo?: string }>(orgId ? [recruitmentLogosCollection, orgId] : null)
  const logo = record?.logo ?? ''
  return picture.test(logo) ? logo : ''
}
