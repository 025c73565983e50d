// Whoever leaves his contact on a referrer's page may allow e-mails too. Earlier versions kept that in its words alone.
import { consentsCollection } from '@/core/database/paths'
import { givenOnPage } from '@/core/leads/consents'
import type { ConsentRecord } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

const noteWriting: Follower<ConsentRecord> = {
  collection: consentsCollection,
  copyFormat: 1,
  complete({ after }) {
    const isForMail = after.registeredBy === givenOnPage && after.content === translate('server.referrers.emailConsent')
    return isForMail ? { ...after, allowsWriting: true } : after
  },
}

export default job({ followers: [noteWriting] })
