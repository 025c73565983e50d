import { publicUrl } from '@/core/settings'
import { isLocalAddress } from '@/core/texts/links'
import { Banner } from './Banner'
import { useText } from './useText'

/** Where links for people outside are given or spoken of: without a public address they open for nobody else. */
export function LocalLinksNotice() {
  const { t } = useText('sek.SuperAdminDashboard')
  return isLocalAddress(publicUrl) && <Banner tone="warning">{t('linkiDonikad', { adres: publicUrl })}</Banner>
}
