/*
 * Draws the panel of the active office: its counts, its people and its journal, with three more
 * blocks for owners. All accounts come in through the props; the view narrows them to
 * `activeOrgId`, while the block of suspended accounts works on the whole list. Actions leave
 * through callbacks of the props or through `withToast`, which reports how they went. The reset,
 * the repair of dates and the deletion are put to `requestConfirm` first. Nothing is kept in local
 * state, so changed accounts show once the parent passes new props.
 */
import { BellOff, CalendarClock, DatabaseBackup, DoorOpen, RefreshCw, Trash2 } from 'lucide-react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import type { Stored } from '@/core/database/documents'
import { officeName } from '@/core/people/officeName'
import { isSuperAdminEmail, roleLabel } from '@/core/people/roles'
import type { Organization } from '@/core/records/organization'
import type { Coworker } from '@/core/records/user'
import { SUPER_ADMIN_EMAIL } from '@/core/settings'
import { where } from '@/platform/database'
import { askedToDelete } from '@/teams/users/leftBehind'
import { Avatar } from '@/ui/Avatar'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { IconButton } from '@/ui/IconButton'
import { ListRow } from '@/ui/ListRow'
import { Page } from '@/ui/Page'
import { StatGroup } from '@/ui/StatGroup'
import { StatTile } from '@/ui/StatTile'
import { Table } from '@/ui/Table'
import { useText } from '@/ui/useText'
import { askAdmin, withToast } from './adminCall'
import { onGlobalBackup } from './backup'
import { AuditTable } from './console/JournalSection'
import { onGlobalReset } from './onGlobalReset'
import { repairLeadCreatedDates } from './repairLeadCreatedDates'

interface Props {
  user: { uid: string; email: string; orgId: string }
  people: readonly Coworker[]
  offices: readonly Stored<Organization>[]
  activeOrgId: string
  /**
   * Shown as it comes, so the caller has to count the clients of `activeOrgId`.
   */
  clientCount: number
  /**
   * Gets the id of an office from here, and its result is ignored.
   */
  onEnterGhostMode: (target: string) => unknown
  onForceRefresh: () => unknown
  /**
   * Called only after both questions of `askTwice`. No `withToast` wraps it here, so a message
   * about the outcome has to come from elsewhere.
   */
  onDeleteUser: (account: Coworker) => Promise<void>
  requestConfirm: RequestConfirm
}

/** A manager reads here how his office is doing; the owners also have the tools that reach every browser. */
export function AdminPanelView(props: Props) {
  const { user, people, activeOrgId, clientCount } = props
  const { t } = useText('sek.SuperAdminDashboard')
  const isOwner = isSuperAdminEmail(user.email)
  // Blocked people stay in this list: an office of 5 with 1 blocked shows 5 accounts and 1
  // suspended.
  const ofOffice = people.filter(({ orgId }) => orgId === activeOrgId)

  return (
    <Page title={t('panelAdministratora')} text={isOwner ? undefined : t('panelOpis')}>
      <StatGroup>
        <StatTile label={t('konta')} value={ofOffice.length} />
        <StatTile label={t('online')} value={ofOffice.filter(({ isOnline }) => isOnline).length} />
        <StatTile label={t('klienci')} value={clientCount} />
        <StatTile label={t('zawieszone')} value={ofOffice.filter(({ isBlocked }) => isBlocked).length} />
      </StatGroup>
      {isOwner && <OwnersTools {...props} />}
      {isOwner && <SuspendedAccounts {...props} />}
      {isOwner && (
        <Card flush title={t('biura')} count={props.offices.length}>
          {props.offices.map((office) => (
            <ListRow key={office.id} title={officeName(office)} text={office.id}>
              <IconButton
                idle
                icon={DoorOpen}
                label={t('wejdzDoBiura')}
                onClick={() => void props.onEnterGhostMode(office.id)}
              />
            </ListRow>
          ))}
        </Card>
      )}
      <Card flush title={t('ludzieBiura')} count={ofOffice.length}>
        <Table
          rows={ofOffice}
          rowKey={({ uid }) => uid}
          columns={[
            {
              header: t('osoba'),
              cell: ({ name, email, isOnline }) => (
                <div className="flex items-center gap-2.5 py-1.5">
                  <Avatar name={name} active={isOnline} />
                  <div className="min-w-0">
                    <p className="font-medium">{name}</p>
                    <p className="caption wrap-anywhere">{email}</p>
                  </div>
                </div>
              ),
            },
            { header: t('rola'), cell: ({ role }) => roleLabel(role) },
            {
              header: t('stan'),
              // Blocked wins over online. A person with both flags gets the danger badge, although
              // the online tile above still counts him.
              cell: ({ isBlocked, isOnline }) =>
                isBlocked ? (
                  <Badge tone="danger">{t('zawieszone')}</Badge>
                ) : (
                  <Badge tone={isOnline ? 'success' : 'neutral'}>{isOnline ? t('online') : t('offline')}</Badge>
                ),
            },
          ]}
        />
      </Card>
      <Card flush title={t('dziennik')}>
        <AuditTable constraints={[where('orgId', '==', activeOrgId)]} />
      </Card>
    </Page>
  )
}

