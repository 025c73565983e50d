// Takes a lent client back when the time is over, and brings the helper's closing note into its history.
import { allOf, arrayUnion, type Path, ServerTime, type Transaction, where } from '@/core/database/documents'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { isLentTo } from '@/core/leads/leadAccess'
import { expiredLoan, loanClosingText } from '@/core/leads/leadLoans'
import { leadLoansCollection, leadPath, userPath } from '@/core/database/paths'
import { nazwaLubEmail } from '@/core/people/people'
import type { LeadFields, LeadLoan } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import type { Follower } from '../database/contract'
import { forEachMatching } from './frame/forEachMatching'
import { job } from './frame/job'

async function closeLoan(tx: Transaction, path: Path, now: Date): Promise<void> {
  // It may have been ended or renewed in the meantime.
  const loan = await tx.find<LeadLoan>(path)
  if (loan?.status !== 'active' || loan.expiresAt.$time > now.getTime()) return
  const lead = await tx.find<LeadFields>(leadPath(loan.leadId))
  const isStillLent = !!lead && isLentTo(lead, { email: loan.helperEmail })

  tx.update(path, { status: 'expired', noteRequired: isStillLent })
  if (!isStillLent) return
  tx.update(leadPath(loan.leadId), expiredLoan(loan.helperEmail, now))
}

const copyClosingNote: Follower<LeadLoan> = {
  collection: leadLoansCollection,
  copyFormat: null,
  async follow({ path, before, after }, tx) {
    if (!before?.noteRequired || !after?.noteRequired || typeof after.helperNote !== 'string' || !after.helperNote)
      return
    const lead = await tx.find(leadPath(after.leadId))
    const helper = await tx.find<UserProfile>(userPath(after.helperUid))
    // He owes one note, and gets no way to write into the history later.
    tx.update(path, { noteRequired: false })
    if (!lead || !helper) return
    const entry = makeHistoryEntry('support', loanClosingText(nazwaLubEmail(helper), after.helperNote), helper.email)
    tx.update(leadPath(after.leadId), { history: arrayUnion(entry), supportFinishedUnread: true })
  },
}

export default job({
  followers: [copyClosingNote],
  every: { minutes: 1 },
  async run({ documents, now }) {
    const isDue = allOf(where('status', '==', 'active'), where('expiresAt', '<=', new ServerTime(now.getTime())))
    await forEachMatching(documents, [leadLoansCollection], isDue, ({ id }) =>
      documents.transaction((tx) => closeLoan(tx, [leadLoansCollection, id], now)),
    )
  },
})
