import { UserRoundCheck } from 'lucide-react'
import { useEffect, useState } from 'react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import type { Stored } from '@/core/database/documents'
import type { Delegation, DelegationScope } from '@/core/records/secretariat'
import { errorMessage, failureText } from '@/core/texts/userError'
import { db } from '@/platform/database'
import {
  type DelegationParty,
  grantDelegation,
  listenBossDelegations,
  revokeDelegation,
  setDelegationIntake,
} from '../delegations'
import { Banner } from '@/ui/Banner'
import { Card } from '@/ui/Card'
import { useText } from '@/ui/useText'
import { ActiveGrant } from './ActiveGrant'
import { NewGrant } from './NewGrant'

interface Props {
  user: DelegationParty & { email: string }
  userOrgId: string
  requestConfirm: RequestConfirm
}

export function DelegationPanel({ user, userOrgId, requestConfirm }: Props) {
  const { t } = useText('delegation')
  const [grants, setGrants] = useState<Stored<Delegation>[]>([])
  const [message, setMessage] = useState<{ tone: 'success' | 'danger'; text: string } | null>(null)
  const active = grants.filter(({ status }) => status === 'active')

  useEffect(() => listenBossDelegations(db, user.uid, setGrants), [user.uid])

  async function grant(assistant: DelegationParty, scope: DelegationScope): Promise<boolean> {
    setMessage(null)
    try {
      await grantDelegation(db, user, assistant, userOrgId, scope, user.email)
      setMessage({ tone: 'success', text: t('granted', { name: assistant.name }) })
      return true
    } catch (error) {
      console.warn('[DOSTĘP ASYSTENTKI] nadanie:', errorMessage(error))
      setMessage({ tone: 'danger', text: failureText(error, t('grantError')) })
      return false
    }
  }

  async function revoke({ assistantUid }: Delegation) {
    setMessage(null)
    try {
      await revokeDelegation(db, user.uid, assistantUid, user.email)
    } catch (error) {
      console.warn('[DOSTĘP ASYSTENTKI] odebranie:', errorMessage(error))
      setMessage({ tone: 'danger', text: failureText(error, t('revokeError')) })
    }
  }

  const changeIntake = (delegation: Delegation, intake: string) =>
    setDelegationIntake(db, delegation, intake, user.email).catch((error: unknown) =>
      setMessage({ tone: 'danger', text: errorMessage(error) }),
    )

  return (
    <Card icon={UserRoundCheck} title={t('title')} text={t('subtitle')}>
      <div className="flex flex-col gap-4">
        {active.length > 0 && (
          <section className="flex flex-col gap-2">
            <h3 className="text-sm font-medium text-soft">{t('activeList')}</h3>
            {active.map((delegation) => (
              <ActiveGrant
                key={delegation.id}
                delegation={delegation}
                onIntake={(intake) => changeIntake(delegation, intake)}
                onRevoke={() => requestConfirm(t('revokeConfirm'), () => revoke(delegation), 'danger')}
              />
            ))}
          </section>
        )}
        <NewGrant ownEmail={user.email} orgId={userOrgId} onGrant={grant} />
        {message && <Banner tone={message.tone}>{message.text}</Banner>}
      </div>
    </Card>
  )
}
