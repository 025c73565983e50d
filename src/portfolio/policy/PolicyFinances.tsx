import { formatMoney } from '@/core/amounts/formatAmounts'
import {
  estimateCommission,
  isGroupPolicy,
  isPaidByHead,
  paymentMethodKeys,
  usualCommission,
} from '@/core/policies/policies'
import type { EditedPolicy } from './policyForm'
import { readMoney } from '@/core/amounts/readAmounts'
import type { Lead } from '@/core/records/lead'
import type { CommissionType, PaymentFrequency, PaymentMethod } from '@/core/records/policy'
import { withColon } from '@/core/texts/text'
import { Card } from '@/ui/Card'
import { Field } from '@/ui/Field'
import { Segments } from '@/ui/Segments'
import { Select } from '@/ui/Select'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import {
  type ChangeForm,
  editPolicy,
  type Rates,
  refreshInstalment,
  setCommissionType,
  settleInstalment,
  typeInstalment,
} from '../client/clientForm'
import { portfolioAnchors } from '../portfolioAnchors'

interface Props {
  policy: EditedPolicy
  lead: Lead
  instalment: string
  edit: (change: ChangeForm) => void
  rates: Rates
}

const frequencyKeys: Record<PaymentFrequency, string> = {
  monthly: 'portfolio.monthly',
  quarterly: 'portfolio.quarterly',
  semi_annual: 'portfolio.semiAnnual',
  annual: 'portfolio.annual',
}

const { company_transfer: _forCompanies, ...personalMethodKeys } = paymentMethodKeys

const instalmentKeys: Partial<Record<string, string>> = {
  monthly: 'portfolio.installmentMonthly',
  quarterly: 'portfolio.installmentQuarterly',
}

/** What the policy costs, and what it earns. */
export function PolicyFinances({ policy, lead, instalment, edit, rates }: Props) {
  const { t } = useText()
  const currency = t('dashboard.currency')
  const set = (changes: Partial<EditedPolicy>) => edit(editPolicy(changes))
  const optionsOf = <Value extends string>(keys: Partial<Record<Value, string>>) =>
    Object.entries<string>(keys as Record<string, string>).map(([value, key]) => ({
      value: value as Value,
      label: t(key),
    }))
  const isGroup = isGroupPolicy(lead, policy)
  const isByHead = isPaidByHead(lead, policy)
  const frequency = policy.paymentFrequency || 'monthly'
  const instalmentLabel = isByHead
    ? t('portfolio.memberPremium')
    : t(instalmentKeys[frequency] ?? 'portfolio.installment')

  return (
    <div className="flex flex-col gap-3">
      <Card title={t('portfolio.finances')}>
        <div className="grid grid-cols-1 gap-x-4 gap-y-3 @lg/area:grid-cols-2 wide:grid-cols-1">
          <Field label={t('portfolio.paymentFreq')}>
            {isByHead ? (
              <p className="py-1.5">{t('portfolio.monthlyGroup')}</p>
            ) : (
              <Select
                options={optionsOf(frequencyKeys)}
                value={frequency === 'yearly' ? '' : frequency}
                onChange={(paymentFrequency) =>
                  edit((form) => refreshInstalment(editPolicy({ paymentFrequency })(form)))
                }
              />
            )}
          </Field>
          <Field label={instalmentLabel}>
            <TextInput
              inputMode="decimal"
              placeholder="0.00"
              unit={currency}
              className="num"
              value={instalment}
              onChange={(typed) => edit(typeInstalment(typed))}
              onBlur={() => edit(settleInstalment)}
            />
          </Field>
          <Field label={t('portfolio.paymentMethod')}>
            {isByHead ? (
              <p className="py-1.5">{t('portfolio.companyTransfer')}</p>
            ) : (
              <Select
                options={optionsOf<PaymentMethod>(isGroup ? paymentMethodKeys : personalMethodKeys)}
                value={policy.paymentMethod || (isGroup ? 'company_transfer' : 'manual')}
                onChange={(paymentMethod) => set({ paymentMethod })}
              />
            )}
          </Field>
          <Field label={t('portfolio.sumInsured')}>
            <TextInput
              inputMode="decimal"
              placeholder="0.00"
              unit={currency}
              className="num"
              value={policy.sumInsured}
              onChange={(sumInsured) => set({ sumInsured })}
            />
          </Field>
        </div>
        <p className="mt-3 flex items-baseline justify-between gap-3 rounded-md bg-fill px-3 py-2">
          <span className="text-sm text-muted">
            {t('portfolio.annualSum')}
            {isByHead && ` (${withColon(t('portfolio.persons'))} ${policy.members.length})`}
          </span>
          <span className="num text-md font-semibold">{formatMoney(readMoney(policy.premium), currency)}</span>
        </p>
      </Card>
      <Commission policy={policy} isGroup={isGroup} edit={edit} rates={rates} />
    </div>
  )
}

function Commission({ policy, isGroup, edit, rates }: Pick<Props, 'policy' | 'edit' | 'rates'> & { isGroup: boolean }) {
  const { t } = useText()
  const type: CommissionType = policy.commissionType === 'inkaso' ? 'inkaso' : 'upfront'
  const kind = isGroup ? t('portfolio.commissionGroup') : t('portfolio.commissionIndividual')
  const usual = usualCommission(policy, isGroup, rates)
  const set = (changes: Partial<EditedPolicy>) => edit(editPolicy(changes))

  return (
    <Card title={`${t('portfolio.commissionTitle')} (${kind})`}>
      <div className="flex flex-col gap-3">
        <Segments
          block
          label={t('portfolio.commissionTitle')}
          options={[
            { value: 'upfront', label: t('portfolio.upfront') },
            { value: 'inkaso', label: t('portfolio.inkaso') },
          ]}
          value={type}
          onChange={(chosen) => edit(setCommissionType(chosen))}
        />
        <div className="grid grid-cols-2 gap-4">
          <Field label={t('portfolio.yourPercent')}>
            <TextInput
              inputMode="decimal"
              unit="%"
              className="num"
              placeholder={String(usual.commissionPercent || 0)}
              value={policy.commissionPercent}
              onChange={(commissionPercent) => set({ commissionPercent })}
            />
          </Field>
          <Field label={type === 'inkaso' ? t('portfolio.premiaLabel') : t('portfolio.bonusLabel')}>
            <TextInput
              inputMode="decimal"
              unit="%"
              className="num"
              placeholder={String((!policy.commissionPercent && usual.commissionBonus) || 0)}
              value={policy.commissionBonus}
              onChange={(commissionBonus) => set({ commissionBonus })}
            />
          </Field>
        </div>
        <p
          id={portfolioAnchors.earnings}
          className="flex flex-wrap items-baseline justify-between gap-x-3 rounded-md bg-success-soft px-3 py-2 text-success-text"
        >
          <span className="text-sm">{t('portfolio.estimatedEarnings')}</span>
          <span className="num text-md font-semibold">
            + {formatMoney(estimateCommission(policy, { isGroup, prefs: rates }).amount, t('dashboard.currency'))}
            {type === 'inkaso' && ` / ${t('portfolio.perMonth')}`}
          </span>
        </p>
      </div>
    </Card>
  )
}
