import { translate } from '@/core/texts/text'
import { PanelRekrutacja } from '@/recruitment/PanelRekrutacja'
import type { TeamBinderProps } from '../../root'

export default function Recruitment({ root, team }: TeamBinderProps) {
  const { user, currentOrgData, crmUsers } = root
  return (
    <PanelRekrutacja
      user={user}
      orgId={team.orgId}
      office={currentOrgData}
      team={crmUsers.filter(({ orgId }) => orgId === team.orgId)}
      candidates={team.candidates}
      candidatesError={team.candidatesFailed ? translate('sek.ZespolView.nieUdaloSieWczytacKandydatow') : ''}
      openId={team.openCandidate}
      setOpenId={team.setOpenCandidate}
      onOpenAgent={team.openAgent}
    />
  )
}
