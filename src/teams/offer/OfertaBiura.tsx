/*
 * Edits an office's offer: fixed services, items of its own and recommended partners. All changes
 * gather in one draft that starts from `offerToEdit`, and nothing is stored until the save button
 * hands the opened and edited versions to `onSave`. The rules for adding to the lists and for the
 * mortgage statement come from `officeOffer`; this component applies their results and reports
 * failures as toasts. The tick for the statement is held apart from the draft, because what is
 * stored is a date and a person, not a yes or no.
 */
import { Handshake, Plus, X } from 'lucide-react'
import { useState } from 'react'
import type { FormDraft } from '@/core/merging/mergeForm'
import { offerLimits } from '@/core/limits/offerLimits'
import { policyCategoryLabel } from '@/core/policies/policyCategories'
import type { OfertaKlienta, PartnerOferty } from '@/core/records/organization'
import { withColon } from '@/core/texts/text'
import { dataPl } from '@/core/time/formatDates'
import { StoredFields } from '@/ui/StoredFields'
import type { SetToast } from '@/ui/toastMessage'
import { failureText } from '@/core/texts/userError'
import { formatPhone } from '@/core/contact/phoneNumbers'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Checkbox } from '@/ui/Checkbox'
import { IconButton } from '@/ui/IconButton'
import { TextInput } from '@/ui/TextInput'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { offerToEdit, offerToSave, uslugiOfertyKlienta, withOwnItem, withPartner } from './officeOffer'
import { serviceKeys, scopeKeys } from './offerWords'
import { PartnerForm } from './PartnerForm'

interface Props {
  /** As stored. */
  oferta: OfertaKlienta | null | undefined
  /**
   * Written into the mortgage statement as the person who made it, when no earlier statement is
   * kept.
   */
  email: string
  /** Gives whether it was saved. */
  onSave: (draft: FormDraft<OfertaKlienta>) => Promise<boolean>
  setAiToast: SetToast
  /**
   * Replaces the standard heading, as `opis` does the text under it. An empty string counts as
   * given, since `??` falls back only on null or undefined.
   */
  tytul?: string
  opis?: string
}

