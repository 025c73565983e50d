import type { Stored } from '@/core/database/documents'
import type { InboundContact } from '@/core/records/office'
import type { Delegation } from '@/core/records/secretariat'
import { db } from '@/platform/database'
import { RequestToBossModal } from '@/secretariat/asking/RequestToBossModal'
import type { RequestSubject } from '@/secretariat/asking/useRequestForm'
import { linkInboundContact, passInboundContact } from '@/secretariat/inbound'
import { NewClientModal, type NewClientPrefill } from '@/secretariat/newClient/NewClientModal'
import { QuickEmailModal } from '@/secretariat/QuickEmailModal'
import { reportFailure } from '@/secretariat/reportFailure'
import type { SecretariatQueueItem } from '@/secretariat/workQueue'
import { AbsenceModal } from './absences/AbsenceModal'
import type { SecretariatData } from './useSecretariatData'

/** A contact from whom the window was opened learns what became of it. */
export type OpenWindow =
  | { type: 'absence' }
  | { type: 'email'; item: SecretariatQueueItem; boss: Delegation }
  | { type: 'request'; item?: RequestSubject; question?: string; contact?: Stored<InboundContact> }
  | { type: 'newClient'; prefill?: NewClientPrefill; contact?: Stored<InboundContact> }

interface Props {
  opened: OpenWindow | null
  data: SecretariatData
  /** For whom she is working: he comes first where nothing names another. */
  chosenBoss: string | null
  onClose: () => void
}

/** The windows that several sections open. */
export function SecretariatWindows({ opened, data, chosenBoss, onClose }: Props) {
  const { user, orgId, leads, calendarEntries, absences } = data
  const chosenFirst = (some: readonly Delegation[]) => [
    ...some.filter(({ bossEmail }) => bossEmail === chosenBoss),
    ...some.filter(({ bossEmail }) => bossEmail !== chosenBoss),
  ]
  const bosses = chosenFirst(data.presentBosses)
  const days = { leads, globalEvents: calendarEntries, absences }
  const report = (error: unknown) => reportFailure('[Przychodzące]', error)

  switch (opened?.type) {
    case 'absence':
      return <AbsenceModal user={user} orgId={orgId} bosses={bosses} coworkers={data.coworkers} onClose={onClose} />
    case 'email': {
      const { item, boss } = opened
      const { language } = data.adviserOf({ agentUid: boss.bossUid })
      return <QuickEmailModal {...{ item, boss, language, onClose }} actorEmail={user.email} />
    }
    case 'request': {
      const { contact } = opened
      return (
        <RequestToBossModal
          {...days}
          user={user}
          orgId={orgId}
          bosses={bosses}
          item={opened.item}
          prefillQuestion={opened.question}
          along={contact && ((tx, ...request) => passInboundContact(tx, contact, user.email, ...request))}
          onClose={onClose}
        />
      )
    }
    case 'newClient': {
      const { contact } = opened
      return (
        <NewClientModal
          {...days}
          orgId={orgId}
          actorEmail={user.email}
          bosses={bosses}
          coworkers={data.coworkers}
          prefill={opened.prefill}
          onCreated={(client) => contact && linkInboundContact(db, contact, client).catch(report)}
          onClose={onClose}
        />
      )
    }
    default:
      return null
  }
}
