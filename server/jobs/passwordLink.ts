// Mails the link for a new password. Whoever asks is answered before, so that the time tells nobody who has an account.
import { job } from './frame/job'

export default job<{ email: string }>({
  work: ({ accounts, payload }) => accounts.sendPasswordLink(payload.email),
})