function OwnersTools({ user, activeOrgId, onForceRefresh, requestConfirm }: Props) {
  const { t } = useText('sek.SuperAdminDashboard')
  // Reaches the active office alone, and the question names it by its id. The call is handed over
  // as a callback, so asking the question does not start it.
  const reset = () =>
    requestConfirm(t('resetPytanie', { biuro: activeOrgId }), () =>
      withToast(() => onGlobalReset(activeOrgId), t('resetZrobiony')),
    )
  // Takes no office, unlike the reset. The number it returns picks the message: 12 gives
  // `datyNaprawione` with n = 12, while 0 gives `datyBezZmian`, still as a success.
  const repair = () =>
    requestConfirm(t('naprawPytanie'), () =>
      withToast(repairLeadCreatedDates, (n) => (n > 0 ? t('datyNaprawione', { n }) : t('datyBezZmian'))),
    )

  // The repair button compares the address with `SUPER_ADMIN_EMAIL` exactly, whereas the whole
  // card follows `isSuperAdminEmail`. The refresh is the one button here with neither a question
  // nor a toast.
  return (
    <Card title={t('narzedzia')}>
      <div className="flex flex-wrap gap-2">
        <Button icon={RefreshCw} onClick={onForceRefresh}>
          {t('odswiezWszystkich')}
        </Button>
        <Button icon={BellOff} onClick={reset}>
          {t('oznaczCzat')}
        </Button>
        <Button icon={DatabaseBackup} onClick={() => withToast(() => onGlobalBackup(), t('kopiaPobrana'))}>
          {t('pobierzKopie')}
        </Button>
        {user.email === SUPER_ADMIN_EMAIL && (
          <Button icon={CalendarClock} onClick={repair}>
            {t('naprawDaty')}
          </Button>
        )}
      </div>
    </Card>
  )
}

function SuspendedAccounts({ people, onDeleteUser, requestConfirm }: Props) {
  const { t } = useText('sek.SuperAdminDashboard')
  // Taken from `people` of every office, so an account outside the active one can be handled here
  // too. Accounts marked `isStatic` are left out, and with nobody left the card is not drawn.
  const suspended = people.filter(({ isBlocked, isStatic }) => isBlocked && !isStatic)
  if (suspended.length === 0) return null

  // The text of the first question has to be awaited before its dialog can open. Confirming it
  // deletes nothing yet: it only brings up `last`, and that second answer calls `onDeleteUser`.
  async function askTwice(person: Coworker) {
    const last = () => requestConfirm(t('usunacOstatecznie'), () => onDeleteUser(person), 'danger')
    // The dialog closes itself after the first answer.
    const question = t('usunacPytanie', { name: person.name })
    // `setTimeout` lets the first dialog finish closing before the second opens. Opened straight
    // from the callback, the second could be shut by that same closing.
    requestConfirm(await askedToDelete(question, person.uid), () => void setTimeout(last), 'danger')
  }

  // Restoring asks nothing first, as it can be undone by suspending again. The row leaves the list
  // when `people` arrives with the account no longer blocked.
  return (
    <Card flush title={t('zawieszoneKonta')} count={suspended.length}>
      {suspended.map((person) => (
        <ListRow key={person.uid} title={person.name} text={person.email}>
          <Button
            size="sm"
            onClick={() =>
              withToast(() => askAdmin('adminKonto', { uid: person.uid, akcja: 'przywroc' }), t('przywrocono'))
            }
          >
            {t('przywroc')}
          </Button>
          <IconButton icon={Trash2} variant="danger-quiet" label={t('usun')} onClick={() => askTwice(person)} />
        </ListRow>
      ))}
    </Card>
  )
}
