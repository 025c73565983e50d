import { BookOpenCheck } from 'lucide-react'
import { useState } from 'react'
import type { OwuPolisy, Policy } from '@/core/records/policy'
import { db } from '@/platform/database'
import { Badge } from '@/ui/Badge'
import { LoadFailed } from '@/ui/LoadFailed'
import { Loading } from '@/ui/Loading'
import { Section } from '@/ui/Section'
import { useText } from '@/ui/useText'
import { useKatalogOwuSzkody } from './catalogue'
import { EdytorProduktuOwu } from './EdytorProduktuOwu'
import { czyWersjaZDniaZawarcia, maProduktOwu, polaczOwu } from './policyTerms'
import { type Asker, useClaimsAssistance } from './useClaimsAssistance'

interface Props extends Asker {
  polisa: Policy
  /** Gets the whole link; it is saved with the policy. */
  onZmiana: (owu: OwuPolisy) => void
}

/** Ties a policy to a product of the terms library and keeps the riders that the client holds on it. */
export function ProduktOwuPolisy({ polisa, onZmiana, ...asker }: Props) {
  const { t } = useText('szkody.produktOwu')
  const hasAccess = useClaimsAssistance(asker)
  const [isOpen, setOpen] = useState(false)
  const { katalog, hasFailed, retry } = useKatalogOwuSzkody(db, hasAccess && isOpen)
  if (!hasAccess) return null

  const { owu, owuOdczyt, insurer } = polisa
  const isReadingNew = !!owuOdczyt?.kiedy && owuOdczyt.kiedy !== owu?.odczytZastosowany

  function summary(): string {
    if (!maProduktOwu(polisa)) return t('wybierzProsba')
    const version = owu?.wersja
    return [
      owu?.produktNazwa || polisa.product,
      version?.dataOd && czyWersjaZDniaZawarcia(version, polisa.startDate) && t('wersjaOd', { data: version.dataOd }),
      t('ileDodatkow', { n: owu?.dodatki?.length ?? 0 }),
    ]
      .filter(Boolean)
      .join(' · ')
  }

  function body() {
    if (!insurer?.trim()) return <p className="text-muted">{t('najpierwTu')}</p>
    if (hasFailed) return <LoadFailed onRetry={retry} />
    if (!katalog) return <Loading text={t('wczytuje')} />
    return (
      <EdytorProduktuOwu
        // What is being looked up for one policy must not reach the next.
        key={`${polisa.id} ${insurer}`}
        polisa={polisa}
        katalog={katalog}
        odczyt={isReadingNew ? owuOdczyt : undefined}
        onZmiana={(patch) => onZmiana(polaczOwu(owu, patch))}
      />
    )
  }

  return (
    <Section
      icon={BookOpenCheck}
      title={
        <span className="min-w-0">
          {t('tytul')}
          <span className="caption block font-normal">{summary()}</span>
        </span>
      }
      badge={isReadingNew && <Badge tone="info">{t('zDokumentuPlakietka')}</Badge>}
      open={isOpen}
      onToggle={setOpen}
    >
      {body()}
    </Section>
  )
}
