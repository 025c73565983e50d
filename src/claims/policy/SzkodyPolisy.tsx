import { FolderHeart, Plus } from 'lucide-react'
import { useState } from 'react'
import { etykietaRodzaju, etykietaStatusu, slowoRodzaju } from '@/core/claims/claimWording'
import { formatMoney } from '@/core/amounts/formatAmounts'
import { kluczPolisy } from '@/core/policies/policies'
import type { Lead } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import type { Translate } from '@/core/texts/text'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { LoadFailed } from '@/ui/LoadFailed'
import { Loading } from '@/ui/Loading'
import { useText } from '@/ui/useText'
import { odswiezSprawyLeada } from '../caseCache'
import type { Sprawa } from '../caseServices'
import { ClaimRow } from '../ClaimRow'
import { ClaimWindows, type ShownWindow } from '../ClaimWindows'
import { keepsClaimsOf } from '../claimsViewer'
import { sprawyPolisy, sumaWyplat, wyplataZPolisy } from './policyClaims'
import { type ClaimsOfClient, useSzkodyKlienta } from './useSzkodyKlienta'

interface Props extends ClaimsOfClient {
  polisa: Policy | null | undefined
  /** Its place in the client's list. */
  polisaIdx: number
}

/** The claims that a policy of the portfolio should pay for. */
export function SzkodyPolisy({ polisa, polisaIdx, ...client }: Props) {
  const { t } = useText()
  const { lead, user } = client
  const { pilot, ctx, sprawy, hasFailed } = useSzkodyKlienta(client)
  const [shown, setShown] = useState<ShownWindow>(null)
  if (!pilot || !lead.id || !polisa) return null

  const wlasciciel = keepsClaimsOf(lead, user)
  const claims = sprawy && sprawyPolisy(sprawy, polisa, polisaIdx)
  const paid = sumaWyplat(claims ?? [], polisa, polisaIdx)
  if (!wlasciciel && claims?.length === 0 && isToldPartly(lead, sprawy ?? [])) return null

  return (
    <Card
      data-testid="szkody-w-portfelu"
      icon={FolderHeart}
      title={t('szkody.portfel.tytul')}
      count={claims?.length}
      actions={
        paid > 0 && (
          <span className="num py-1 font-semibold text-success-text">
            {t('szkody.portfel.wyplacono', { kwota: formatMoney(paid, '') })}
          </span>
        )
      }
    >
      {hasFailed && <LoadFailed onRetry={() => odswiezSprawyLeada(lead.id)} />}
      {!claims && !hasFailed && <Loading text={t('szkody.wczytuje')} />}
      {claims?.length === 0 && !hasFailed && <p className="text-sm text-muted">{t('szkody.portfel.brak')}</p>}
      <ul className="-mx-2 empty:hidden">
        {claims?.map((claim) => (
          <ClaimRow
            key={claim.id}
            claim={claim}
            title={titleOf(claim, wlasciciel, t)}
            text={textOf(claim, wyplataZPolisy(claim, polisa, polisaIdx), t)}
            onOpen={() => setShown(claim)}
          />
        ))}
      </ul>
      {wlasciciel && !lead.deleted && (
        <Button icon={Plus} wraps className="mt-3 text-left" onClick={() => setShown('wizard')}>
          {t('szkody.portfel.zglos')}
        </Button>
      )}
      <ClaimWindows
        {...{ ctx, user, lead, wlasciciel, shown, setShown }}
        polisaId={polisa.id}
        polisaKlucz={kluczPolisy(polisa, polisaIdx)}
      />
    </Card>
  )
}

/**
 * Others than the agent may get fewer claims than there are, and of a personal one not for which policy it is. So they
 * cannot be told that a policy has none.
 */
function isToldPartly({ szkodySkrot }: Lead, claims: readonly Sprawa[]): boolean {
  return claims.length < (szkodySkrot?.liczba ?? 0) || claims.some(({ polisy }) => !polisy)
}

/** Others than the agent learn no more of a personal claim than its group. */
function titleOf({ rodzaj, osobowa, poszkodowany }: Sprawa, wlasciciel: boolean, t: Translate): string {
  const label = osobowa && !wlasciciel ? slowoRodzaju('sprawa', rodzaj) : etykietaRodzaju(rodzaj)
  return [t(label), poszkodowany?.imie].filter(Boolean).join(' · ')
}

function textOf({ dataZdarzenia, status, rodzaj }: Sprawa, paid: number, t: Translate): string {
  return [dataZdarzenia, t(etykietaStatusu(status, rodzaj)), paid > 0 && formatMoney(paid, 'zł')]
    .filter(Boolean)
    .join(' · ')
}
