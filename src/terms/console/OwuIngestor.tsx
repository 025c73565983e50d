// The console of the terms library. It speaks Polish in every language of the app.
import { useState } from 'react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import { Card } from '@/ui/Card'
import { Field } from '@/ui/Field'
import { LoadFailed } from '@/ui/LoadFailed'
import { Segments } from '@/ui/Segments'
import { Select } from '@/ui/Select'
import { Spinner } from '@/ui/Spinner'
import { Tabs } from '@/ui/Tabs'
import type { ProductBase } from '../analyser/runOwuAnalysis'
import { segmentyOwu } from '../catalogue'
import { useLibraryProducts } from '../useLibraryProducts'
import { DecyzjeZmianOwu } from './DecyzjeZmianOwu'
import { LegalActsTab } from './LegalActsTab'
import { ProductsTab } from './ProductsTab'
import { UploadTab } from './UploadTab'
import { WeryfikacjaParametrowOwu } from './WeryfikacjaParametrowOwu'

const tabs = [
  { value: 'create', label: 'Struktura' },
  { value: 'upload', label: 'Karmienie AI' },
  { value: 'legal', label: 'Przepisy Prawa' },
  { value: 'zmiany', label: 'Zmiany OWU' },
  { value: 'parametry', label: 'Parametry OWU' },
] as const

const firstSegments: Record<ProductBase, string> = { individual: 'Życie', group: 'Życie grupowe' }

export function OwuIngestor({ requestConfirm }: { requestConfirm: RequestConfirm }) {
  const [tab, setTab] = useState<(typeof tabs)[number]['value']>('create')
  const [base, setBase] = useState<ProductBase>('individual')
  const [segment, setSegment] = useState(firstSegments.individual)
  const [lines, setLines] = useState<readonly string[]>([])
  const { catalogue, hasFailed, reload } = useLibraryProducts(base)
  const products = catalogue.filter(({ grupowy }) => (grupowy === true) === (base === 'group'))
  const log = (line: string) => setLines((older) => [`> ${line}`, ...older])
  const shared = { base, products, reload, log, requestConfirm }

  return (
    <div className="flex flex-col gap-3" lang="pl">
      <Card
        title={
          <>
            Kelvo CRM <span className="text-accent-text">Protocol</span>
          </>
        }
        text="Zarządzanie Architekturą Wiedzy"
      >
        <div className="flex flex-wrap items-end gap-3">
          <Segments
            label="Baza"
            options={[
              { value: 'individual', label: 'Baza: Ubezpieczenia Indywidualne' },
              { value: 'group', label: 'Baza: Ubezpieczenia Grupowe' },
            ]}
            value={base}
            onChange={(chosen) => {
              setBase(chosen)
              setSegment(firstSegments[chosen])
            }}
          />
          <Field label="Dziedzina nowych produktów" className="w-64">
            <Select
              options={segmentyOwu.map((name) => ({ value: name, label: name }))}
              value={segment}
              onChange={setSegment}
            />
          </Field>
        </div>
      </Card>
      {hasFailed && <LoadFailed title="Nie udało się wczytać produktów." onRetry={reload} />}
      <Tabs label="Baza Wiedzy" options={tabs} value={tab} onChange={setTab} />
      {/* What is typed or running in these three outlives a look at another tab. */}
      <div hidden={tab !== 'create'}>
        <ProductsTab key={base} {...shared} segment={segment} />
      </div>
      <div hidden={tab !== 'upload'}>
        <UploadTab key={base} {...shared} />
      </div>
      <div hidden={tab !== 'legal'}>
        <LegalActsTab isShown={tab === 'legal'} log={log} requestConfirm={requestConfirm} />
      </div>
      {tab === 'zmiany' && <DecyzjeZmianOwu />}
      {tab === 'parametry' && <WeryfikacjaParametrowOwu />}
      <Card className="num text-sm" aria-live="polite">
        {lines.length === 0 ? (
          <p className="flex items-center gap-2 text-muted">
            <Spinner /> Oczekiwanie na instrukcje...
          </p>
        ) : (
          <ul className="flex max-h-60 flex-col gap-1 overflow-y-auto">
            {lines.map((line, index) => (
              <li key={lines.length - index} className="wrap-anywhere">
                {line}
              </li>
            ))}
          </ul>
        )}
      </Card>
    </div>
  )
}
