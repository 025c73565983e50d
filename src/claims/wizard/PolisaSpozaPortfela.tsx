import { Plus } from 'lucide-react'
import { slowoRodzaju } from '@/core/claims/claimWording'
import { towarzystwaUbezpieczen } from '@/core/policies/insurers'
import type { ClaimKindId } from '@/core/records/claim'
import { Button } from '@/ui/Button'
import { Checkbox } from '@/ui/Checkbox'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { FormGrid } from '@/ui/FormGrid'
import { useText } from '@/ui/useText'
import { withTypedPolicy } from './claimDraft'
import type { WizardStep } from './wizardStep'

const suggestionsId = 'szkody-towarzystwa'
const emptyPolicy = { towarzystwo: '', produkt: '', numer: '', ocSprawcy: false }

interface Props extends Pick<WizardStep, 'draft' | 'change'> {
  rodzaj: ClaimKindId | ''
}

/** For a policy that pays but is nobody's here, such as that of the party at fault. */
export function PolisaSpozaPortfela({ rodzaj, draft, change: changeDraft }: Props) {
  const { t } = useText()
  const form = draft.wpisywana
  const setForm = (wpisywana: typeof form) => changeDraft({ wpisywana })
  if (!form) {
    return (
      <Button icon={Plus} onClick={() => setForm(emptyPolicy)}>
        {t(slowoRodzaju('polisaSpoza', rodzaj))}
      </Button>
    )
  }

  const change = (values: Partial<typeof emptyPolicy>) => setForm({ ...form, ...values })
  const add = () => changeDraft(withTypedPolicy(draft))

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
          onEnter={add}
        />
        <PoleTekstowe
          etykieta={t('szkody.kreator.produkt')}
          tryb="krotkie"
          max={200}
          value={form.produkt}
          onChange={(produkt) => change({ produkt })}
          onEnter={add}
        />
        <PoleTekstowe
          etykieta={t('szkody.kreator.numer')}
          tryb="kod"
          max={60}
          value={form.numer}
          onChange={(numer) => change({ numer })}
          onEnter={add}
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
      <Button saves className="self-start" disabled={!form.towarzystwo.trim()} onClick={add}>
        {t('szkody.dodaj')}
      </Button>
    </div>
  )
}
