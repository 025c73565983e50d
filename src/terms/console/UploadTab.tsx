import { Trash2 } from 'lucide-react'
import { useState } from 'react'
import { orderBy } from '@/core/database/documents'
import { termsProductPath } from '@/core/paths'
import type { PlikOwu } from '@/core/records/terms'
import { errorMessage } from '@/core/userError'
import { db, deleteDocument } from '@/platform/database'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { Field } from '@/ui/Field'
import { FileDrop } from '@/ui/FileDrop'
import { IconButton } from '@/ui/IconButton'
import { ListRow } from '@/ui/ListRow'
import { LoadFailed } from '@/ui/LoadFailed'
import { Select } from '@/ui/Select'
import { TextInput } from '@/ui/TextInput'
import { useList } from '@/ui/useLive'
import { type Log, wgrajPdfOwu } from './libraryProducts'
import { companiesOf, type LibraryTabProps } from './ProductsTab'

export function UploadTab({ base, products, log }: LibraryTabProps) {
  const [company, setCompany] = useState('')
  const [productId, setProductId] = useState('')
  const ofCompany = products
    .filter((product) => product.company === company)
    .toSorted((a, b) => a.name.localeCompare(b.name, 'pl'))

  return (
    <Card>
      <div className="flex flex-col gap-4">
        <Field label={`1. Wybierz Towarzystwo (${base === 'group' ? 'Baza Grupowa' : 'Baza Indywidualna'})`}>
          <Select
            options={[
              { value: '', label: 'Wybierz firmę...' },
              ...companiesOf(products).map((name) => ({ value: name, label: name })),
            ]}
            value={company}
            onChange={(name) => {
              setCompany(name)
              setProductId('')
            }}
          />
        </Field>
        <Field label="2. Wybierz Produkt">
          <Select
            disabled={!company}
            options={[
              { value: '', label: `Wybierz produkt z ${company || '...'}` },
              ...ofCompany.map(({ id, name }) => ({ value: id, label: name })),
            ]}
            value={productId}
            onChange={setProductId}
          />
        </Field>
        {productId && <ProductDocuments productId={productId} log={log} />}
      </div>
    </Card>
  )
}

function ProductDocuments({ productId, log }: { productId: string; log: Log }) {
  const [label, setLabel] = useState('')
  const [file, setFile] = useState<File | null>(null)
  const [isWorking, setIsWorking] = useState(false)

  async function upload() {
    if (!file || isWorking) return
    setIsWorking(true)
    try {
      await wgrajPdfOwu(db, { productId, file, label }, log)
      setFile(null)
      setLabel('')
    } catch (error) {
      log(`BŁĄD: ${errorMessage(error)}`)
    } finally {
      setIsWorking(false)
    }
  }

  return (
    <>
      <Field label="Nazwa dokumentu w systemie">
        <TextInput placeholder="np. OWU 2026 / Aneks nr 4 / Tabela Limitów" value={label} onChange={setLabel} />
      </Field>
      <FileDrop
        accept=".pdf"
        title={file?.name ?? 'Upuść plik PDF lub kliknij tutaj'}
        hint={file ? 'Plik gotowy do indeksowania' : undefined}
        disabled={isWorking}
        onFiles={([chosen]) => setFile(chosen)}
      />
      <Button variant="primary" size="lg" block disabled={!file} busy={isWorking} onClick={upload}>
        {isWorking ? 'GŁĘBOKIE INDEKSOWANIE STRON...' : 'NAKARM SZTUCZNĄ INTELIGENCJĘ'}
      </Button>
      <FilesOfProduct productId={productId} log={log} />
    </>
  )
}

function FilesOfProduct({ productId, log }: { productId: string; log: Log }) {
  const files = useList<PlikOwu>(termsProductPath(productId, 'files'), [orderBy('addedAt', 'desc')])
  const remove = (id: string) =>
    deleteDocument(db, termsProductPath(productId, 'files', id)).catch((error: unknown) =>
      log(`Błąd: ${errorMessage(error)}`),
    )

  return (
    <section>
      <h3 className="mb-1 font-semibold">Zawartość teczki produktu:</h3>
      {files.error && <LoadFailed title="Nie udało się wczytać dokumentów." />}
      {!files.error && !files.loading && files.records.length === 0 && <EmptyState title="Brak dokumentów" />}
      {files.records.map(({ id, label, totalPages }) => (
        <ListRow key={id} title={label} text={`Zaindeksowane strony: ${totalPages}`}>
          <IconButton icon={Trash2} variant="danger-quiet" label={`Usuń: ${label}`} onClick={() => remove(id)} />
        </ListRow>
      ))}
    </section>
  )
}
