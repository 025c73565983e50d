import { RefreshCw } from 'lucide-react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { PanelPolecajacych } from './PanelPolecajacych'
import { usePolecajacyBiur } from './useDanePolecajacych'
import { useEtykietyPolecajacych } from './useEtykietyPolecajacych'

interface Props {
  biura: readonly { orgId: string; nazwa: string }[]
  requestConfirm: RequestConfirm
}

/** The referrers of a structure's offices, for looking only. */
export function PolecajacyPodgladDyrektora({ biura, requestConfirm }: Props) {
  const { T } = useEtykietyPolecajacych()
  const dane = usePolecajacyBiur(biura.map(({ orgId }) => orgId))

  return (
    <div className="flex flex-col gap-3">
      <Banner
        action={
          <Button size="sm" icon={RefreshCw} busy={dane.laduje} onClick={dane.odswiez}>
            {T('odswiez')}
          </Button>
        }
      >
        {T('dyrektorInfo')}
      </Banner>
      <PanelPolecajacych
        tryb="dyrektor"
        dane={dane}
        biura={biura}
        orgNazwa={(orgId) => biura.find((office) => office.orgId === orgId)?.nazwa || orgId}
        nazwaAgenta={({ agentEmail }) => agentEmail ?? ''}
        zablokowaneDodawanie
        requestConfirm={requestConfirm}
      />
    </div>
  )
}
