/*
 * Three independent cards for support work, each asking the server through `askAdmin` and keeping
 * the answer in its own state. Nothing is fetched on opening; a request starts from a button or,
 * in the diagnosis, from Enter. The first two cards show a failure in place, while the sample
 * clients report through `withToast`. Only the deletion of samples needs a confirmation, so
 * `requestConfirm` goes to that card alone.
 */
import { useState } from 'react'
import type { Lead } from '@/core/records/lead'
import { errorMessage } from '@/core/texts/userError'
import { AiReportView } from '@/ui/AiReportView'
import { Badge } from '@/ui/Badge'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { Pairs } from '@/ui/Pairs'
import { Table } from '@/ui/Table'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import { askAdmin, withToast } from '../adminCall'
import type { ConsoleProps } from './consoleProps'

/**
 * An account can come back without a profile or an office, hence the nulls. The answer is held as
 * `Partial`, so each value drawn from it has a fallback.
 */
interface Diagnosis {
  konto: { uid: string; email: string }
  profil: { name: string; role: string; orgId: string } | null
  biuro: { name: string; require2FA: boolean } | null
  klienci: number
  delegacje: number
  usterki: string[]
}

/**
 * Keyed by the codes that arrive in `usterki`. A code without an entry is shown as `innaUsterka`,
 * so a new one must be added here to be told apart.
 */
const faultKeys: Record<string, string> = {
  brakProfilu: 'sek.SuperAdminDashboard.brakProfilu',
  kontoZawieszone: 'sek.SuperAdminDashboard.kontoZawieszone',
  brakBiura: 'sek.SuperAdminDashboard.brakBiura',
  nieaktywowane: 'sek.SuperAdminDashboard.nieaktywowane',
  brakTelefonu: 'sek.SuperAdminDashboard.brakTelefonu',
  adresInny: 'sek.SuperAdminDashboard.adresInny',
  indeksNiepelny: 'sek.SuperAdminDashboard.indeksNiepelny',
}

/** Why an account does not work, what can be found of a person, and left-over sample clients. */
export function CareSection({ requestConfirm }: Pick<ConsoleProps, 'requestConfirm'>) {
  return (
    <>
      <AccountDiagnosis />
      <PersonResearch />
      <SampleClients requestConfirm={requestConfirm} />
    </>
  )
}

function AccountDiagnosis() {
  const { t } = useText()
  const [email, setEmail] = useState('')
  const [found, setFound] = useState<Partial<Diagnosis> | null>(null)
  const [failure, setFailure] = useState('')

  async function diagnose() {
    // Both are cleared before the call, so that the result for an earlier address does not stand
    // beside a new one or beside its error.
    setFailure('')
    setFound(null)
    try {
      setFound(await askAdmin<Diagnosis>('diagnostykaKonta', { email }))
    } catch (error) {
      setFailure(errorMessage(error))
    }
  }

  // The office falls back from its name to the `orgId` of the profile and then to a dash: a
  // profile that points to an office which was not found still shows that id. The `||` turns an
  // empty id into the dash as well. Missing counts read as 0.
  return (
    <Card title={t('sek.SuperAdminDashboard.diagnostyka')}>
      <div className="flex flex-col gap-3">
        <Field label={t('sek.SuperAdminDashboard.adres')} error={failure}>
          <TextInput type="email" value={email} onChange={setEmail} onEnter={diagnose} />
        </Field>
        <Button className="self-start" disabled={!email.trim()} onClick={diagnose}>
          {t('sek.SuperAdminDashboard.sprawdz')}
        </Button>
      </div>
      {found && (
        <div className="mt-3 flex flex-col gap-3">
          <Pairs
            pairs={[
              [t('sek.SuperAdminDashboard.osoba'), found.profil?.name ?? '—'],
              [t('sek.SuperAdminDashboard.rola'), found.profil?.role ?? '—'],
              [t('sek.SuperAdminDashboard.biuro'), found.biuro?.name ?? (found.profil?.orgId || '—')],
              [t('sek.SuperAdminDashboard.klienci'), String(found.klienci ?? 0)],
              [t('sek.SuperAdminDashboard.delegacje'), String(found.delegacje ?? 0)],
            ]}
          />
          {found.usterki?.length ? (
            <div className="flex flex-wrap gap-1.5">
              {found.usterki.map((name) => (
                <Badge key={name} tone="warning">
                  {t(faultKeys[name] ?? 'sek.SuperAdminDashboard.innaUsterka')}
                </Badge>
              ))}
            </div>
          ) : (
            <Banner tone="success">{t('sek.SuperAdminDashboard.bezUsterek')}</Banner>
          )}
        </div>
      )}
    </Card>
  )
}

