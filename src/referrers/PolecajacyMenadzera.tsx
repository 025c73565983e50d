import { useState } from 'react'
import { isConfirmed, type RequestConfirm } from '@/ui/confirmRequest'
import { namesAmong, peopleToChoose } from '@/core/people/people'
import {
  getStructureName,
  isPolicyAspectImposed,
  referrerPolicyModes,
  trybPolecajacych,
} from '@/core/people/structurePolicy'
import type { Organization, ReferrerPolicyMode } from '@/core/records/organization'
import type { SessionUser, UserProfile } from '@/core/records/user'
import { errorMessage } from '@/core/texts/userError'
import type { Stored } from '@/core/database/documents'
import { LogoBiuraMenu } from '@/recruitment/LogoBiuraMenu'
import { useOfficeLogo } from '@/recruitment/useOfficeLogo'
import { Banner } from '@/ui/Banner'
import { Card } from '@/ui/Card'
import { RadioGroup } from '@/ui/RadioGroup'
import { useBusy } from '@/ui/useBusy'
import { EdytorWzoruUmowy } from './agreements/EdytorWzoruUmowy'
import { wywolajPolecajacyMenadzer } from './callServer'
import { PanelPolecajacych } from './PanelPolecajacych'
import type { NazwaAgenta } from './SzczegolyPolecajacego'
import { useZywiPolecajacy } from './useDanePolecajacych'
import { useEtykietyPolecajacych } from './useEtykietyPolecajacych'

interface Props {
  user: SessionUser
  userOrgId: string
  currentOrgData: Organization | null
  crmUsers: readonly Stored<UserProfile>[]
  navigateToLead: (leadId: string) => void
  requestConfirm: RequestConfirm
}

/** All referrers of an office, with its switch, its logo and its agreement. */
export function PolecajacyMenadzera(props: Props) {
  const { user, userOrgId, currentOrgData, crmUsers, navigateToLead, requestConfirm } = props
  const dane = useZywiPolecajacy('orgId', userOrgId)
  const logo = useOfficeLogo(userOrgId)
  const officeName = currentOrgData?.companyName || currentOrgData?.name || ''
  const { mode, ...modeCard } = useOfficeMode(props)

  const nameOf = namesAmong(crmUsers)
  const nazwaAgenta: NazwaAgenta = ({ agentUid, agentEmail }) =>
    nameOf(crmUsers.find(({ id }) => id === agentUid)) || agentEmail || ''
  const opiekunowie = peopleToChoose(crmUsers)
    .filter(({ id, orgId }) => id !== user.uid && (!orgId || orgId === userOrgId))
    .map((person) => ({ uid: person.id, nazwa: nameOf(person) || person.id }))
    .toSorted((a, b) => a.nazwa.localeCompare(b.nazwa, 'pl'))

  return (
    <PanelPolecajacych
      tryb="menadzer"
      dane={dane}
      nazwaAgenta={nazwaAgenta}
      opiekunowie={opiekunowie}
      zablokowaneDodawanie={mode === 'wylaczone'}
      onOtworzKarte={navigateToLead}
      requestConfirm={requestConfirm}
      dodatki={
        <>
          <ModeCard mode={mode} {...modeCard} />
          <EdytorWzoruUmowy orgId={userOrgId} uid={user.uid} nazwaBiura={officeName} />
          <LogoBiuraMenu orgId={userOrgId} logo={logo} tlo={currentOrgData?.logoMenuTlo} nazwaBiura={officeName} />
        </>
      }
    />
  )
}

/** What was just saved holds until the office's record says something new. */
function useOfficeMode({ currentOrgData, requestConfirm }: Props) {
  const { T } = useEtykietyPolecajacych()
  const stored = trybPolecajacych(currentOrgData)
  const [saved, setSaved] = useState<{ mode: ReferrerPolicyMode; over: ReferrerPolicyMode } | null>(null)
  const [failure, setFailure] = useState('')
  const [busy, run] = useBusy()
  if (saved && saved.over !== stored) setSaved(null)
  const mode = saved?.over === stored ? saved.mode : stored
  const imposedBy = isPolicyAspectImposed(currentOrgData, 'polecajacy') ? getStructureName(currentOrgData) : null

  async function choose(tryb: ReferrerPolicyMode) {
    if (tryb === mode || busy || imposedBy !== null) return
    if (tryb === 'wylaczone' && !(await isConfirmed(requestConfirm, T('wylaczPotwierdz'), 'danger'))) return
    await run(async () => {
      setFailure('')
      try {
        await wywolajPolecajacyMenadzer({ akcja: 'ustawFunkcje', tryb })
        setSaved({ mode: tryb, over: stored })
      } catch (error) {
        setFailure(errorMessage(error))
      }
    })
  }
  return { mode, imposedBy, failure, busy, choose }
}

const modeTexts: Record<ReferrerPolicyMode, [label: string, text: string]> = {
  wszyscy: ['trybWszyscy', 'trybWszyscyOpis'],
  menadzer: ['trybMenadzer', 'trybMenadzerOpis'],
  wylaczone: ['trybWylaczone', 'trybWylaczoneOpis'],
}

function ModeCard({ mode, imposedBy, failure, busy, choose }: ReturnType<typeof useOfficeMode>) {
  const { T } = useEtykietyPolecajacych()
  return (
    <Card title={T('funkcjaBiura')} text={T('funkcjaBiuraPodp')}>
      <RadioGroup
        options={referrerPolicyModes.map((value) => {
          const [label, hint] = modeTexts[value]
          return { value, label: T(label), hint: T(hint) }
        })}
        value={mode}
        disabled={busy || imposedBy !== null}
        onChange={(value) => void choose(value)}
      />
      {imposedBy !== null && <Banner className="mt-3">{T('trybDyrektora', { nazwa: imposedBy })}</Banner>}
      {failure && (
        <Banner tone="danger" className="mt-3">
          {failure}
        </Banner>
      )}
    </Card>
  )
}
