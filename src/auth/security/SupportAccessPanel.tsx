import { LifeBuoy, RefreshCw, ShieldCheck } from 'lucide-react'
import { useState } from 'react'
import { ServerTime } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { formatDateTime } from '@/core/time/formatDates'
import { supportAccessCollection, supportAccessLogCollection } from '@/core/database/paths'
import type { SupportAccessLogEntry, SupportAccessWindow } from '@/core/records/user'
import { supportAccessMinutes } from '@/core/people/sessions'
import { formatMinutesSeconds } from '@/core/time/timeOfDay'
import type { SetToast } from '@/ui/toastMessage'
import { errorMessage } from '@/core/texts/userError'
import { db, limitTo, orderBy, runTransaction, serverTime, where } from '@/platform/database'
import { Badge } from '@/ui/Badge'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { ListRow } from '@/ui/ListRow'
import { useDocument, useList } from '@/ui/useLive'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'
import { VisitLog } from './VisitLog'

const visitsShown = 20
const windowSeconds = supportAccessMinutes * 60

interface Props {
  user: { uid: string; email: string; orgId?: string | null }
  setAiToast: SetToast
}

// Transactions, since a write that waits for the connection would pass as an access that is open, or worse, closed.
function openWindow({ uid, email, orgId }: Props['user']): Promise<void> {
  return runTransaction(db, async (tx) =>
    tx.set([supportAccessCollection, uid], {
      uid,
      email: toLowerTrimmed(email),
      orgId: orgId ?? '',
      grantedAt: serverTime(),
      expiresAt: new ServerTime(Date.now() + windowSeconds * 1000),
    }),
  )
}

function closeWindow({ uid }: Props['user']): Promise<void> {
  return runTransaction(db, async (tx) => tx.delete([supportAccessCollection, uid]))
}

export function SupportAccessPanel({ user, setAiToast }: Props) {
  const { t } = useText('sek.SettingsView')
  const { record: consent } = useDocument<SupportAccessWindow>([supportAccessCollection, user.uid])
  const [logRound, setLogRound] = useState(0)
  const now = useNow(1000)
  const msLeft = (consent?.expiresAt?.toMillis() ?? 0) - now.getTime()
  const secondsLeft = Math.min(Math.floor(msLeft / 1000), windowSeconds)
  const isOpen = secondsLeft > 0

  async function open() {
    try {
      await openWindow(user)
      const message = t('pomocTechnicznaMaDostepPrzezMinut', { SUPPORT_WINDOW_MINUTES: supportAccessMinutes })
      setAiToast({ type: 'success', message })
    } catch (error) {
      setAiToast({ type: 'error', message: t('nieUdaloSieOtworzycDostepu', { blad: errorMessage(error) }) })
    }
  }

  async function close() {
    try {
      await closeWindow(user)
      setAiToast({ type: 'success', message: t('dostepPomocyTechnicznejZamkniety') })
    } catch (error) {
      setAiToast({ type: 'error', message: t('nieUdaloSieZamknacDostepu', { blad: errorMessage(error) }) })
    }
  }

  return (
    <Card icon={LifeBuoy} title={t('pomocTechnicznaKelvo')} text={t('niktNieWejdzieWTwojeKonto')}>
      {isOpen ? (
        <Banner
          tone="warning"
          className="num"
          title={t('dostepOtwartyZostalo', { p0: formatMinutesSeconds(secondsLeft, { padMinutes: true }) })}
        >
          {t('przezTenCzasPomocTechnicznaKelvo')}
        </Banner>
      ) : (
        <Banner tone="success" icon={ShieldCheck} title={t('dostepZamkniety')}>
          {t('niktZKelvoNieMozeTeraz')}
        </Banner>
      )}
      <div className="mt-3 flex flex-wrap gap-2">
        <Button wraps onClick={isOpen ? close : open}>
          {isOpen ? t('zamknijDostepTeraz') : t('wpuscPomocTechnicznaNaMinut', { n: supportAccessMinutes })}
        </Button>
        <Button variant="ghost" icon={RefreshCw} onClick={() => setLogRound(logRound + 1)}>
          {t('odswiezDziennik')}
        </Button>
      </div>
      <SupportVisits key={logRound} uid={user.uid} />
    </Card>
  )
}

function SupportVisits({ uid }: { uid: string }) {
  const { t } = useText('sek.SettingsView')
  const visits = useList<SupportAccessLogEntry>(
    [supportAccessLogCollection],
    [where('targetUid', '==', uid), orderBy('startedAt', 'desc'), limitTo(visitsShown)],
  )

  return (
    <VisitLog
      title={t('historiaWejscPomocyTechnicznej')}
      visits={visits}
      emptyText={t('niktZPomocyTechnicznejNigdyNie')}
    >
      {({ id, supporterEmail, startedAt, event }) => (
        <ListRow key={id} title={supporterEmail || t('pomocTechniczna')} text={formatDateTime(startedAt)}>
          {event === 'EXIT' ? <Badge>{t('wyjscie')}</Badge> : <Badge tone="warning">{t('wejscie')}</Badge>}
        </ListRow>
      )}
    </VisitLog>
  )
}