/** What clients find in their panel beside insurance, and the partners recommended to them. */
export function OfertaBiura({ oferta, email, onSave, setAiToast, tytul, opis }: Props) {
  // `t` looks up keys inside "panelKlienta", `full` takes whole paths such as those in
  // `serviceKeys`. Mixing them up would look for a key that is not there.
  const { t } = useText('panelKlienta')
  const { t: full } = useText()
  const stored = offerToEdit(oferta)
  // `opened` is the version the editing began from. It goes to `onSave` beside the edited one, so
  // that saving can tell what was changed here.
  const [offer, setOffer, { opened, startAnew }] = useDraft(null, '', stored)
  // Null means the box has not been touched, and then the stored statement decides. Once unticked
  // it is false, which `??` keeps, so a stored statement does not tick it again.
  const [registered, setIsRegistered] = useState<boolean | null>(null)
  const isRegistered = registered ?? Boolean(stored.oswiadczenieKnf)
  const [newItem, setNewItem] = useDraft(null, '', '')
  const [isAddingPartner, setIsAddingPartner] = useState(false)
  const { wlasne = [], partnerzy = [] } = offer

  // `withOwnItem` gives back the very same array when it adds nothing, so comparing references is
  // enough to notice a refusal. The typed text then stays in the field; it is cleared only after
  // an item was added.
  function addItem() {
    const items = withOwnItem(wlasne, newItem)
    if (items === wlasne) return
    setOffer({ ...offer, wlasne: [...items] })
    setNewItem('')
  }

  // The check has to come first: `offerToSave` would itself make a statement out of the email and
  // the current time, whether or not the box was ticked.
  async function save() {
    if (offer.kredytHipoteczny && !isRegistered) {
      return setAiToast({ type: 'error', message: t('oferta.knfWymagane') })
    }
    try {
      // When `onSave` gives false the draft and the tick stay as they are, and no toast is shown
      // from here. After a successful save both start anew, so the box follows the stored
      // statement again.
      if (!(await onSave({ opened, edited: offerToSave(offer, email) }))) return
      startAnew()
      setIsRegistered(null)
      setAiToast({ type: 'success', message: full('szkody.zapisano') })
    } catch (error) {
      console.error('[OfertaBiura]', error)
      setAiToast({ type: 'error', message: failureText(error, full('szkody.sprawa.bladZapisu')) })
    }
  }

  // The statement box is there only while mortgages are offered, and the date and name under it
  // come from the stored offer, not the draft. Removing an item or partner changes the draft
  // alone. Adding is disabled at the limits, and `withOwnItem` checks its own limit again.
  return (
    <Card id="oferta-biura" icon={Handshake} title={tytul ?? t('oferta.tytul')} text={opis ?? t('oferta.opis')}>
      <StoredFields className="flex flex-col gap-5">
        <div className="flex flex-col gap-2">
          {uslugiOfertyKlienta.map((service) => (
            <Checkbox
              key={service}
              label={full(serviceKeys[service])}
              checked={offer[service]}
              onChange={(isOffered) => setOffer({ ...offer, [service]: isOffered })}
            />
          ))}
          {offer.kredytHipoteczny && (
            <div className="rounded-md bg-warning-soft p-3">
              <Checkbox label={t('oferta.knf')} checked={isRegistered} onChange={setIsRegistered} />
              {stored.oswiadczenieKnf && (
                <p className="caption mt-1">
                  {t('oferta.knfData', {
                    data: dataPl(stored.oswiadczenieKnf.data),
                    kto: stored.oswiadczenieKnf.kto,
                  })}
                </p>
              )}
            </div>
          )}
        </div>

        <section>
          <h3 className="mb-1.5 font-medium">{t('oferta.wlasne')}</h3>
          <ul className="divide-y empty:hidden">
            {wlasne.map((item) => (
              <li key={item.id} className="flex items-center justify-between gap-2 py-1">
                {item.nazwa}
                <IconButton
                  idle
                  icon={X}
                  label={`${withColon(full('szkody.usun'))} ${item.nazwa}`}
                  onClick={() => setOffer({ ...offer, wlasne: wlasne.filter((other) => other !== item) })}
                />
              </li>
            ))}
          </ul>
          <div className="mt-2 flex max-w-lg gap-2">
            <TextInput
              size="md"
              aria-label={t('oferta.wlasneNowa')}
              placeholder={t('oferta.wlasneNowa')}
              maxLength={offerLimits.ownName}
              disabled={wlasne.length >= offerLimits.own}
              value={newItem}
              onChange={setNewItem}
              onEnter={addItem}
            />
            <Button icon={Plus} disabled={wlasne.length >= offerLimits.own} onClick={addItem}>
              {full('szkody.dodaj')}
            </Button>
          </div>
        </section>

        <section>
          <h3 className="font-medium">{t('partner.tytul')}</h3>
          <p className="mb-1.5 text-sm text-muted">{t('partner.opis')}</p>
          <ul className="divide-y empty:hidden">
            {partnerzy.map((partner) => (
              <Partner
                key={partner.id}
                partner={partner}
                onRemove={() => setOffer({ ...offer, partnerzy: partnerzy.filter((other) => other !== partner) })}
              />
            ))}
          </ul>
          {isAddingPartner ? (
            <PartnerForm
              setAiToast={setAiToast}
              onClose={() => setIsAddingPartner(false)}
              onAdd={(draft) => {
                // The list need not grow: a name that gives an id already present replaces that
                // partner, as "warsztat a" does for "Warsztat Ą".
                setOffer({ ...offer, partnerzy: [...withPartner(partnerzy, draft)] })
                setIsAddingPartner(false)
              }}
            />
          ) : (
            <Button
              icon={Plus}
              className="mt-2"
              disabled={partnerzy.length >= offerLimits.partners}
              onClick={() => setIsAddingPartner(true)}
            >
              {t('partner.dodaj')}
            </Button>
          )}
        </section>

        <Button variant="primary" size="lg" className="self-start narrow:w-full" onClick={save}>
          {full('szkody.zapisz')}
        </Button>
      </StoredFields>
    </Card>
  )
}

function Partner({ partner, onRemove }: { partner: PartnerOferty; onRemove: () => void }) {
  const { t } = useText()
  const { nazwa, zakres, rodzaje, telefon, link, opis } = partner
  // A stored scope that has no key is shown as it stands, so the line is never left without one.
  const scope = scopeKeys[zakres] ? t(scopeKeys[zakres]) : zakres
  // With no kinds chosen this is an empty string, and the separator before it is left out too.
  const kinds = rodzaje.map((kind) => policyCategoryLabel(kind, t)).join(', ')
  // Empty contact details are filtered out before joining, so a partner with only a phone number
  // gets no stray dots.
  return (
    <li className="flex items-start justify-between gap-2 py-2">
      <div className="min-w-0">
        <p>
          <span className="font-medium">{nazwa}</span> · {scope}
          {kinds && ` · ${kinds}`}
        </p>
        <p className="caption wrap-anywhere">{[formatPhone(telefon), link, opis].filter(Boolean).join(' · ')}</p>
      </div>
      <IconButton idle icon={X} label={`${withColon(t('szkody.usun'))} ${nazwa}`} onClick={onRemove} />
    </li>
  )
}
