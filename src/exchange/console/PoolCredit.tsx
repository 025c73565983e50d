import { PiggyBank } from 'lucide-react'
import { useState } from 'react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import { formatMoney } from '@/core/amounts/formatAmounts'
import { organizationsCollection, structuresCollection } from '@/core/database/paths'
import { officeName } from '@/core/people/officeName'
import { readMoney } from '@/core/amounts/readAmounts'
import type { PoolLevel } from '@/core/records/exchange'
import type { Organization, Struktura } from '@/core/records/organization'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Combobox } from '@/ui/Combobox'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { toldApart } from '@/ui/option'
import { Segments } from '@/ui/Segments'
import { TextInput } from '@/ui/TextInput'
import { useList } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { creditAccount } from '../pool/creditAccount'

export function PoolCredit({ requestConfirm }: { requestConfirm: RequestConfirm }) {
  const { t } = useText('sek.GieldaKonsola')
  const { records: offices } = useList<Organization>([organizationsCollection])
  const { records: structures } = useList<Struktura>([structuresCollection])
  const [level, setLevel] = useState<PoolLevel>('biuro')
  const [id, setId] = useState('')
  const [amount, setAmount] = useState('')
  const pools =
    level === 'biuro'
      ? toldApart(offices.map((office) => ({ value: office.id, label: officeName(office), hint: office.id })))
      : structures.map((structure) => ({ value: structure.id, label: structure.nazwa }))
  const kwota = readMoney(amount) ?? 0

  async function credit() {
    const name = pools.find(({ value }) => value === id)?.label ?? id
    const question = t('doladowacPytanie', { kwota: formatMoney(kwota), nazwa: name })
    const order = { cel: level, id, kwota: Math.round(kwota * 100) }
    if (await creditAccount(requestConfirm, order, question, t('doladowano'))) setAmount('')
  }

  return (
    <Card icon={PiggyBank} title={t('pule')} text={t('puleOpis')}>
      <div className="flex flex-col gap-3">
        <Segments
          label={t('czyjaPula')}
          options={[
            { value: 'biuro', label: t('pulaBiura') },
            { value: 'struktura', label: t('pulaStruktury') },
          ]}
          value={level}
          onChange={(chosen) => {
            setLevel(chosen)
            setId('')
          }}
        />
        <FormGrid>
          <Field label={t('czyjaPula')}>
            <Combobox options={pools} value={id} onChange={setId} />
          </Field>
          <Field label={t('kwota')}>
            <TextInput inputMode="decimal" unit="PLN" value={amount} onChange={setAmount} />
          </Field>
        </FormGrid>
        <Button className="self-start" variant="primary" disabled={!id || !(kwota > 0)} onClick={credit}>
          {t('doladuj')}
        </Button>
      </div>
    </Card>
  )
}