/**
 * Also fixes the shape of the form: the names in `fields` have to be keys of this object.
 */
const nobody = { name: '', email: '', phone: '', likelyCity: '' }

function PersonResearch() {
  const { t } = useText('sek.SuperAdminDashboard')
  const [clues, setClues] = useState(nobody)
  const [report, setReport] = useState('')
  const [failure, setFailure] = useState('')
  // `as const` keeps each name a literal type; as a plain string it could not index `clues`.
  const fields = [
    ['name', t('osoba')],
    ['email', t('adres')],
    ['phone', t('telefon')],
    ['likelyCity', t('miasto')],
  ] as const

  // All clues are sent, the blank ones as empty strings, since only the name is required by the
  // button. An answer without a report becomes an empty string, which draws no report.
  async function research() {
    setFailure('')
    try {
      setReport((await askAdmin<{ report: string }>('detektywKelvo', clues)).report ?? '')
    } catch (error) {
      setFailure(errorMessage(error))
    }
  }

  return (
    <Card title={t('badanieOsoby')} text={t('badanieOpis')}>
      <FormGrid>
        {fields.map(([name, label]) => (
          <Field key={name} label={label}>
            <TextInput value={clues[name]} onChange={(value) => setClues({ ...clues, [name]: value })} />
          </Field>
        ))}
      </FormGrid>
      <Button className="mt-3" disabled={!clues.name.trim()} onClick={research}>
        {t('zbadaj')}
      </Button>
      {failure && (
        <Banner className="mt-3" tone="danger">
          {failure}
        </Banner>
      )}
      {report && <AiReportView content={report} />}
    </Card>
  )
}

function SampleClients({ requestConfirm }: Pick<ConsoleProps, 'requestConfirm'>) {
  const { t } = useText('sek.SuperAdminDashboard')
  // Null means not searched yet and draws no table. An empty list means that the search found
  // nobody, and the table then shows its `empty` text.
  const [samples, setSamples] = useState<readonly Lead[] | null>(null)

  const search = () =>
    withToast(async () => {
      // Set inside the action, so a failed search keeps the list that was there before.
      setSamples((await askAdmin<{ leady: Lead[] }>('adminDemoLeads', { akcja: 'szukaj' })).leady ?? [])
    }, t('przeszukano'))

  function remove() {
    // Taken from the list on the screen at the moment of the click, so the number in the question
    // and the clients deleted are the ones shown.
    const ids = (samples ?? []).map(({ id }) => id)
    const run = async () => {
      // `withToast` answers false on a failure, and the list then stays in place for another try.
      if (await withToast(() => askAdmin('adminDemoLeads', { akcja: 'usun', ids }), t('usunietoPrzykladowych')))
        setSamples([])
    }
    requestConfirm(t('usunacPrzykladowych', { n: ids.length }), run, 'danger')
  }

  return (
    <Card
      flush={!!samples?.length}
      title={t('przykladowi')}
      text={t('przykladowiOpis')}
      actions={
        <>
          <Button onClick={search}>{t('szukaj')}</Button>
          {!!samples?.length && (
            <Button variant="danger" onClick={remove}>
              {t('usunWszystkich')}
            </Button>
          )}
        </>
      }
    >
      {samples && (
        <Table
          rows={samples}
          rowKey={({ id }) => id}
          empty={t('nieMaPrzykladowych')}
          columns={[
            { header: t('osoba'), cell: ({ name }) => name },
            { header: t('opiekun'), cell: ({ agentEmail }) => agentEmail || '—' },
            { header: t('biuro'), cell: ({ orgId }) => orgId },
          ]}
        />
      )}
    </Card>
  )
}
