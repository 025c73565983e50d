import { LifeBuoy } from 'lucide-react'
import { useState } from 'react'
import { isImpossibleReport } from '@/core/claims/claimDeadlines'
import { czyOsobowa } from '@/core/claims/claimKinds'
import { etykietaRodzaju, slowoRodzaju } from '@/core/claims/claimWording'
import { whoseDeadline } from '@/core/claims/deadlineMirrors'
import type { ClaimKindId } from '@/core/records/claim'
import type { Lead } from '@/core/records/lead'
import type { MemberClaim, Policy, PolicyMember } from '@/core/records/policy'
import { translate } from '@/core/texts/text'
import { warsawToday } from '@/core/time/today'
import { db } from '@/platform/database'
import { writtenFor } from '@/platform/language'
import { createHardDeadline } from '@/secretariat/hardDeadlines'
import { czyInneWydanie } from '@/terms/policyTerms'
import {
  informacjeZgloszeniaZOwu,
  nowyWpisZPomocnika,
  tekstDlaTowarzystwa,
  terminZgloszeniaZOwu,
} from '@/terms/reportingRules'
import { setAiToast } from '@/ui/aiToast'
import { Checkbox } from '@/ui/Checkbox'
import { CopyButton } from '@/ui/CopyButton'
import { Dialog } from '@/ui/Dialog'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { FormGrid } from '@/ui/FormGrid'
import { LoadFailed } from '@/ui/LoadFailed'
import { Loading } from '@/ui/Loading'
import { useText } from '@/ui/useText'
import { ClaimKindChips } from '../ClaimKindChips'
import type { ClaimsHelper } from '../claimsViewer'
import { EventDateField } from '../EventDateField'
import { ReportDateField } from '../ReportDateField'
import { HowToReport, UsualSteps } from './HowToReport'
import { useTermsOfPolicy } from './useTermsOfPolicy'

export interface ReportedClaim extends ClaimsHelper {
  lead: Lead
  /** As the portfolio is editing it. */
  polisa: Policy
  osoba: PolicyMember
  /** Gets the entry for the person's claims; it is stored with the policy. */
  onDodaj: (entry: MemberClaim) => void
}

interface Props extends ReportedClaim {
  onClose: () => void
}

const newForm = () => ({
  rodzaj: '' as ClaimKindId | '',
  data: warsawToday(),
  miejsce: '',
  opis: '',
  numer: '',
  dataZgloszenia: '',
  przypomnij: true,
})

