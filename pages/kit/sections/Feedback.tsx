/*
 * Collects the messages a screen can give: toasts, banners, progress, loading, empty and failed
 * states. One state value holds the live toast, and several samples write to it: dismissing a
 * static card replays that card's message, while the Toast button and the closable banner show the
 * first one. Everything else is drawn from fixed props.
 */
import { Plus, Users } from 'lucide-react'
import { useState } from 'react'
import type { ToastMessage } from '@/ui/toastMessage'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { LoadFailed } from '@/ui/LoadFailed'
import { Loading } from '@/ui/Loading'
import { Progress } from '@/ui/Progress'
import { Skeleton } from '@/ui/Skeleton'
import { SuccessNote } from '@/ui/SuccessNote'
import { Toast, ToastCard } from '@/ui/Toast'
import { pretendToWork } from '../samples'

/**
 * The last entry is a bare string, the other form that ToastMessage allows, so code that reads
 * these samples can't count on a type or message property. The order matters too, because
 * showToast takes the first entry.
 */
const toasts: ToastMessage[] = [
  { type: 'success', message: 'Dane zapisane pomyślnie!' },
  { type: 'error', message: 'Nie zapisano notatki. Sprawdź połączenie i spróbuj ponownie.' },
  { type: 'warning', message: 'Termin nakłada się na spotkanie o 16:00.' },
  { type: 'info', message: 'Skopiowano adres e-mail!' },
  'Mam trzy propozycje na dzisiejsze rozmowy.',
]

export default function Feedback() {
  // Null means that no live toast is shown; onClose puts it back to null. The static cards don't
  // depend on this value and stay on the page even after their dismiss button is used.
  const [toast, setToast] = useState<ToastMessage | null>(null)
  // Passes the same object each time, so while that toast is already in state another click
  // changes nothing and React has no new value to render. After a close the state is null and the
  // click shows it again.
  const showToast = () => setToast(toasts[0])

  // The index is good enough as a key for the cards because the array is constant: nothing is
  // inserted, removed or reordered. The second Progress is full and the third gets no value at
  // all, which covers the case of unknown progress.
  return (
    <div className="grid gap-3 *:grid *:content-start *:gap-3 @3xl/area:grid-cols-3">
      <div>
        {toasts.map((sample, place) => (
          <ToastCard key={place} toast={sample} onDismiss={() => setToast(sample)} />
        ))}
        <Button onClick={showToast}>Toast</Button>
        <Toast toast={toast} onClose={() => setToast(null)} />
      </div>
      <div>
        <Banner tone="danger">Nieprawidłowy e-mail lub hasło</Banner>
        <Banner tone="warning" action={<Button size="sm">Odnów</Button>}>
          Polisa mienia wygasa za 2 dni.
        </Banner>
        <Banner onClose={showToast}>Adres jest jeszcze przetwarzany — spróbuj ponownie za chwilę.</Banner>
        <Banner tone="success" title="E-mail zweryfikowany">
          Możesz się zalogować.
        </Banner>
        <Card className="space-y-3">
          <Progress value={19} />
          <Progress value={100} tone="success" thick />
          <Progress />
          <SuccessNote text="Rozpoznano: klient, termin, pilne" />
          <Loading />
        </Card>
      </div>
      <div>
        <Card flush>
          <EmptyState
            icon={Users}
            title="Brak klientów w tym widoku"
            text="Zmień filtry albo dodaj pierwszą osobę."
            action={<Button icon={Plus}>Nowy Klient</Button>}
          />
        </Card>
        <LoadFailed className="panel" onRetry={pretendToWork} />
        <Card>
          <Skeleton avatar lines={2} />
        </Card>
      </div>
    </div>
  )
}
