import { HeartPulse } from 'lucide-react'
import { tekstZgody, trybySzkody } from '@/core/claims/claimWording'
import type { ProfilIdd } from '@/core/records/user'
import { Banner } from '@/ui/Banner'
import { Checkbox } from '@/ui/Checkbox'
import { DateInput } from '@/ui/DateInput'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { useText } from '@/ui/useText'
import { profilIddKompletny } from '../distributorProfile'
import { DistributorAnswer } from '../DistributorAnswer'
import { HospitalDays } from '../HospitalDays'
import type { WizardStep } from './wizardStep'

interface Props extends WizardStep {
  /** As it is stored. */
  idd: ProfilIdd | undefined
}

/** In which role the agent helps, and whether the client lets him know of his health. */
export function RoleStep({ draft, change, facts, idd }: Props) {
  const { t } = useText()
  const { tryb, towarzystwo, inneTowarzystwa, osobowa } = facts
  return (
    <>
      {towarzystwo && inneTowarzystwa.length > 0 && (
        <Banner tone="warning">
          {t('szkody.kreator.jednoTowarzystwo', { tu: towarzystwo, inne: inneTowarzystwa.join(', ') })}
        </Banner>
      )}
      {!profilIddKompletny(idd) && (
        <section className="flex flex-col gap-3 rounded-lg bg-warning-soft px-3.5 py-3">
          <h3 className="font-semibold text-warning-text">{t('szkody.profil.pytanie')}</h3>
          <DistributorAnswer answer={draft.profil} onChange={(profil) => change({ profil })} />
        </section>
      )}
      {tryb ? (
        <section className="rounded-lg bg-fill px-3.5 py-3">
          <h3 className="caption">{t('szkody.kreator.twojaRola')}</h3>
          <p className="font-semibold">{[t(trybySzkody[tryb].labelKey), towarzystwo].filter(Boolean).join(' · ')}</p>
          <p className="text-sm text-soft">{t(trybySzkody[tryb].descriptionKey)}</p>
        </section>
      ) : (
        <p className="text-muted">{t('szkody.kreator.uzupelnijProfil')}</p>
      )}
      <p className="text-sm text-muted">{t('szkody.kreator.nicNieWychodzi')}</p>
      {osobowa && <Consent {...{ draft, change }} />}
    </>
  )
}

function Consent({ draft: { zgoda, dniSzpitala }, change }: Pick<Props, 'draft' | 'change'>) {
  const { t } = useText()
  return (
    <section className="flex flex-col gap-3 border-t pt-4">
      <h3 className="flex items-center gap-2 font-semibold">
        <HeartPulse className="text-muted" />
        {t('szkody.zgoda.tytul')}
      </h3>
      <blockquote className="rounded-lg bg-fill px-3.5 py-3">{t(tekstZgody)}</blockquote>
      <Checkbox
        label={t('szkody.zgoda.potwierdzam')}
        checked={zgoda.jest}
        onChange={(jest) => change({ zgoda: { ...zgoda, jest } })}
      />
      {zgoda.jest ? (
        <FormGrid>
          <Field label={t('szkody.zgoda.data')}>
            <DateInput past value={zgoda.data} onChange={(data) => change({ zgoda: { ...zgoda, data } })} />
          </Field>
          <HospitalDays value={dniSzpitala} onChange={(days) => change({ dniSzpitala: days })} />
        </FormGrid>
      ) : (
        <p className="text-sm text-muted">{t('szkody.zgoda.bezZgody')}</p>
      )}
    </section>
  )
}
