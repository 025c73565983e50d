import { Undo2, UserRound, UsersRound } from 'lucide-react'
import { bossNames } from '@/core/people/delegationRules'
import type { ActingAs } from '@/core/records/secretariat'
import { Button } from '@/ui/Button'
import { Select } from '@/ui/Select'
import { useText } from '@/ui/useText'
import { AccountBar } from './AccountBar'

interface Props {
  actingAs: ActingAs | null
  /** What she does on this screen is her own, whoever is chosen. */
  isOwnScreen: boolean
  delegations: readonly ActingAs[]
  setActingAs: (boss: ActingAs | null) => void
  ownName: string
}

const self = 'self'

/** An assistant chooses for whom she is working. */
export function DelegationBar({ actingAs, isOwnScreen, delegations, setActingAs, ownName }: Props) {
  const { t } = useText('delegation')
  const nameOf = bossNames(delegations)
  const look =
    actingAs && !isOwnScreen
      ? ({ icon: UsersRound, tone: 'accent', caption: t('barActing'), name: nameOf(actingAs) } as const)
      : { icon: UserRound, caption: t('barSelf'), name: ownName }

  return (
    <AccountBar {...look}>
      {actingAs && (
        <Button variant="ghost" icon={Undo2} className="narrow:hidden" onClick={() => setActingAs(null)}>
          {t('backToSelf')}
        </Button>
      )}
      <Select
        label={t('chooseAccount')}
        size="md"
        className="w-44 @2xl/area:w-64"
        options={[
          { value: self, label: t('optionSelf') },
          ...delegations.map((boss) => ({ value: boss.bossUid, label: t('optionOnBehalf', { name: nameOf(boss) }) })),
        ]}
        value={actingAs?.bossUid ?? self}
        onChange={(uid) => setActingAs(delegations.find(({ bossUid }) => bossUid === uid) ?? null)}
      />
    </AccountBar>
  )
}
