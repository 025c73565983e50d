/*
 * Shows the structures that offices are grouped into, under a form that adds another. The view
 * reads the collection through `useList` and gives each record its own `KartaStruktury`, along
 * with the people, offices and confirm callback it received itself. The form holds its own draft
 * name and sends it through `createStructure`. It hands nothing back to the view, so a new
 * structure appears by way of the list and not through shared state.
 */
import { Network, Plus } from 'lucide-react'
import type { SubmitEvent } from 'react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import type { Stored } from '@/core/database/documents'
import { structuresCollection } from '@/core/database/paths'
import type { Organization, Struktura } from '@/core/records/organization'
import type { Coworker } from '@/core/records/user'
import { setAiToast } from '@/ui/aiToast'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { LoadFailed } from '@/ui/LoadFailed'
import { Skeleton } from '@/ui/Skeleton'
import { TextInput } from '@/ui/TextInput'
import { useBusy } from '@/ui/useBusy'
import { useDraft } from '@/ui/useDraft'
import { useList } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { structureFailure } from '../structureCalls'
import { createStructure } from './createStructure'
import { KartaStruktury } from './KartaStruktury'

interface Props {
  email: string
  people: readonly Coworker[]
  offices: readonly Stored<Organization>[]
  requestConfirm: RequestConfirm
}

/** The owner groups offices into structures, and names who directs them. */
export function StrukturyView({ email, people, offices, requestConfirm }: Props) {
  const { t } = useText('struktura')
  const structures = useList<Struktura>([structuresCollection])

  // The empty state waits until loading has ended without an error, since an empty list means
  // nothing before that. The records are sorted in every state, so `useList` has to give an array
  // even while loading or after a failure. `toSorted` leaves that array as it was, and the Polish
  // collation puts "Łódź" after "Lublin" and before "Mazowsze".
  return (
    <>
      <NewStructure />
      {structures.loading && <Skeleton lines={4} />}
      {structures.error && <LoadFailed text={t('loadError')} />}
      {!structures.loading && !structures.error && structures.records.length === 0 && (
        <EmptyState icon={Network} title={t('empty')} />
      )}
      {structures.records
        .toSorted((a, b) => a.nazwa.localeCompare(b.nazwa, 'pl'))
        .map((structure) => (
          <KartaStruktury
            key={structure.id}
            structure={structure}
            email={email}
            people={people}
            offices={offices}
            requestConfirm={requestConfirm}
          />
        ))}
    </>
  )
}

function NewStructure() {
  const { t } = useText('struktura')
  const [nazwa, setNazwa] = useDraft(null, '', '')
  const [isBusy, run] = useBusy()

  // The field is cleared only once the call has succeeded, so a name that was refused stays there
  // to be corrected. The error ends here as a toast and does not reach `run`.
  async function create() {
    try {
      await createStructure(nazwa)
      setNazwa('')
    } catch (error) {
      setAiToast({ type: 'error', message: structureFailure(error) })
    }
  }

  // Without `preventDefault` the browser would submit the form itself and reload the page.
  function submit(event: SubmitEvent) {
    event.preventDefault()
    void run(create)
  }

  return (
    <Card icon={Network} title={t('title')} text={t('intro')}>
      <form className="flex max-w-lg gap-2" onSubmit={submit}>
        <TextInput
          size="md"
          aria-label={t('createTitle')}
          placeholder={t('namePlaceholder')}
          required
          minLength={2}
          maxLength={100}
          value={nazwa}
          onChange={setNazwa}
        />
        <Button type="submit" variant="primary" icon={Plus} busy={isBusy}>
          {t('createButton')}
        </Button>
      </form>
    </Card>
  )
}
