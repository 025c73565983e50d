import { Pencil } from 'lucide-react'
import { useState } from 'react'
import { toLowerTrimmed } from '@/core/contact/emails'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { hasAnnualAmount } from '@/core/leads/sale'
import type { Lead } from '@/core/records/lead'
import type { Coworker } from '@/core/records/user'
import { DateInput } from '@/ui/DateInput'
import { Dialog } from '@/ui/Dialog'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { GlownyMikrofon, type PoleMikrofonu } from '@/ui/dictation/GlownyMikrofon'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Select } from '@/ui/Select'
import { TextInput } from '@/ui/TextInput'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { ClientTypeSwitch } from './ClientTypeSwitch'
import { leadInputs, type LeadText } from './leadInputs'
import { PolicyManagerFields } from './PolicyManagerFields'
import { SourceSelect } from './SourceSelect'
import { type Edited, editedFields, type LeadEdit, leadEditOf } from './updateLead'

interface Props {
  lead: Lead
  /** To whom it can be handed over: nobody for a person who may not do that. */
  agentsList: readonly Coworker[]
  /** He has stayed with an office that the user has left, and which alone may give him to somebody else. */
  isKeptElsewhere: boolean
  /** For an assistant without the finance scope. */
  hidesAmount: boolean
  onSave: (leadId: string, edited: Edited) => unknown
  onClose: () => void
}

const dictatedFields: readonly (PoleMikrofonu & { klucz: LeadText })[] = [
  { klucz: 'name', opis: 'imię i nazwisko', typ: 'imie' },
  { klucz: 'companyName', opis: 'firma / miejsce pracy', typ: 'imie' },
  { klucz: 'nip', opis: 'NIP', typ: 'nip' },
  { klucz: 'phone', opis: 'telefon', typ: 'telefon' },
  { klucz: 'email', opis: 'e-mail', typ: 'email' },
  { klucz: 'address', opis: 'adres', typ: 'krotkie' },
  { klucz: 'policyType', opis: 'produkt / rodzaj ubezpieczenia', typ: 'krotkie' },
]

export function EditLeadModal({ lead, agentsList, isKeptElsewhere, hidesAmount, onSave, onClose }: Props) {
  const { t } = useText()
  const [edit, setEdit, draft] = useDraft('leadEdit', lead.id, () => leadEditOf(lead), { about: lead.name })
  const [showsErrors, setShowsErrors] = useState(false)

  const change = (values: Partial<LeadEdit>) => setEdit((old) => ({ ...old, ...values }))
  const input = leadInputs(edit, change)
  // What a client has bought is changed on his policy.
  const isBuyer = lead.status === statusSprzedana
  const lockedFields: LeadText[] = [
    ...(isBuyer ? (['policyType', 'amount'] as const) : []),
    ...(hidesAmount ? (['amount'] as const) : []),
  ]

  const premium = {
    klucz: 'amount',
    opis: hasAnnualAmount(lead) ? 'składka roczna' : 'składka miesięczna',
    typ: 'liczba',
  } as const

  function save() {
    setShowsErrors(true)
    if (edit.name.trim()) return onSave(lead.id, editedFields(draft.opened, edit))
  }

  return (
    <Dialog
      size="lg"
      icon={Pencil}
      title={t('addLead.titleEdit')}
      draft={draft}
      submitLabel={t('addLead.saveChanges')}
      onSubmit={save}
      onClose={onClose}
    >
      <GlownyMikrofon
        nadpisz
        tytul={t('sek.EditLeadModal.podyktujZmianyCiagiem')}
        kontekst="poprawianie danych klienta w CRM ubezpieczeniowym"
        pola={[...dictatedFields, premium].filter(({ klucz }) => !lockedFields.includes(klucz))}
        wartosci={edit}
        onWynik={change}
      />
      <div className="flex">
        <ClientTypeSwitch value={edit.clientType} onChange={(clientType) => change({ clientType })} />
      </div>
      <FormGrid>
        {edit.clientType === 'Instytucja' && (
          <>
            <PoleTekstowe etykieta={t('addLead.profileCompany')} {...input('companyName')} />
            <PoleTekstowe etykieta={t('addLead.nip')} {...input('nip')} />
            <PoleTekstowe full etykieta={t('addLead.decisionMaker')} {...input('contactPerson')} />
          </>
        )}
        <PoleTekstowe
          required
          etykieta={t('addLead.fullName')}
          error={showsErrors && !edit.name.trim() && t('sek.constants.imieWymagane')}
          {...input('name')}
        />
        <PoleTekstowe
          etykieta={t('addLead.association')}
          podpowiedz={t('sek.EditLeadModal.npBranzaBudownictwo')}
          {...input('clientIdentity')}
        />
        <PoleTekstowe etykieta={t('addLead.phone')} podpowiedz={t('sek.EditLeadModal.npTelefon')} {...input('phone')} />
        <PoleTekstowe etykieta={t('addLead.email')} podpowiedz={t('sek.EditLeadModal.npEmail')} {...input('email')} />
        <PoleTekstowe etykieta={t('addLead.address')} {...input('address')} />
        <Field label={t('addLead.birthdate')}>
          <TextInput value={edit.birthdate} onChange={(birthdate) => change({ birthdate })} />
        </Field>
        <PoleTekstowe
          disabled={isBuyer}
          hint={isBuyer && t('sek.EditLeadModal.zmieniszNaPolisie')}
          etykieta={t('addLead.product')}
          podpowiedz={t('sek.EditLeadModal.npZycie')}
          {...input('policyType')}
        />
        {!hidesAmount && (
          <PoleTekstowe
            disabled={isBuyer}
            etykieta={`${t(hasAnnualAmount(lead) ? 'addLead.annualPremium' : 'addLead.monthlyPremium')} (${t('dashboard.currency')})`}
            podpowiedz="0.00"
            {...input('amount')}
          />
        )}
        <SourceSelect
          value={edit.source}
          placeholder={t('sek.EditLeadModal.wpiszWlasneZrodloNpTiktok')}
          onChange={(source) => change({ source })}
        />
        <Field label={t('sek.EditLeadModal.dataPozyskania')}>
          <DateInput past value={edit.createdAt} onChange={(createdAt) => change({ createdAt })} />
        </Field>
        {agentsList.length > 0 && (
          <OwnerSelect
            agents={agentsList}
            isFixed={isKeptElsewhere}
            value={edit.agentEmail}
            onChange={(agentEmail) => change({ agentEmail })}
          />
        )}
        <PoleTekstowe
          full
          wiersze={2}
          etykieta={t('addLead.sectionSystem')}
          podpowiedz={t('addLead.campaignPlaceholder')}
          {...input('message')}
        />
      </FormGrid>
      {edit.clientType === 'Instytucja' && <PolicyManagerFields input={input} />}
    </Dialog>
  )
}

interface OwnerProps {
  agents: readonly Coworker[]
  isFixed: boolean
  value: string
  onChange: (agentEmail: string) => void
}

function OwnerSelect({ agents, isFixed, value, onChange }: OwnerProps) {
  const { t } = useText('addLead')
  const options = agents.map(({ name, email }) => ({ value: email, label: name ? `${name} (${email})` : email }))
  const chosen = agents.find(({ email }) => toLowerTrimmed(email) === toLowerTrimmed(value))
  return (
    <Field full label={t('clientManager')} hint={isFixed && t('ownerFixed')}>
      <Select
        disabled={isFixed}
        options={options}
        value={chosen?.email}
        placeholder={value || t('waitingRoom')}
        onChange={onChange}
      />
    </Field>
  )
}
