import { useMemo } from 'react'
import { withFormerSales } from '@/reports/statistics'
import { WejsciePaneluMenadzera } from '@/teams/WejsciePaneluMenadzera'
import { Skeleton } from '@/ui/Skeleton'
import { structureBinders, teamBinders } from '../binders/binderTables'
import { guestPieces } from '../binders/guestPieces'
import { onKlienciBezDoradcy, onPodgladKontaAgenta, onRaportyAgenta } from '../handlers/managerPanel'
import { loadReportLeads } from '../handlers/reportLeads'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

const handlers = {
  onRaportyAgenta,
  onPodgladKontaAgenta,
  onKlienciBezDoradcy,
  loadReportLeads,
}

export default function ManagerPanel({ root }: BinderProps) {
  const { user, userOrgId, currentUserRole, crmUsers, currentOrgData, reportLeads, reportLoad, formerSales } = root
  const { loadReportLeads, ...actions } = useActions(root, handlers)
  const kartyPelne = useMemo(
    () =>
      reportLoad?.orgId === userOrgId
        ? { karty: withFormerSales(reportLeads, formerSales), kiedy: reportLoad.at }
        : null,
    [reportLeads, formerSales, reportLoad, userOrgId],
  )

  return (
    <WejsciePaneluMenadzera
      {...actions}
      navigateToLead={root.navigateToLead}
      user={user}
      userOrgId={userOrgId}
      currentUserRole={currentUserRole}
      crmUsers={crmUsers}
      currentOrgData={currentOrgData}
      kartyPelne={kartyPelne}
      kartyWczytywane={root.dataLoading}
      kartyBlad={root.reportsFailed && !root.dataLoading}
      wczytajKarty={loadReportLeads}
      guestsOf={(team) => guestPieces(teamBinders, { root, team }, <Skeleton />)}
      guestsOfOffices={(biura) =>
        guestPieces(structureBinders, { root, strukturaId: user.strukturaId ?? '', biura }, <Skeleton />)
      }
    />
  )
}
