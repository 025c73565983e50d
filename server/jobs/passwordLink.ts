// Mails the link for a new password. Whoever asks is answered before, so that the time tells nobody who has an account.
import { speaking } from '../say'
import { job } from './frame/job'

export default job<{ email: string; language?: string }>({
  tellsPeople: true,
  work: ({ accounts, payload: { email, language } }) => speaking(language, () => accounts.sendPasswordLink(email)),
})
