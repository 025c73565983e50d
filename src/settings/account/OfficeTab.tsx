/*
 * Shows the company's name and tax number and, to whoever acts as the office's owner, lets them be
 * edited and the office's closing be asked for or withdrawn. Two copies of the details drive this:
 * one holds the values as last opened or saved, the other what is being typed. Saving hands onSave
 * the difference between them, and a successful report makes the typed copy the new base. Whether
 * a closing is pending is read from the office record itself, not from local state.
 */
import { useState } from 'react'
import { changedValues } from '@/core/merging/changedValues'
import { toLowerTrimmed } from '@/core/contact/emails'
import type { Organization } from '@/core/records/organization'
import type { SessionUser, UserProfile } from '@/core/records/user'
import { actsAsOwner } from '@/core/people/officeOwner'
import { isSuperAdminEmail } from '@/core/people/roles'
import { formatDateTime } from '@/core/time/formatDates'
import type { ActionReport } from '@/ui/toastMessage'
import { Button } from '@/ui/Button'
import { Fact } from '@/ui/Fact'
import { Field } from '@/ui/Field'
import { SettingRow } from '@/ui/SettingRow'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import { runsOffice } from '../settingsPanel'
import { AccountForm } from './AccountForm'

export interface OfficeDetails {
  companyName: string
  nip: string
}

interface Props {
  user: SessionUser
  office: Organization | null
  /**
   * Used only to decide whether the user acts as owner; the list itself is not shown.
   */
  staff: readonly UserProfile[]
  /** Gets what was changed: somebody else may have corrected the rest. */
  onSave: (details: Partial<OfficeDetails>) => Promise<ActionReport>
  onRequestClosing: () => unknown
  onWithdrawClosing: () => Promise<void>
}

/** Everybody sees whose office it is; whoever acts as its owner may correct the company's details. */
export function OfficeTab({ user, office, staff, onSave, onRequestClosing, onWithdrawClosing }: Props) {
  const { t } = useText('app')
  // An empty companyName falls through to name, so '' with name 'Alfa' shows 'Alfa', while an
  // empty nip stays empty. The fallback goes into both copies below, so it does not count as an
  // edit by itself.
  const stored = { companyName: office?.companyName || office?.name || '', nip: office?.nip ?? '' }
  // Takes the stored values at mount only; later renders recompute them without touching this
  // state. A new record therefore reaches the form only through a remount.
  const [opened, setOpened] = useState(stored)
  const [details, setDetails] = useState<OfficeDetails>(stored)
  // A falsy result hides the owner line and sends the check below to isSuperAdminEmail.
  const ownerEmail = toLowerTrimmed(office?.ownerEmail)
  // The office of the installation's owner was founded by nobody, and starts without a record.
  const isOrgOwner =
    runsOffice({ user }) && (ownerEmail ? actsAsOwner(user, { ownerEmail }, staff) : isSuperAdminEmail(user.email))

  async function save() {
    const report = await onSave(changedValues(opened, details))
    // Uses the details of the render that started the save. If 'A' was sent and 'B' typed
    // meanwhile, the base becomes 'A' and the next save still sends 'B'.
    if (report.type === 'success') setOpened(details)
    return report
  }

  // False without a record as well, but the closing row is not drawn then.
  const isClosing = office?.status === 'deletion_requested'

  return (
    <div className="flex flex-col gap-2">
      {ownerEmail && <Fact label={t('accountOfficeOwner')}>{ownerEmail}</Fact>}
      {isOrgOwner ? (
        <>
          <AccountForm
            submitLabel={t('accountOfficeSave')}
            submitDisabled={!details.companyName.trim()}
            onSubmit={save}
          >
            <Field label={t('accountOfficeName')}>
              <TextInput
                maxLength={200}
                value={details.companyName}
                onChange={(companyName) => setDetails({ ...details, companyName })}
              />
            </Field>
            <Field label={t('accountOfficeNip')}>
              <TextInput
                inputMode="numeric"
                maxLength={20}
                value={details.nip}
                onChange={(nip) => setDetails({ ...details, nip })}
              />
            </Field>
          </AccountForm>
          {office && (
            <SettingRow
              title={t('accountOfficeClose')}
              text={
                isClosing
                  ? t('accountOfficeCloseWaits', { date: formatDateTime(office.deletionRequestedAt) })
                  : t('accountOfficeCloseText')
              }
              control={
                isClosing ? (
                  <Button onClick={onWithdrawClosing}>{t('accountOfficeCloseWithdraw')}</Button>
                ) : (
                  <Button variant="danger-quiet" onClick={() => onRequestClosing()}>
                    {t('accountOfficeCloseAsk')}
                  </Button>
                )
              }
            />
          )}
        </>
      ) : (
        <>
          <Fact label={t('accountOfficeName')}>{stored.companyName}</Fact>
          <Fact label={t('accountOfficeNip')}>{stored.nip}</Fact>
        </>
      )}
    </div>
  )
}
