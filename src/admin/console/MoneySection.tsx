import { Wallet } from 'lucide-react'
import { useState } from 'react'
import { formatMoney } from '@/core/amounts/formatAmounts'
import { readMoney } from '@/core/amounts/readAmounts'
import { creditAccount } from '@/exchange/pool/creditAccount'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Combobox } from '@/ui/Combobox'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { Segments } from '@/ui/Segments'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import type { ConsoleProps } from './consoleProps'

export function MoneySection({ people, requestConfirm }: Pick<ConsoleProps, 'people' | 'requestConfirm'>) {
  const { t } = useText('sek.SuperAdminDashboard')
  const [cel, setCel] = useState<'sms' | 'portfel'>('sms')
  const [id, setId] = useState('')
  const [amount, setAmount] = useState('')
  const [error, setError] = useState('')

  async function credit() {
    const kwota = Math.round((readMoney(amount) ?? 0) * 100)
    if (!(kwota > 0)) return setError(t('wpiszKwote'))
    setError('')
    const person = people.find(({ uid }) => uid === id)
    const kto = person ? [person.name, person.email].filter(Boolean).join(', ') : id
    const question = t('doladowacPytanie', { kwota: formatMoney(kwota / 100), kto })
    if (await creditAccount(requestConfirm, { cel, id, kwota }, question, t('doladowano'))) setAmount('')
  }

  return (
    <Card icon={Wallet} title={t('pieniadze')} text={t('pieniadzeOpis')}>
      <div className="flex flex-col gap-3">
        <Segments
          label={t('coDoladowac')}
          options={[
            { value: 'sms', label: t('saldoSms') },
            { value: 'portfel', label: t('portfel') },
          ]}
          value={cel}
          onChange={setCel}
        />
        <FormGrid>
          <Field label={t('komu')}>
            <Combobox
              options={people.map(({ uid, name, email }) => ({ value: uid, label: name || email, hint: email }))}
              value={id}
              onChange={setId}
            />
          </Field>
          <Field label={t('kwota')} error={error}>
            <TextInput inputMode="decimal" unit="PLN" value={amount} onChange={setAmount} />
          </Field>
        </FormGrid>
        <Button className="self-start" variant="primary" disabled={!id} onClick={credit}>
          {t('doladuj')}
        </Button>
      </div>
    </Card>
  )
}
