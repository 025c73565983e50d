import { ShieldCheck } from 'lucide-react'
import { delegationScopeKeys } from '@/core/people/delegationRules'
import type { DelegationScopeKey, SecretariatRequest } from '@/core/records/secretariat'
import { Banner } from '@/ui/Banner'
import { useText } from '@/ui/useText'
import { substitutionScope } from '../requests'

const scopeKeys: Record<DelegationScopeKey, string> = {
  calendar: 'sek.BossRequestsInbox.zakresKalendarz',
  clients: 'sek.BossRequestsInbox.zakresKlienci',
  notes: 'sek.BossRequestsInbox.zakresNotatki',
  finance: 'sek.BossRequestsInbox.zakresFinanse',
}

/** What the adviser opens to a substitute by agreeing. */
export function WhatYouGive({ substitute }: { substitute: NonNullable<SecretariatRequest['substitute']> }) {
  const { t } = useText()
  const scope = substitutionScope(substitute)
  const seen = delegationScopeKeys.filter((key) => scope[key]).map((key) => t(scopeKeys[key]))

  return (
    <Banner icon={ShieldCheck} title={t('bossInbox.whatYouGive')}>
      <p>
        {substitute.name} {t('sek.BossRequestsInbox.zobaczy')}{' '}
        {seen.join(', ') || t('sek.BossRequestsInbox.nicPustyZakres')}.
      </p>
      <p>
        {t('sek.BossRequestsInbox.dostepWygasnieSam')} <b className="date">{substitute.until}</b>
        {t('sek.BossRequestsInbox.mozeszGoOdebracWczesniejWUstawieniach')}
      </p>
    </Banner>
  )
}
