import { EyeOff } from 'lucide-react'
import { useState } from 'react'
import { toLowerTrimmed } from '@/core/contact/emails'
import { czyOchronaDanych } from '@/core/leads/maskLead'
import { auditLogsCollection, organizationPath } from '@/core/database/paths'
import type { AuditLogEntry } from '@/core/records/auditLogEntry'
import type { Organization } from '@/core/records/organization'
import { czyMenadzerBiura, isRealOfficeId } from '@/core/people/roles'
import { isPolicyAspectImposed } from '@/core/people/structurePolicy'
import type { SetToast } from '@/ui/toastMessage'
import { nowIso } from '@/core/time/today'
import { errorMessage, failureText } from '@/core/texts/userError'
import { db, newDocumentId, runTransaction } from '@/platform/database'
import { Banner } from '@/ui/Banner'
import { Card } from '@/ui/Card'
import { Dialog } from '@/ui/Dialog'
import { SettingRow } from '@/ui/SettingRow'
import { Switch } from '@/ui/Switch'
import { useBusy } from '@/ui/useBusy'
import { useText } from '@/ui/useText'
import { DirectorVisits } from './DirectorVisits'
import { ImposedByStructure } from './ImposedByStructure'

interface Props {
  user: { email: string }
  userOrgId: string
  orgData: Organization | null
  currentUserRole: string
  setAiToast: SetToast
  nazwaKlientaPoId: (leadId: string) => string
}

export function DataProtectionPanel(props: Props) {
  const { userOrgId, orgData, currentUserRole, nazwaKlientaPoId } = props
  const { t } = useText('ochronaDanych')

  if (czyMenadzerBiura(currentUserRole, userOrgId)) {
    return (
      <>
        <ProtectionSwitch {...props} />
        <DirectorVisits orgId={userOrgId} office={orgData} nazwaKlientaPoId={nazwaKlientaPoId} />
      </>
    )
  }
  if (!isRealOfficeId(userOrgId) || czyOchronaDanych(orgData)) return null
  return <Banner title={t('tytulAgent')}>{t('infoAgent')}</Banner>
}

/**
 * Together, so that there is no change without its entry in the journal and no entry without the change; and not in the
 * queue, or clients would seem protected before they are.
 */
function saveProtection(orgId: string, managerEmail: string, isOn: boolean): Promise<void> {
  const deed = isOn
    ? 'włączył ochronę danych klientów agentów: menadżer widzi tylko imię klienta, dopóki agent go nie sprzeda.'
    : 'wyłączył ochronę danych klientów agentów: menadżer widzi pełne dane wszystkich klientów biura.'
  const entry: AuditLogEntry = {
    type: isOn ? 'info' : 'warning',
    action: 'OCHRONA_DANYCH_AGENTOW_ZMIANA',
    details: `Menadżer ${toLowerTrimmed(managerEmail)} ${deed}`,
    ochronaDanychAgentow: isOn,
    user: managerEmail,
    orgId,
    timestamp: nowIso(),
  }
  return runTransaction(db, async (tx) => {
    tx.create([auditLogsCollection, newDocumentId()], entry)
    tx.update(organizationPath(orgId), { ochronaDanychAgentow: isOn })
  })
}

function ProtectionSwitch({ user, userOrgId, orgData, setAiToast }: Props) {
  const { t } = useText()
  const [isAsking, setIsAsking] = useState(false)
  const [isSaving, run] = useBusy()
  const isOn = czyOchronaDanych(orgData)
  const isImposed = isPolicyAspectImposed(orgData, 'ochrona')

  async function save(ochronaDanychAgentow: boolean) {
    const message = ochronaDanychAgentow ? t('ochronaDanych.wlaczonoToast') : t('ochronaDanych.wylaczonoToast')
    try {
      await saveProtection(userOrgId, user.email, ochronaDanychAgentow)
      setAiToast({ type: 'success', message })
      setIsAsking(false)
    } catch (error) {
      console.warn('[Ustawienia biura] ochrona danych:', errorMessage(error))
      setAiToast({ type: 'error', message: failureText(error, t('ochronaDanych.bladToast')) })
    }
  }

  return (
    <Card icon={EyeOff} title={t('ochronaDanych.tytul')} text={t('ochronaDanych.podtytul')}>
      <div className="flex flex-col gap-3">
        <SettingRow
          className="border-b-0 !py-0"
          title={isOn ? t('ochronaDanych.stanWlaczona') : t('ochronaDanych.stanWylaczona')}
          text={t('ochronaDanych.opis')}
          control={
            <Switch
              checked={isOn}
              disabled={isSaving || isImposed}
              onChange={() => (isOn ? setIsAsking(true) : run(() => save(true)))}
            />
          }
        />
        {!isOn && <Banner tone="warning">{t('ochronaDanych.agenciWiedza')}</Banner>}
        {isImposed && <ImposedByStructure office={orgData} />}
      </div>
      {isAsking && (
        <Dialog
          size="sm"
          title={t('ochronaDanych.oknoTytul')}
          submitLabel={t('ochronaDanych.wylacz')}
          submitDanger
          onSubmit={() => save(false)}
          onClose={() => setIsAsking(false)}
        >
          <p>{t('ochronaDanych.oknoTresc')}</p>
        </Dialog>
      )}
    </Card>
  )
}
