import { ArrowLeft, UserPlus } from 'lucide-react'
import { type Dispatch, type SetStateAction, useRef, useState } from 'react'
import { statusLabel } from '@/core/leads/leadVocabulary'
import type { SetToast } from '@/ui/toastMessage'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Field } from '@/ui/Field'
import { focusFirstError, focusFirstField } from '@/ui/fieldTies'
import { FormGrid } from '@/ui/FormGrid'
import { IconButton } from '@/ui/IconButton'
import { LeaveQuestion } from '@/ui/LeaveQuestion'
import { Page } from '@/ui/Page'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { TextInput } from '@/ui/TextInput'
import { useBusy } from '@/ui/useBusy'
import { SpeechContext, useSpeechOnPage } from '@/ui/dictation/useSpeechWithin'
import { useText } from '@/ui/useText'
import { asShown, type LeadAdder, mayGiveAmount } from './addLead'
import { emptyNewLead, type NewLeadForm } from '../emptyForms'
import { applyCompany } from './fillNewLead'
import { type AutofillActions, AutofillPanel } from './AutofillPanel'
import { ClientTypeSwitch } from './ClientTypeSwitch'
import { CompanyLookup } from './CompanyLookup'
import { leadInputs } from './leadInputs'
import { NewLeadOwner } from './NewLeadOwner'
import { PolicyManagerFields } from './PolicyManagerFields'
import { SourceSelect } from './SourceSelect'

interface Draft {
  newLead: NewLeadForm
  setNewLead: Dispatch<SetStateAction<NewLeadForm>>
}

interface Props extends Draft, AutofillActions {
  adder: LeadAdder
  isSaving: boolean
  onSave: () => unknown
  onBack: () => void
}

export function AddLeadView({ newLead, setNewLead, adder, isSaving, onSave, onBack, ...autofill }: Props) {
  const { t } = useText()
  const [showsErrors, setShowsErrors] = useState(false)
  const draft = { newLead, setNewLead }
  const { change, input, isCompany } = editorOf(draft)

  const form = useRef<HTMLFormElement>(undefined)
  const speech = useSpeechOnPage(() => {
    setShowsErrors(true)
    if (form.current) focusFirstError(form.current)
    return onSave()
  })
  const [isBusy, run] = useBusy()
  const [isAsking, setAsking] = useState(false)
  // What is typed while he is on his way would not be with him, and left now he would be added all the same.
  const isOnHisWay = isSaving && isBusy
  const leaving = {
    disabled: isOnHisWay,
    'data-zostaw-mikrofon': speech.isSpoken || undefined,
    onClick: speech.isSpoken ? () => setAsking(true) : onBack,
  }

  return (
    <Page
      narrow
      title={t('addLead.pageTitle')}
      leading={<IconButton icon={ArrowLeft} label={t('portfolio.goBack')} {...leaving} />}
      actions={<ClientTypeSwitch value={newLead.clientType} onChange={(clientType) => change({ clientType })} />}
    >
      <SpeechContext value={speech.hear}>
        <AutofillPanel {...autofill} />
        <form
          ref={focusFirstField}
          noValidate
          className="flex flex-col gap-3 **:scroll-mb-20"
          onSubmit={(event) => {
            event.preventDefault()
            form.current = event.currentTarget
            void run(speech.save)
          }}
        >
          <div inert={isOnHisWay} className="contents">
            <Identity {...draft} showsErrors={showsErrors} setAiToast={autofill.setAiToast} />
            <Contact {...draft} showsErrors={showsErrors} />
            <Card title={t('addLead.sectionOffer')}>
              <FormGrid>
                <PoleTekstowe etykieta={t('addLead.product')} {...input('needs')} />
                {mayGiveAmount(adder) && <PoleTekstowe etykieta={t('addLead.monthlyPremium')} {...input('amount')} />}
                <PoleTekstowe
                  full
                  etykieta={isCompany ? t('addLead.addressCompany') : t('addLead.addressHome')}
                  {...input('address')}
                />
              </FormGrid>
            </Card>
            <Card title={t('addLead.sectionSystem')}>
              <FormGrid>
                <Field label={t('addLead.contactStatus')}>
                  <TextInput readOnly tabIndex={-1} value={statusLabel(emptyNewLead.status, t)} />
                </Field>
                <NewLeadOwner
                  adder={adder}
                  agentEmail={newLead.agentEmail}
                  onChange={(agentEmail) => change({ agentEmail })}
                />
                <PoleTekstowe
                  full
                  wiersze={3}
                  etykieta={t('addLead.campaignInfo')}
                  podpowiedz={t('addLead.campaignPlaceholder')}
                  {...input('message')}
                />
              </FormGrid>
            </Card>
          </div>
          <div className="page-foot -mt-3 flex justify-end gap-2 py-3 narrow:*:grow">
            <Button size="lg" variant="ghost" {...leaving}>
              {t('common.cancel')}
            </Button>
            <Button
              type="submit"
              data-zostaw-mikrofon={speech.isSpoken || undefined}
              size="lg"
              variant="primary"
              icon={UserPlus}
              busy={isSaving || isBusy}
            >
              {t('addLead.submitAdd')}
            </Button>
          </div>
        </form>
      </SpeechContext>
      {isAsking && <LeaveQuestion onLeave={onBack} onStay={() => setAsking(false)} />}
    </Page>
  )
}

