import type { Stored } from '@/core/database/documents'
import { officeName } from '@/core/people/officeName'
import { withColon } from '@/core/texts/text'
import type { NewUser } from './users/registerUser'
import type { Organization } from '@/core/records/organization'
import { isSuperAdminEmail } from '@/core/people/roles'
import { getImposedAgentAdding } from '@/core/people/structurePolicy'
import type { ActionReport } from '@/ui/toastMessage'
import { Page } from '@/ui/Page'
import { StatGroup } from '@/ui/StatGroup'
import { StatTile } from '@/ui/StatTile'
import { useText } from '@/ui/useText'
import { ZgloszenieAgentaMenadzera } from './agents/ZgloszenieAgentaMenadzera'
import { AccountTable, type AccountTableProps } from './users/AccountTable'
import { NewAccountForm } from './users/NewAccountForm'

interface Props extends AccountTableProps {
  orgData: Stored<Organization> | null
  handleRegisterUser: (newUser: NewUser) => Promise<ActionReport>
}

export function UserManagementView({ orgData, handleRegisterUser, ...table }: Props) {
  const { user, allUsersDisplayList: accounts } = table
  const { t } = useText('userMgmt')
  const isSuperAdmin = isSuperAdminEmail(user.email)
  const managers = accounts.filter(({ role }) => role === 'Manager Zespołu')

  return (
    <Page
      title={t('title')}
      text={
        isSuperAdmin ? t('superAdminPanel') : `${withColon(t('office'))} ${orgData ? officeName(orgData) : user.orgId}`
      }
    >
      <StatGroup>
        <StatTile label={t('systemAccounts')} value={accounts.length} />
        {isSuperAdmin && <StatTile label={t('managers')} value={managers.length} />}
      </StatGroup>
      {!isSuperAdmin && getImposedAgentAdding(orgData) ? (
        <ZgloszenieAgentaMenadzera orgData={orgData} orgId={user.orgId} user={user} />
      ) : (
        <NewAccountForm isSuperAdmin={isSuperAdmin} onCreate={handleRegisterUser} />
      )}
      <AccountTable {...table} />
    </Page>
  )
}
