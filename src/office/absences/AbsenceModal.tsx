import { useState } from 'react'
import type { NewRequest } from '@/core/secretariat/newSecretariatRequest'
import { namesAmong, nazwaLubEmail, peopleToChoose } from '@/core/people/people'
import type { Delegation, DelegationScope } from '@/core/records/secretariat'
import { translateStoredValue } from '@/core/texts/text'
import { addDaysIso, daysBetweenIso } from '@/core/time/days'
import { dataPL } from '@/core/time/formatDates'
import { warsawDateInDays, warsawToday } from '@/core/time/today'
import { nextWorkingDayIso } from '@/core/time/workingDays'
import { failureText } from '@/core/texts/userError'
import { db } from '@/platform/database'
import { absenceKinds, createAbsence, takeBackAbsence } from '@/secretariat/absences'
import { DeleteButton } from '@/secretariat/DeleteButton'
import { useAbsences } from '@/secretariat/officeLists'
import { useWriting } from '@/secretariat/useWriting'
import type { OfficePerson } from '@/secretariat/delegations'
import { setAiToast } from '@/ui/aiToast'
import { Banner } from '@/ui/Banner'
import { ChipGroup } from '@/ui/ChipGroup'
import { DateInput } from '@/ui/DateInput'
import { Dialog } from '@/ui/Dialog'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { ListRow } from '@/ui/ListRow'
import { Select } from '@/ui/Select'
import { useText } from '@/ui/useText'

interface Props {
  user: OfficePerson
  orgId: string
  /** The advisers whom she serves. */
  bosses?: readonly Delegation[]
  coworkers?: readonly (OfficePerson & { isBlocked?: boolean })[]
  onClose: () => void
}

const longestNote = 300
const withoutClients: DelegationScope = { calendar: true, notes: true, clients: false, finance: false }

