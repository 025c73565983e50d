import { useState } from 'react'
import { isOwnLead } from '@/core/leads/leadAccess'
import { leadDisplayName } from '@/core/leads/leadNames'
import { namesAmong, nazwaLubEmail } from '@/core/people/people'
import type { HardDeadline, HardDeadlineKind } from '@/core/records/hardDeadline'
import type { Lead } from '@/core/records/lead'
import { warsawDateInDays } from '@/core/time/today'
import { failureText } from '@/core/texts/userError'
import { LeadSelect } from '@/leads/LeadSelect'
import { db } from '@/platform/database'
import type { OfficePerson } from '@/secretariat/delegations'
import { createHardDeadline, deadlineKinds, deadlineSeverity } from '@/secretariat/hardDeadlines'
import { setAiToast } from '@/ui/aiToast'
import { Banner } from '@/ui/Banner'
import { ChipGroup } from '@/ui/ChipGroup'
import { classes } from '@/ui/classes'
import { DateInput } from '@/ui/DateInput'
import { Dialog } from '@/ui/Dialog'
import { GlownyMikrofon, type PoleMikrofonu } from '@/ui/dictation/GlownyMikrofon'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { toggled } from '@/ui/option'
import { Select } from '@/ui/Select'
import { textTones } from '@/ui/tones'
import { useText } from '@/ui/useText'

export type DeadlineDraft = Partial<
  Pick<HardDeadline, 'ownerUid' | 'title' | 'kind' | 'date' | 'consequence' | 'notes'> & { leadId: string }
>

interface Props {
  user: OfficePerson
  orgId: string
  owners: readonly OfficePerson[]
  leads?: readonly Lead[]
  /** What the form starts with. */
  prefill?: DeadlineDraft
  onClose: () => void
}

const reminderChoices = [60, 30, 14, 7, 3, 1]
const usualReminders = [30, 14, 7, 3, 1]
const daysAhead = 30

const spokenFields: readonly PoleMikrofonu[] = [
  { klucz: 'title', opis: 'jaki to termin', typ: 'krotkie' },
  { klucz: 'date', opis: 'data terminu', typ: 'data' },
  { klucz: 'consequence', opis: 'co się stanie, jeśli to przegapimy', typ: 'tekst' },
  { klucz: 'notes', opis: 'notatka', typ: 'tekst' },
]

export function DeadlineModal({ user, orgId, owners, leads = [], prefill, onClose }: Props) {
  const { t } = useText('sek.DeadlineModal')
  const [form, setForm] = useState(() => ({
    ownerUid: owners[0]?.uid ?? user.uid,
    title: '',
    kind: 'polisa' as HardDeadlineKind,
    date: warsawDateInDays(daysAhead),
    consequence: '',
    notes: '',
    leadId: '',
    steps: usualReminders,
    ...prefill,
  }))
  const [error, setError] = useState('')
  const change = (changes: Partial<typeof form>) => setForm((old) => ({ ...old, ...changes }))
  const nameOf = namesAmong(owners)
  const owner = owners.find(({ uid }) => uid === form.ownerUid) ?? user
  const clients = leads.filter((lead) => isOwnLead(lead, owner))
  const severity = deadlineSeverity(form.date)

  async function save() {
    setError('')
    const lead = leads.find(({ id }) => id === form.leadId)
    try {
      await createHardDeadline(db, {
        ...form,
        orgId,
        ownerEmail: owner.email,
        ownerName: nazwaLubEmail(owner),
        leadName: leadDisplayName(lead),
        actorEmail: user.email,
      })
    } catch (failure) {
      console.error('[Termin]', failure)
      return setError(failureText(failure, t('nieUdaloSieZapisacTerminu')))
    }
    setAiToast({ type: 'success', message: t('terminZapisanyBedziemyPrzypominac') })
    onClose()
  }

  return (
    <Dialog title={t('twardyTermin')} onClose={onClose} onSubmit={save} submitLabel={t('zapiszTermin')}>
      <p className="text-sm text-muted">
        {t('terminyZapisaneTutaj')} <b>{t('nieMijajaPoCichu')}</b>
        {t('poDacieZostajaWidoczneICzerwone')}
      </p>
      <GlownyMikrofon
        kontekst="termin do dopilnowania w biurze ubezpieczeniowym (np. koniec umowy klienta)"
        pola={spokenFields}
        wartosci={form}
        nadpisz={['date']}
        onWynik={change}
      />
      <PoleTekstowe
        etykieta={t('jakiToTermin')}
        podpowiedz={t('przykladTerminu')}
        tryb="krotkie"
        max={200}
        value={form.title}
        onChange={(title) => change({ title })}
      />
      <FormGrid>
        <Field label={t('rodzaj')}>
          <Select
            options={deadlineKinds.map(({ id, label }) => ({ value: id, label: label() }))}
            value={form.kind}
            onChange={(kind) => change({ kind })}
          />
        </Field>
        <Field label={t('data')} hint={<span className={textTones[severity.tone]}>{severity.label}</span>}>
          <DateInput value={form.date} onChange={(date) => change({ date })} />
        </Field>
        {owners.length > 1 && (
          <Field label={t('czyjToTermin')}>
            <Select
              options={owners.map((one) => ({ value: one.uid, label: nameOf(one) }))}
              value={form.ownerUid}
              // His clients are others.
              onChange={(ownerUid) => change({ ownerUid, leadId: '' })}
            />
          </Field>
        )}
        <Field label={t('ktoregoKlientaDotyczy')} className={classes(owners.length <= 1 && 'col-span-full')}>
          <LeadSelect
            leads={clients}
            none={t('nieDotyczyKonkretnegoKlienta')}
            value={form.leadId}
            onChange={(leadId) => change({ leadId })}
          />
        </Field>
      </FormGrid>
      <div className="rounded-lg bg-danger-soft p-3">
        <PoleTekstowe
          etykieta={t('coSieStanieJesliToPrzegapimy')}
          podpowiedz={t('npUmowaWygasaIKlientPrzechodzi')}
          hint={t('bezTegoZdaniaNieDaSie')}
          wiersze={2}
          max={500}
          value={form.consequence}
          onChange={(consequence) => change({ consequence })}
        />
      </div>
      <PoleTekstowe
        etykieta={t('notatkaOpcjonalnie')}
        podpowiedz={t('coTrzebaZrobicZebyDopilnowacNumer')}
        wiersze={2}
        max={1000}
        value={form.notes}
        onChange={(notes) => change({ notes })}
      />
      <Field label={t('przypominamyTyleDniPrzed')} hint={t('powiadomienieIdzieDoWlascicielaIDo')}>
        <ChipGroup
          options={reminderChoices.map((n) => ({ value: n, label: t('dni', { n }) }))}
          value={form.steps}
          onChange={(n) => change({ steps: toggled(form.steps, n).toSorted((a, b) => b - a) })}
        />
      </Field>
      {error && <Banner tone="danger">{error}</Banner>}
    </Dialog>
  )
}
