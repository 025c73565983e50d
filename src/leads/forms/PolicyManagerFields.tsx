import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { FormGrid } from '@/ui/FormGrid'
import { useText } from '@/ui/useText'
import type { leadInputs } from './leadInputs'

/** Whom to ask at a company. Apart, so that nobody takes her phone number for the company's. */
export function PolicyManagerFields({ input }: { input: ReturnType<typeof leadInputs> }) {
  const { t } = useText('addLead')
  return (
    <div role="group" aria-label={t('policyManager')} className="mt-4 border-t pt-3">
      <h3 className="mb-2 text-sm font-semibold">{t('policyManager')}</h3>
      <FormGrid columns={3}>
        <PoleTekstowe etykieta={t('fullName')} {...input('managerName')} />
        <PoleTekstowe etykieta={t('phone')} {...input('managerPhone')} />
        <PoleTekstowe etykieta={t('email')} {...input('managerEmail')} />
      </FormGrid>
    </div>
  )
}
