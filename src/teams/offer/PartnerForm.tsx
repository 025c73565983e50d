/*
 * Collects the details of one partner and hands them over once `partnerFault` finds nothing wrong.
 * The draft lives here until then; the parent receives it whole through `onAdd`, turns it into a
 * partner with an id and closes the form. Nothing is stored at this point, since the parent only
 * adds it to its own draft.
 */
import { Link, Phone } from 'lucide-react'
import { offerLimits } from '@/core/limits/offerLimits'
import { policyCategoryCatalog } from '@/core/policies/policyCategories'
import type { SetToast } from '@/ui/toastMessage'
import { Button } from '@/ui/Button'
import { ChipGroup } from '@/ui/ChipGroup'
import { FormGrid } from '@/ui/FormGrid'
import { toggled } from '@/ui/option'
import { Select } from '@/ui/Select'
import { TextInput } from '@/ui/TextInput'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { type NowyPartner, partnerFault, pustyPartner, zakresyPartnerow } from './officeOffer'
import { scopeKeys } from './offerWords'

interface Props {
  /**
   * Gets the draft as typed. Trimming, cutting to length and the id are left to `withPartner`.
   */
  onAdd: (partner: NowyPartner) => void
  onClose: () => void
  setAiToast: SetToast
}

/**
 * One text for each fault that `partnerFault` can name. These are whole paths, so they go through
 * `full`, not `t`.
 */
const faultKeys = { brak: 'panelKlienta.partner.brak', linkZly: 'panelKlienta.partner.linkZly' }

export function PartnerForm({ onAdd, onClose, setAiToast }: Props) {
  const { t } = useText('panelKlienta')
  const { t: full } = useText()
  const [draft, setDraft] = useDraft(null, '', pustyPartner)
  // Gives the four text fields their common props. The label serves as placeholder and as
  // `aria-label`, because the placeholder disappears once something is typed. Each change copies
  // the whole draft and replaces one field.
  const input = (name: 'nazwa' | 'telefon' | 'link' | 'opis', label: string, maxLength: number) => ({
    'aria-label': label,
    placeholder: label,
    maxLength,
    value: draft[name],
    onChange: (typed: string) => setDraft({ ...draft, [name]: typed }),
  })

  // A name with neither phone nor link gives "brak", and a link that is not https gives "linkZly"
  // even beside a phone number. On a fault the form stays open with what was typed. Kinds are not
  // checked, so a partner may have none.
  function add() {
    const fault = partnerFault(draft)
    if (fault) setAiToast({ type: 'error', message: full(faultKeys[fault]) })
    else onAdd(draft)
  }

  return (
    <div className="mt-2 flex flex-col gap-3 rounded-md bg-fill p-3">
      <FormGrid>
        <TextInput {...input('nazwa', t('partner.nazwaPrzyklad'), offerLimits.partnerName)} />
        <Select
          label={t('partner.zakres')}
          options={zakresyPartnerow.map((scope) => ({ value: scope, label: full(scopeKeys[scope]) }))}
          value={draft.zakres}
          onChange={(zakres) => setDraft({ ...draft, zakres })}
        />
        <TextInput icon={Phone} type="tel" {...input('telefon', t('partner.telefon'), offerLimits.partnerPhone)} />
        <TextInput icon={Link} type="url" {...input('link', t('partner.link'), offerLimits.partnerLink)} />
      </FormGrid>
      <TextInput {...input('opis', t('partner.opisPole'), offerLimits.partnerText)} />
      <div>
        <p className="mb-1.5 text-sm text-muted">{t('partner.rodzaje')}</p>
        <ChipGroup
          label={t('partner.rodzaje')}
          options={policyCategoryCatalog.map(({ id, labelKey }) => ({ value: id as string, label: full(labelKey) }))}
          value={draft.rodzaje}
          onChange={(kind) => setDraft({ ...draft, rodzaje: toggled(draft.rodzaje, kind) })}
        />
      </div>
      <div className="flex gap-2">
        <Button variant="primary" onClick={add}>
          {full('szkody.dodaj')}
        </Button>
        <Button onClick={onClose}>{t('anuluj')}</Button>
      </div>
    </div>
  )
}
