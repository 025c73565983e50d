import { UserRoundX } from 'lucide-react'
import { allowsScope, delegationScopeKeys, intakeOptions } from '@/core/people/delegationRules'
import type { Delegation } from '@/core/records/secretariat'
import { warsawToday } from '@/core/time/today'
import { Avatar } from '@/ui/Avatar'
import { Badge } from '@/ui/Badge'
import { IconButton } from '@/ui/IconButton'
import { RadioGroup } from '@/ui/RadioGroup'
import { useText } from '@/ui/useText'
import { scopeTexts } from './scopeTexts'

interface Props {
  delegation: Delegation
  onIntake: (intake: string) => void
  onRevoke: () => void
}

export function ActiveGrant({ delegation, onIntake, onRevoke }: Props) {
  const { t } = useText()
  const { assistantName, assistantEmail, intake, temporary, startsAt, consents } = delegation
  const name = assistantName || assistantEmail
  const scopes = delegationScopeKeys.filter((key) => allowsScope(delegation, key))

  return (
    <article aria-label={name} className="flex flex-col gap-3 rounded-md bg-fill p-3">
      <div className="flex items-center gap-2.5">
        <Avatar name={name} />
        <div className="min-w-0 flex-1">
          <p className="truncate font-medium">{name}</p>
          {assistantName && <p className="caption truncate">{assistantEmail}</p>}
        </div>
        <IconButton label={t('delegation.revoke')} icon={UserRoundX} variant="danger-quiet" onClick={onRevoke} />
      </div>
      <div className="flex flex-wrap gap-1.5 empty:hidden">
        {scopes.map((key) => (
          <Badge key={key} tone="outline">
            {t(scopeTexts[key].label)}
          </Badge>
        ))}
        {startsAt && startsAt > warsawToday() && (
          <Badge tone="info">{t('delegation.startsAt', { data: startsAt })}</Badge>
        )}
        {temporary && (
          <Badge tone="warning">
            {t('sek.BossRequestsInbox.dostepWygasnieSam')} {consents?.at(-1)?.expiresAt ?? delegation.expiresAt}
          </Badge>
        )}
      </div>
      <RadioGroup
        label={t('delegation.intakeTitle')}
        options={intakeOptions(t).map(({ id, label, hint }) => ({ value: id, label, hint }))}
        value={intake ?? 'all'}
        onChange={onIntake}
      />
      <p className="caption">{t('delegation.intakeFoot')}</p>
    </article>
  )
}
