import { Trash2 } from 'lucide-react'
import { useEffect, useState } from 'react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import type { Stored } from '@/core/database/documents'
import { dataPath, legalActPath, legalActsCollection } from '@/core/database/paths'
import { withoutFields } from '@/core/database/storedValues'
import type { AktPrawny } from '@/core/records/terms'
import { errorMessage } from '@/core/texts/userError'
import { auth } from '@/platform/accounts/currentAccount'
import { db, deleteDocument, readList } from '@/platform/database'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { DateInput } from '@/ui/DateInput'
import { EmptyState } from '@/ui/EmptyState'
import { Field } from '@/ui/Field'
import { IconButton } from '@/ui/IconButton'
import { ListRow } from '@/ui/ListRow'
import { LoadFailed } from '@/ui/LoadFailed'
import { Textarea } from '@/ui/Textarea'
import { TextInput } from '@/ui/TextInput'
import { useDraft } from '@/ui/useDraft'
import { dodajAktPrawny, zaindeksujAktPrawny } from './legalActs'
import { legalActPresets } from './legalText'
import type { Log } from './libraryProducts'

const emptyAct = { name: '', shortCode: '', sourceUrl: '' }

interface Props {
  isShown: boolean
  log: Log
  requestConfirm: RequestConfirm
}

export function LegalActsTab({ isShown, log, requestConfirm }: Props) {
  const { acts, hasFailed, reload } = useActs(isShown)
  const [form, setForm] = useDraft(null, '', emptyAct)
  const [chosen, setChosen] = useState('')
  const missing = legalActPresets.filter(({ shortCode }) => !acts.some((act) => act.shortCode === shortCode))
  const tell = (error: unknown) => log(`Błąd: ${errorMessage(error)}`)

  async function add(preset = {}) {
    try {
      await dodajAktPrawny(db, { ...form, ...preset }, log)
      setForm(emptyAct)
      reload()
    } catch (error) {
      tell(error)
    }
  }

  async function remove(id: string) {
    try {
      await deleteDocument(db, legalActPath(id))
      if (chosen === id) setChosen('')
      log('USUNIĘTO AKT (uwaga: same fragmenty/indeks zostają w bazie — do ręcznego sprzątnięcia jeśli potrzeba).')
      reload()
    } catch (error) {
      tell(error)
    }
  }

  return (
    <div className="flex flex-col gap-3">
      {!hasFailed && acts.length < legalActPresets.length && (
        <Card title={`Szybkie dodanie (ustalona lista ${legalActPresets.length} pozycji)`}>
          <div className="flex flex-wrap gap-2">
            {missing.map((preset) => (
              <Button key={preset.shortCode} title={preset.name} onClick={() => add(preset)}>
                + {preset.shortCode}
              </Button>
            ))}
          </div>
        </Card>
      )}
      <Card title="Dodaj inny akt prawny ręcznie">
        <div className="flex flex-wrap gap-2">
          <TextInput
            className="min-w-56 flex-2"
            aria-label="Pełna nazwa aktu"
            placeholder="Pełna nazwa aktu..."
            value={form.name}
            onChange={(name) => setForm({ ...form, name })}
          />
          <TextInput
            className="min-w-32 flex-1"
            aria-label="Skrót"
            placeholder="Skrót (np. KC)"
            value={form.shortCode}
            onChange={(shortCode) => setForm({ ...form, shortCode })}
          />
          <TextInput
            className="min-w-56 flex-2"
            aria-label="Link do oficjalnego źródła"
            placeholder="Link do oficjalnego źródła (opcjonalnie), np. https://isap.sejm.gov.pl/..."
            value={form.sourceUrl}
            onChange={(sourceUrl) => setForm({ ...form, sourceUrl })}
          />
          <Button size="lg" disabled={!form.name.trim()} onClick={() => add()}>
            Dodaj akt
          </Button>
        </div>
      </Card>
      <Card flush title={`Akty prawne w Bazie Wiedzy (${acts.length})`}>
        {hasFailed && <LoadFailed title="Nie udało się wczytać aktów prawnych." onRetry={reload} />}
        {!hasFailed && acts.length === 0 && <EmptyState title="Brak dodanych aktów" />}
        {acts.map(({ id, name, articleCount, validAsOf }) => (
          <ListRow
            key={id}
            title={name}
            text={`${articleCount > 0 ? `Artykuły: ${articleCount}` : 'Brak wgranego tekstu'}${validAsOf ? ` · stan prawny na dzień ${validAsOf}` : ''}`}
            selected={id === chosen}
            onClick={() => setChosen(id)}
          >
            <IconButton
              icon={Trash2}
              variant="danger-quiet"
              label={`Usuń: ${name}`}
              onClick={() => requestConfirm(`Usunąć akt „${name}” dla wszystkich biur?`, () => remove(id), 'danger')}
            />
          </ListRow>
        ))}
      </Card>
      {chosen && <ActText actId={chosen} log={log} onStored={reload} />}
    </div>
  )
}

