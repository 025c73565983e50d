/*
 * Starts the page for links in account mails: reads the query once, follows the link and hands the
 * pending result to the component.
 */
import { translate } from '@/core/texts/text'
import { showPublicPage } from '@/ui/showPublicPage'
import { followLink, isPasswordLink } from './actionLink'
import { EmailActionPage } from './EmailActionPage'

const query = new URLSearchParams(location.search)
const setsPassword = isPasswordLink(query)

await showPublicPage(() => {
  if (setsPassword) document.title = translate('emailAction.passwordPageTitle')
  return <EmailActionPage setsPassword={setsPassword} following={followLink(query)} />
})