/** Somebody reports days away. A substitute gets access only when the advisers agree. */
export function AbsenceModal({ user, orgId, bosses = [], coworkers = [], onClose }: Props) {
  const { t } = useText('sek.AbsenceModal')
  const [form, setForm] = useState(() => ({
    from: warsawToday(),
    to: warsawDateInDays(7),
    kind: absenceKinds[0] as string,
    note: '',
    substituteUid: '',
  }))
  const [error, setError] = useState('')
  const change = (changes: Partial<typeof form>) => setForm((old) => ({ ...old, ...changes }))
  const { from, to, kind, note } = form
  const colleagues = peopleToChoose(coworkers).filter(({ uid }) => uid !== user.uid)
  const nameOf = namesAmong(colleagues)
  const substitute = colleagues.find(({ uid }) => uid === form.substituteUid)
  // An adviser who stands in herself sees her own matters anyway.
  const asked = substitute ? bosses.filter(({ bossUid }) => bossUid !== substitute.uid) : []
  const days = (daysBetweenIso(to, from) ?? -1) + 1

  function requestsFor({ uid, email, name }: OfficePerson): NewRequest[] {
    const stands = name || email
    return asked.map((boss) => ({
      orgId,
      bossUid: boss.bossUid,
      bossEmail: boss.bossEmail,
      bossName: boss.bossName || boss.bossEmail,
      assistantUid: user.uid,
      assistantEmail: user.email,
      assistantName: nazwaLubEmail(user),
      kind: 'substitution',
      urgency: 'normal',
      question: t('pytanieOZastepstwo', { rodzaj: translateStoredValue(kind), od: from, do: to, kto: stands }),
      substitute: { uid, email, name: stands, scope: boss.scope ?? withoutClients, from, until: to },
    }))
  }

  async function save() {
    setError(days > 0 ? '' : t('sprawdzDatyKoniecNieMozeByc'))
    if (days <= 0) return
    const requests = substitute ? requestsFor(substitute) : []
    try {
      await createAbsence(
        db,
        {
          orgId,
          userUid: user.uid,
          userEmail: user.email,
          userName: nazwaLubEmail(user),
          from,
          to,
          kind,
          note,
          substituteUid: substitute?.uid,
          substituteEmail: substitute?.email,
          substituteName: substitute && nazwaLubEmail(substitute),
        },
        requests,
      )
    } catch (failure) {
      console.error('[Nieobecność]', failure)
      return setError(failureText(failure, t('nieUdaloSieZapisacSprobujJeszcze')))
    }
    const p0 = requests.length === 1 ? t('doradcy') : t('ileDoradcow', { ile: requests.length })
    setAiToast({
      type: 'success',
      message:
        requests.length > 0
          ? t('nieobecnoscZapisanaProsbaOZastepstwoPosz', { p0 })
          : t('nieobecnoscZapisanaBiuroJuzONiej'),
    })
    onClose()
  }

  const backOn = nextWorkingDayIso(addDaysIso(to, 1))
  const lengthText = days === 1 ? t('jedenDzien') : t('ileDni', { ile: days })
  const whose = asked.length === 1 ? t('twojegoDoradcy') : t('twoichDoradcow', { length: asked.length })

  return (
    <Dialog
      title={t('zglosNieobecnosc')}
      // An assistant may be working in an adviser's name meanwhile.
      subtitle={nazwaLubEmail(user)}
      onClose={onClose}
      onSubmit={save}
      submitLabel={t('zapiszNieobecnosc')}
    >
      <FormGrid>
        <Field label={t('od')}>
          <DateInput value={from} onChange={(day) => change({ from: day })} />
        </Field>
        <Field label={t('doWlacznie')}>
          <DateInput value={to} onChange={(day) => change({ to: day })} />
        </Field>
      </FormGrid>
      {days > 0 && (
        <p className="text-sm text-muted">
          {lengthText} {t('wracasz')} {backOn === warsawDateInDays(1) && t('jutro')}{' '}
          <span className="date">{backOn}</span>
        </p>
      )}
      <Field label={t('powod')}>
        <ChipGroup
          options={absenceKinds.map((value) => ({ value: value as string, label: translateStoredValue(value) }))}
          value={kind}
          onChange={(chosen) => change({ kind: chosen })}
        />
      </Field>
      <PoleTekstowe
        etykieta={t('uwagaDlaBiuraOpcjonalnie')}
        podpowiedz={t('npOdbieramTelefonWPilnychSprawach')}
        max={longestNote}
        value={note}
        onChange={(text) => change({ note: text })}
      />
      {colleagues.length > 0 && (
        <Field label={t('ktoMnieZastapiOpcjonalnie')}>
          <Select
            options={[
              { value: '', label: t('niktSprawyPoczekaja') },
              ...colleagues.map((colleague) => ({ value: colleague.uid, label: nameOf(colleague) })),
            ]}
            value={form.substituteUid}
            onChange={(substituteUid) => change({ substituteUid })}
          />
        </Field>
      )}
      {substitute && asked.length > 0 && (
        <Banner tone="warning">
          {`${nazwaLubEmail(substitute)} ${t('nieDostanieDostepuAutomatycznieDo')} ${whose} ${t('pojdzieProsbaOZgodeBoTo')} ${to}.`}
        </Banner>
      )}
      {substitute && bosses.length === 0 && <Banner>{t('nieMaszPrzypisanychDoradcowWiecZastepstw')}</Banner>}
      {error && <Banner tone="danger">{error}</Banner>}
      <OwnAbsences user={user} orgId={orgId} />
    </Dialog>
  )
}

/** What was mistyped is taken back and entered anew. */
function OwnAbsences({ user, orgId }: Pick<Props, 'user' | 'orgId'>) {
  const { t } = useText('sek.AbsenceModal')
  const { records } = useAbsences(orgId)
  const { writing, write } = useWriting('[Nieobecność]')
  const own = records
    .filter(({ userUid, fromCard }) => userUid === user.uid && !fromCard)
    .toSorted((a, b) => a.from.localeCompare(b.from))
  if (own.length === 0) return null

  async function takeBack(absence: (typeof own)[number]) {
    await write(absence.id, async () => {
      const withdrawn = await takeBackAbsence(db, absence)
      const message = withdrawn > 0 ? t('nieobecnoscCofnieta') : t('nieobecnoscCofnietaSama')
      setAiToast({ type: 'success', message })
    })
  }

  return (
    <section className="space-y-2">
      <h3 className="font-semibold">{t('twojeNieobecnosci')}</h3>
      <div className="overflow-clip rounded-lg border">
        {own.map((absence) => (
          <ListRow
            key={absence.id}
            title={`${dataPL(absence.from)} – ${dataPL(absence.to)}`}
            text={[translateStoredValue(absence.kind), absence.substituteName].filter(Boolean).join(' · ')}
          >
            <DeleteButton
              label={t('cofnijNieobecnosc')}
              isBusy={writing === absence.id}
              onDelete={() => takeBack(absence)}
            />
          </ListRow>
        ))}
      </div>
    </section>
  )
}
