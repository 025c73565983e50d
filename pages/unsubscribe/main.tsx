import { startLanguage } from '@/platform/language'
import { showPublicPage } from '@/ui/showPublicPage'
import { UnsubscribePage } from './UnsubscribePage'

const link = new URLSearchParams(location.search)

if (location.pathname === '/unsubscribe') {
  await startLanguage()
  await showPublicPage(() => <UnsubscribePage email={link.get('email') ?? ''} sig={link.get('sig') ?? ''} />)
} else {
  location.replace('/')
}
