import { where } from '@/core/database/documents'
import { dataPath, termsProductPath, termsProductsCollection } from '@/core/database/paths'
import type { PowodOdczytu, ProduktOwu } from '@/core/records/terms'
import { errorMessage } from '@/core/texts/userError'
import { db, serverTime, updateDocument } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { ListRow } from '@/ui/ListRow'
import { LoadFailed } from '@/ui/LoadFailed'
import { useList } from '@/ui/useLive'

const reasons: Readonly<Record<PowodOdczytu, string>> = {
  w_toku: 'AI czyta je teraz.',
  brak_tekstu: 'Nie mamy tekstu OWU: to skan albo plik usunięto. Wgraj PDF, w którym da się zaznaczyć tekst.',
  brak_ai: 'Nie ma klucza do AI. Gdy będzie, wyciągnij je tutaj.',
  blad: 'AI nie dało pełnej odpowiedzi.',
  nowy_tekst: 'Tekst OWU odczytaliśmy dokładniej. Zatwierdzone parametry obowiązują, dopóki nie zatwierdzisz nowych.',
}

/** Indexed products without parameters, and those whose parameters should be read once more. */
export function ProductsToRead() {
  const { records, error } = useList<ProduktOwu>(dataPath(termsProductsCollection), [
    where('aktualnaWersjaId', '>', ''),
  ])
  const products = records.filter(({ parametry_powod, parametry_stan }) => parametry_powod || !parametry_stan)
  if (error) return <LoadFailed title="Nie udało się wczytać produktów bez parametrów." />
  if (products.length === 0) return null

  async function readAgain(id: string) {
    try {
      await updateDocument(db, termsProductPath(id), { parametry_powod: 'w_toku', parametry_zlecono: serverTime() })
    } catch (failure) {
      setAiToast({ type: 'error', message: errorMessage(failure) })
    }
  }

  return (
    <Card flush title={`Parametry do wyciągnięcia (${products.length})`}>
      {products.map(({ id, company, name, parametry_powod: reason }) => (
        <ListRow
          key={id}
          title={`${company} · ${name}`}
          text={reason ? reasons[reason] : 'Nie były jeszcze wyciągane.'}
        >
          {reason !== 'w_toku' && reason !== 'brak_tekstu' && (
            <Button size="sm" onClick={() => readAgain(id)}>
              Wyciągnij jeszcze raz
            </Button>
          )}
        </ListRow>
      ))}
    </Card>
  )
}
