import { RefreshCw } from 'lucide-react'
import { useEffect, useState } from 'react'
import { limitTo, type Stored, where } from '@/core/database/documents'
import { dataPath, termsProductPath, termsProductsCollection } from '@/core/database/paths'
import type { ParametryOwu, ProduktOwu } from '@/core/records/terms'
import { errorMessage } from '@/core/texts/userError'
import { db, readDocument, readList } from '@/platform/database'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { IconButton } from '@/ui/IconButton'
import { ListRow } from '@/ui/ListRow'
import { type CheckedParameters, type Decision, decideOnParameters } from './decideOnParameters'
import { type EntryPath, isDane, isFormat2, withoutEntry } from './parameterEdits'
import { FlatParameters, Parameters } from './ParametersView'
import { ProductsToRead } from './ProductsToRead'

interface Opened extends Omit<CheckedParameters, 'productId'> {
  product: Stored<ProduktOwu>
}

const mostInQueue = 300

/** Parameters that were read out of terms, for a person to check: only what he approves is used. */
export function WeryfikacjaParametrowOwu() {
  const { queue, isLoading, failure, setFailure, refresh, drop } = useQueue()
  const [opened, setOpened] = useState<Opened | null>(null)
  const [edytowane, setEdytowane] = useState(false)
  const [isSaving, setIsSaving] = useState(false)

  async function open(id: string) {
    setFailure('')
    try {
      const [product, nowe, aktualne] = await Promise.all([
        readDocument<ProduktOwu>(db, termsProductPath(id)),
        readDocument<ParametryOwu>(db, termsProductPath(id, 'parametry', 'nowe')),
        readDocument<ParametryOwu>(db, termsProductPath(id, 'parametry', 'aktualne')),
      ])
      if (!product) return drop(id)
      const parameters = nowe ?? aktualne
      const dane = isDane(parameters?.dane) ? parameters.dane : {}
      setOpened({ product, parameters, dane, areNew: nowe !== null })
      setEdytowane(false)
    } catch (error) {
      setFailure(errorMessage(error))
    }
  }

  async function zapiszWeryfikacjeParametrow(checked: Opened, status: Decision) {
    if (isSaving) return
    setIsSaving(true)
    setFailure('')
    try {
      await decideOnParameters(db, { ...checked, productId: checked.product.id }, status)
      drop(checked.product.id)
      setOpened(null)
    } catch (error) {
      setFailure(errorMessage(error))
    } finally {
      setIsSaving(false)
    }
  }

  function remove(path: EntryPath) {
    setOpened((old) => old && { ...old, dane: withoutEntry(old.dane, path) })
    setEdytowane(true)
  }

  if (!opened)
    return (
      <div className="flex flex-col gap-3">
        <Card
          flush
          title={`Parametry OWU do weryfikacji (${queue.length})`}
          text="Wyciągnięte przez AI z treści OWU. Każda pozycja ma cytat i stronę. Do podpowiedzi trafiają tylko zatwierdzone."
          actions={<IconButton icon={RefreshCw} label="Odśwież" busy={isLoading} onClick={refresh} />}
        >
          {failure && <Banner tone="danger">{failure}</Banner>}
          {!isLoading && !failure && queue.length === 0 && <EmptyState title="Brak produktów do weryfikacji." />}
          {queue.map(({ id, company, name, segment }) => (
            <ListRow key={id} title={`${company} · ${name}`} onClick={() => void open(id)}>
              <span className="caption">{segment}</span>
            </ListRow>
          ))}
        </Card>
        <ProductsToRead />
      </div>
    )

  const View = isFormat2(opened.parameters) ? Parameters : FlatParameters
  const decide = (status: Decision) => () => zapiszWeryfikacjeParametrow(opened, status)
  return (
    <div className="flex flex-col gap-3">
      <Button variant="ghost" className="self-start" onClick={() => setOpened(null)}>
        ← lista ({queue.length})
      </Button>
      {failure && <Banner tone="danger">{failure}</Banner>}
      <View product={opened.product} dane={opened.dane} onRemove={remove} />
      <div className="flex flex-wrap gap-2">
        <Button variant="primary" size="lg" disabled={isSaving} onClick={decide('zweryfikowane')}>
          {`Zatwierdź${edytowane ? ' (z poprawkami)' : ''}`}
        </Button>
        <Button size="lg" disabled={isSaving} onClick={decide('do_ponownej_ekstrakcji')}>
          Wyciągnij jeszcze raz
        </Button>
        <Button size="lg" variant="danger-quiet" disabled={isSaving} onClick={decide('odrzucone')}>
          Odrzuć
        </Button>
      </div>
    </div>
  )
}

function useQueue() {
  const [queue, setQueue] = useState<readonly Stored<ProduktOwu>[]>([])
  const [isLoading, setIsLoading] = useState(true)
  const [failure, setFailure] = useState('')
  const [round, setRound] = useState(0)

  useEffect(() => {
    let isWanted = true
    const isWaiting = where('parametry_stan', '==', 'do_weryfikacji')
    readList<ProduktOwu>(db, dataPath(termsProductsCollection), [isWaiting, limitTo(mostInQueue)])
      .then(
        (found) => {
          const title = ({ company, name }: ProduktOwu) => `${company}${name}`
          if (isWanted) setQueue(found.toSorted((a, b) => title(a).localeCompare(title(b), 'pl')))
        },
        (error: unknown) => isWanted && setFailure(errorMessage(error)),
      )
      .finally(() => isWanted && setIsLoading(false))
    return () => {
      isWanted = false
    }
  }, [round])

  return {
    queue,
    isLoading,
    failure,
    setFailure,
    refresh() {
      setFailure('')
      setIsLoading(true)
      setRound((count) => count + 1)
    },
    drop: (id: string) => setQueue((waiting) => waiting.filter((product) => product.id !== id)),
  }
}