/** Shows how a claim is reported to the insurer, and notes that it was. */
export function PomocnikZgloszenia({ user, adviser, orgId, lead, polisa, osoba, onDodaj, onClose }: Props) {
  const { t } = useText()
  const [form, setForm] = useState(newForm)
  const change = (values: Partial<typeof form>) => setForm((old) => ({ ...old, ...values }))
  const { terms, retry } = useTermsOfPolicy(polisa)
  const isOwn = adviser.uid === user.uid

  const towarzystwo = polisa.insurer?.trim() ?? ''
  const policyName = [towarzystwo, polisa.product, polisa.number].filter(Boolean).join(' ')
  const rodzaj = form.rodzaj && t(etykietaRodzaju(form.rodzaj))
  const isOtherEdition = !!terms && czyInneWydanie({ od: polisa.startDate ?? '', owu: polisa.owu ?? null }, terms)
  const information = informacjeZgloszeniaZOwu(terms?.dane, polisa.policyCategory, isOtherEdition)
  const reportBy = terminZgloszeniaZOwu(form.data, information?.termin)
  const maySetReminder = reportBy !== '' && !form.numer.trim()
  const textForInsurer = tekstDlaTowarzystwa({
    klient: lead.name || lead.companyName,
    osoba: osoba.name,
    towarzystwo,
    produkt: polisa.product,
    numerPolisy: polisa.number,
    data: form.data,
    miejsce: form.miejsce,
    rodzaj,
    opis: form.opis,
  })

  async function setReminder(wpisId: string): Promise<void> {
    const reminder = await writtenFor(adviser, () => ({
      orgId: lead.orgId || orgId,
      ownerUid: adviser.uid,
      ownerEmail: adviser.email,
      leadId: lead.id,
      leadName: lead.name ?? '',
      title: `${translate(slowoRodzaju('terminZgloszenia', form.rodzaj))}: ${whoseDeadline(lead.name ?? '', osoba.name, towarzystwo)}`,
      kind: 'szkoda' as const,
      date: reportBy,
      consequence: translate('szkody.pomocnik.skutek'),
      notes: information?.termin?.cytat,
      actorEmail: user.email,
      wpisId,
    }))
    await createHardDeadline(db, reminder)
  }

  async function add() {
    const entry = nowyWpisZPomocnika({
      dataZdarzenia: form.data,
      rodzaj,
      opis: form.opis,
      osobowa: czyOsobowa(form.rodzaj),
      towarzystwo,
      numerSzkody: form.numer,
      dataZgloszenia: form.dataZgloszenia || (form.numer.trim() && warsawToday()),
      zglosDoData: reportBy,
    })
    const hasReminder = await (maySetReminder && form.przypomnij ? setReminder(entry.id) : Promise.resolve()).then(
      () => true,
      (failure: unknown) => {
        console.error('[pomocnik] termin', failure)
        return false
      },
    )
    onDodaj(entry)
    setAiToast(t(hasReminder ? 'szkody.pomocnik.dodano' : 'szkody.pomocnik.bladTerminu'))
  }

  return (
    <Dialog
      size="lg"
      icon={LifeBuoy}
      title={t('szkody.pomocnik.tytul')}
      subtitle={[...new Set([lead.name, osoba.name, policyName])].filter(Boolean).join(' · ')}
      submitLabel={t('szkody.pomocnik.dodaj')}
      submitDisabled={
        form.data > warsawToday() ||
        isImpossibleReport({ dataZdarzenia: form.data, dataZgloszeniaTU: form.dataZgloszenia }, warsawToday())
      }
      onSubmit={add}
      onClose={onClose}
    >
      <ClaimKindChips
        label={t('szkody.kreator.rodzajSzkody')}
        value={form.rodzaj}
        onChange={(kind) => change({ rodzaj: kind })}
      />
      <FormGrid>
        <EventDateField
          label={t('szkody.kreator.dataZdarzenia')}
          value={form.data}
          onChange={(data) => change({ data })}
        />
        <PoleTekstowe
          etykieta={t('szkody.kreator.miejsce')}
          tryb="krotkie"
          max={200}
          value={form.miejsce}
          onChange={(miejsce) => change({ miejsce })}
        />
        <PoleTekstowe
          full
          etykieta={t('szkody.pomocnik.opis')}
          wiersze={3}
          max={1500}
          value={form.opis}
          onChange={(opis) => change({ opis })}
        />
      </FormGrid>
      <section className="flex flex-col gap-3 border-t pt-4">
        <h3 className="font-semibold">{t('szkody.pomocnik.jakZglosic', { tu: towarzystwo || '…' })}</h3>
        {terms === undefined && <Loading text={t('szkody.wczytuje')} />}
        {terms === null && <LoadFailed onRetry={retry} />}
        {terms && <HowToReport {...{ terms, information, isOtherEdition, reportBy }} />}
        {terms !== undefined && form.rodzaj && <UsualSteps kind={form.rodzaj} information={information} />}
      </section>
      <section className="flex flex-col gap-2 border-t pt-4">
        <h3 className="font-semibold">{t('szkody.pomocnik.tekst')}</h3>
        <pre className="rounded-lg bg-fill px-3.5 py-3 font-sans text-sm wrap-anywhere whitespace-pre-wrap">
          {textForInsurer}
        </pre>
        <CopyButton text={textForInsurer} className="self-start">
          {t('szkody.pomocnik.kopiuj')}
        </CopyButton>
      </section>
      <section className="flex flex-col gap-3 border-t pt-4">
        <h3 className="font-semibold">{t('szkody.pomocnik.poZgloszeniu')}</h3>
        <FormGrid>
          <PoleTekstowe
            etykieta={t(slowoRodzaju('numer', form.rodzaj))}
            tryb="kod"
            max={60}
            value={form.numer}
            onChange={(numer) => change({ numer })}
          />
          <ReportDateField
            eventDate={form.data}
            value={form.dataZgloszenia}
            onChange={(dataZgloszenia) => change({ dataZgloszenia })}
          />
        </FormGrid>
        {maySetReminder && (
          <Checkbox
            label={t(isOwn ? 'szkody.pomocnik.przypomnij' : 'szkody.pomocnik.przypomnijDoradcy', { data: reportBy })}
            checked={form.przypomnij}
            onChange={(przypomnij) => change({ przypomnij })}
          />
        )}
        <p className="caption">{t('szkody.kreator.nicNieWychodzi')}</p>
      </section>
    </Dialog>
  )
}