const emptyText = { validAsOf: '', text: '' }

function ActText({ actId, log, onStored }: { actId: string; log: Log; onStored: () => void }) {
  /** By act: a look at another one takes nothing along. */
  const [typed, setTyped] = useDraft<Readonly<Record<string, typeof emptyText>>>(null, '', {})
  const { validAsOf, text } = typed[actId] ?? emptyText
  const change = (changes: Partial<typeof emptyText>) =>
    setTyped((all) => ({ ...all, [actId]: { ...emptyText, ...all[actId], ...changes } }))
  const [isWorking, setIsWorking] = useState(false)

  async function ingest() {
    if (isWorking) return
    setIsWorking(true)
    try {
      const email = auth.currentUser?.email ?? null
      if (await zaindeksujAktPrawny(db, { actId, text, validAsOf, email }, log)) {
        setTyped((all) => withoutFields(all, [actId]) as typeof all)
        onStored()
      }
    } catch (error) {
      log(`BŁĄD: ${errorMessage(error)}`)
    } finally {
      setIsWorking(false)
    }
  }

  return (
    <Card>
      <div className="flex flex-col gap-3">
        <Field label="Stan prawny na dzień" className="w-52">
          <DateInput value={validAsOf} onChange={(day) => change({ validAsOf: day })} />
        </Field>
        <Field label='Wklej pełny tekst ustawy (podział na artykuły jest automatyczny — szuka wzorca "Art. N.", a gdy go nie ma: "Artykuł N", "Rekomendacja N" lub "Wytyczna N")'>
          <Textarea
            rows={10}
            longest={Infinity}
            value={text}
            onChange={(pasted) => change({ text: pasted })}
            placeholder="Art. 805. § 1. Przez umowę ubezpieczenia..."
          />
        </Field>
        <Button variant="primary" size="lg" block disabled={!text.trim()} busy={isWorking} onClick={ingest}>
          {isWorking ? 'DZIELENIE NA ARTYKUŁY I INDEKSOWANIE...' : 'WGRAJ I ZAINDEKSUJ TEKST'}
        </Button>
        <p className="caption">
          Ponowne wgranie dla tego samego aktu nadpisuje fragmenty o tych samych numerach artykułów (bez duplikatów) —
          bezpieczne przy aktualizacji po nowelizacji.
        </p>
      </div>
    </Card>
  )
}

/** Read each time the tab comes to the front. After a failure the old list stays. */
function useActs(isShown: boolean) {
  const [acts, setActs] = useState<readonly Stored<AktPrawny>[]>([])
  const [hasFailed, setHasFailed] = useState(false)
  const [round, setRound] = useState(0)

  useEffect(() => {
    if (!isShown) return
    readList<AktPrawny>(db, dataPath(legalActsCollection)).then(
      (found) => {
        setActs(found.toSorted((a, b) => (a.name ?? '').localeCompare(b.name ?? '', 'pl')))
        setHasFailed(false)
      },
      (error: unknown) => {
        console.error('[OwuIngestor]', errorMessage(error))
        setHasFailed(true)
      },
    )
  }, [isShown, round])

  return { acts, hasFailed, reload: () => setRound((count) => count + 1) }
}
