import { Plus } from 'lucide-react'
import { useState } from 'react'
import { slowoRodzaju } from '@/core/claims/claimWording'
import { towarzystwaUbezpieczen } from '@/core/policies/insurers'
import type { ClaimKindId } from '@/core/records/claim'
import { Button } from '@/ui/Button'
import { Checkbox } from '@/ui/Checkbox'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { FormGrid } from '@/ui/FormGrid'
import { useText } from '@/ui/useText'
import { nowaPolisaReczna, type PolisaReczna } from './claimDraft'

const suggestionsId = 'szkody-towarzystwa'
const emptyPolicy = { towarzystwo: '', produkt: '', numer: '', ocSprawcy: false }

interface Props {
  rodzaj: ClaimKindId | ''
  onDodaj: (policy: PolisaReczna) => void
}

/** For a policy that pays but is nobody's here, such as that of the party at fault. */
export function PolisaSpozaPortfela({ rodzaj, onDodaj }: Props) {
  const { t } = useText()
  const [form, setForm] = useState<typeof emptyPolicy | null>(null)
  if (!form) {
    return (
      <Button icon={Plus} onClick={() => setForm(emptyPolicy)}>
        {t(slowoRodzaju('polisaSpoza', rodzaj))}
      </Button>
    )
  }

  const change = (values: Partial<typeof emptyPolicy>) => setForm({ ...form, ...values })
  function add(policy: typeof emptyPolicy) {
    onDodaj(nowaPolisaReczna(policy))
    setForm(null)
  }

  return (
    <div className="flex w-full flex-col gap-3 rounded-lg bg-fill p-3.5">
      <FormGrid columns={3}>
        <PoleTekstowe
          etykieta={t('szkody.kreator.towarzystwo')}
          tryb="krotkie"
          max={120}
          lista={suggestionsId}
          value={form.towarzystwo}
          onChange={(towarzystwo) => change({ towarzystwo })}
        />
        <PoleTekstowe
          etykieta={t('szkody.kreator.produkt')}
          tryb="krotkie"
          max={200}
          value={form.produkt}
          onChange={(produkt) => change({ produkt })}
        />
        <PoleTekstowe
          etykieta={t('szkody.kreator.numer')}
          tryb="kod"
          max={60}
          value={form.numer}
          onChange={(numer) => change({ numer })}
        />
      </FormGrid>
      <datalist id={suggestionsId}>
        {towarzystwaUbezpieczen.map((name) => (
          <option key={name} value={name} />
        ))}
      </datalist>
      {['komunikacja', ''].includes(rodzaj) && (
        <Checkbox
          label={t('szkody.kreator.ocSprawcy')}
          checked={form.ocSprawcy}
          onChange={(ocSprawcy) => change({ ocSprawcy })}
        />
      )}
      <Button saves className="self-start" disabled={!form.towarzystwo.trim()} onClick={() => add(form)}>
        {t('szkody.dodaj')}
      </Button>
    </div>
  )
}
