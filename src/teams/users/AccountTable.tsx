import { KeyRound, Lock, LockOpen, Trash2 } from 'lucide-react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import type { Stored } from '@/core/database/documents'
import { officeName } from '@/core/people/officeName'
import { nazwaLubEmail } from '@/core/people/people'
import type { Organization } from '@/core/records/organization'
import type { Coworker, Role } from '@/core/records/user'
import { isSuperAdminEmail, noOfficeId, roleLabel } from '@/core/people/roles'
import { headOfficeId } from '@/core/settings'
import { Avatar } from '@/ui/Avatar'
import { Badge } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { IconButton } from '@/ui/IconButton'
import { Select } from '@/ui/Select'
import { type Column, Table } from '@/ui/Table'
import { useText } from '@/ui/useText'
import { askedToDelete, askedWithLeftBehind } from './leftBehind'

export interface AccountTableProps {
  user: { uid: string; email: string; orgId: string; strukturaId?: string | null }
  allUsersDisplayList: readonly Coworker[]
  /** Those whose accounts are shown. */
  offices: readonly Stored<Organization>[]
  handleChangeUserRole: (account: Coworker, role: Role) => Promise<void>
  handleResetUserPassword: (email: string) => Promise<void>
  onToggleBlockUser: (account: Coworker) => Promise<void>
  onDeleteUser: (account: Coworker) => Promise<void>
  requestConfirm: RequestConfirm
}

type RowProps = AccountTableProps & { account: Coworker }

export function AccountTable(props: AccountTableProps) {
  const { t } = useText()

  function officeOf({ orgId }: Coworker): string {
    if (orgId === noOfficeId) return t('userMgmt.freelancer')
    if (orgId === headOfficeId) return t('sek.UserManagementView.centralaBelmaro')
    const office = props.offices.find(({ id }) => id === orgId)
    return office ? officeName(office) : t('userMgmt.officeId', { id: orgId })
  }

  const columns: Column<Coworker>[] = [
    { header: t('admin.colUser'), cell: (account) => <Person account={account} /> },
    { header: t('userMgmt.structure'), cell: officeOf },
    { header: t('admin.colRole'), cell: (account) => <RoleChoice {...props} account={account} /> },
    {
      header: t('admin.colManage'),
      align: 'right',
      cell: (account) => <AccountActions {...props} account={account} />,
    },
  ]

  return (
    <Card flush title={t('userMgmt.teamOverview')}>
      <Table
        // On phones every cell speaks for itself, and the buttons of all rows stand under each other.
        // Beside the menu of a tablet there is no room for the office.
        className="narrow:[&_td]:before:hidden narrow:[&_td:last-child]:ml-auto narrow:[&_td:nth-child(2)]:w-full @2xl/area:@max-3xl/area:[&_tr>:nth-child(2)]:hidden"
        label={t('userMgmt.teamOverview')}
        columns={columns}
        rows={props.allUsersDisplayList}
        rowKey={({ uid }) => uid}
      />
    </Card>
  )
}

function Person({ account }: { account: Coworker }) {
  const { t } = useText('userMgmt')
  return (
    <div className="flex items-center gap-2.5 py-1.5">
      <Avatar name={account.name} />
      <div className="min-w-0">
        <p className="flex items-center gap-2 font-medium">
          {account.name}
          {account.isBlocked && <Badge tone="danger">{t('switchedOff')}</Badge>}
        </p>
        <p className="caption narrow:wrap-anywhere">{account.email}</p>
      </div>
    </div>
  )
}

function RoleChoice({ account, user, handleChangeUserRole }: RowProps) {
  const { t } = useText()
  const role = account.role || 'Doradca'
  if (account.isStatic) return <Badge>{t('userMgmt.systemAccount')}</Badge>
  if (!isSuperAdminEmail(user.email) || account.uid === user.uid) {
    return <Badge tone={role === 'Doradca' ? 'neutral' : 'accent'}>{roleLabel(role)}</Badge>
  }
  const roles = [...new Set<Role>(['Doradca', 'Manager Zespołu', role])]
  return (
    <Select
      size="sm"
      className="@2xl/area:w-46"
      label={t('admin.colRole')}
      options={roles.map((value) => ({ value, label: roleLabel(value) }))}
      value={role}
      onChange={(chosen) => chosen === role || handleChangeUserRole(account, chosen)}
    />
  )
}

function AccountActions({ account, user, requestConfirm, ...handlers }: RowProps) {
  const { t } = useText()
  const name = nazwaLubEmail(account)
  const isSuperAdmin = isSuperAdminEmail(user.email)
  const isProtected = account.isStatic || account.uid === user.uid
  const maySwitch = !isSuperAdmin && !isProtected && (account.role || 'Doradca') === 'Doradca'

  async function askToSwitch() {
    const switchIt = () => handlers.onToggleBlockUser(account)
    if (account.isBlocked) return requestConfirm(t('sek.UserManagementView.wlaczycKontoPytanie', { name }), switchIt)
    const question = t('sek.UserManagementView.wylaczycKontoPytanie', { name })
    requestConfirm(await askedWithLeftBehind(question, account.uid), switchIt, 'danger')
  }

  async function askToDelete() {
    const question = `${t('userMgmt.confirmDelete')} ${name}?`
    requestConfirm(await askedToDelete(question, account.uid), () => handlers.onDeleteUser(account), 'danger')
  }

  return (
    <div className="flex items-center justify-end gap-0.5">
      {maySwitch && (
        <IconButton
          idle={!account.isBlocked}
          icon={account.isBlocked ? Lock : LockOpen}
          label={
            account.isBlocked
              ? t('sek.UserManagementView.kontoWylaczoneKliknijZebyWlaczyc')
              : t('sek.UserManagementView.wylaczKontoKlienciZostajaWBiurze')
          }
          onClick={askToSwitch}
        />
      )}
      {isSuperAdmin && !isProtected && (
        <IconButton idle icon={Trash2} label={t('userMgmt.deleteUser')} onClick={askToDelete} />
      )}
      <IconButton
        idle
        icon={KeyRound}
        label={t('userMgmt.sendPasswordReset')}
        onClick={() => handlers.handleResetUserPassword(account.email)}
      />
    </div>
  )
}
