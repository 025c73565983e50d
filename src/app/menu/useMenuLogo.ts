import { officeLogosCollection } from '@/core/database/paths'
import { isRealOfficeId } from '@/core/people/roles'
import { useDocument } from '@/ui/useLive'

interface LogoBiura {
  logo?: string
  wMenu?: boolean
}

const picturePattern = /^data:image\/(png|jpeg);base64,/

/** The logo that the office wants in everybody's menu, as a data address; else empty. */
export function useMenuLogo(orgId: string | null): string {
  const { record } = useDocument<LogoBiura>(orgId && isRealOfficeId(orgId) ? [officeLogosCollection, orgId] : null)
  const logo = record?.logo ?? ''
  return record?.wMenu === true && picturePattern.test(logo) ? logo : ''
}