function editorOf({ newLead, setNewLead }: Draft) {
  const change = (values: Partial<NewLeadForm>) => setNewLead((form) => ({ ...form, ...values }))
  return { change, input: leadInputs(newLead, change), isCompany: newLead.clientType === 'Instytucja' }
}

interface BoxProps extends Draft {
  showsErrors: boolean
}

function Identity({ showsErrors, setAiToast, ...draft }: BoxProps & { setAiToast: SetToast }) {
  const { t } = useText('addLead')
  const { change, input, isCompany } = editorOf(draft)
  const nameError = showsErrors && !asShown(draft.newLead).name.trim() && t('fillIn')
  const association = <PoleTekstowe full etykieta={t('association')} {...input('clientIdentity')} />

  if (!isCompany) {
    return (
      <Card title={t('sectionIdentity')}>
        <FormGrid>
          <PoleTekstowe required etykieta={t('fullName')} error={nameError} {...input('name')} />
          <PoleTekstowe etykieta={t('workPlace')} {...input('companyName')} />
          {association}
        </FormGrid>
      </Card>
    )
  }

  return (
    <Card title={t('sectionIdentity')}>
      <FormGrid>
        <CompanyLookup
          nip={draft.newLead.nip}
          onChange={(nip) => change({ nip })}
          onFound={(company) => draft.setNewLead((form) => applyCompany(form, company, draft.newLead))}
          setAiToast={setAiToast}
        />
        <PoleTekstowe required etykieta={t('companyFullName')} error={nameError} {...input('companyName')} />
        <PoleTekstowe etykieta={t('decisionMaker')} {...input('contactPerson')} />
        {association}
      </FormGrid>
      <PolicyManagerFields input={input} />
    </Card>
  )
}

function Contact({ showsErrors, ...draft }: BoxProps) {
  const { t } = useText()
  const { phone, email, birthdate, source } = draft.newLead
  const { change, input, isCompany } = editorOf(draft)

  return (
    <Card title={t('addLead.sectionContact')}>
      <FormGrid>
        <PoleTekstowe
          etykieta={isCompany ? t('addLead.phoneHQ') : t('addLead.phone')}
          error={showsErrors && !phone && !email && t('sek.constants.podajTelefonLubEmail')}
          {...input('phone')}
        />
        <PoleTekstowe etykieta={isCompany ? t('addLead.emailCompany') : t('addLead.email')} {...input('email')} />
        <Field label={isCompany ? t('addLead.foundingYear') : t('addLead.birthdate')}>
          <TextInput value={birthdate} onChange={(text) => change({ birthdate: text })} />
        </Field>
        <SourceSelect
          value={source}
          placeholder={t('addLead.sourceOtherPlaceholder')}
          onChange={(text) => change({ source: text })}
        />
      </FormGrid>
    </Card>
  )
}
