import { Network } from 'lucide-react'
import { formatDateTime } from '@/core/time/formatDates'
import { directorViewsCollection } from '@/core/database/paths'
import type { Organization, WgladDyrektora } from '@/core/records/organization'
import { getStructureName } from '@/core/people/structurePolicy'
import { limitTo, orderBy, where } from '@/platform/database'
import { Card } from '@/ui/Card'
import { ListRow } from '@/ui/ListRow'
import { useList } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { VisitLog } from './VisitLog'

const visitsShown = 50

interface Props {
  orgId: string
  office: Organization | null
  nazwaKlientaPoId: (leadId: string) => string
}

/** Tells a manager that his office belongs to a structure, and which cards its director has opened. */
export function DirectorVisits({ orgId, office, nazwaKlientaPoId }: Props) {
  const { t } = useText('ochronaDanych')
  const visits = useList<WgladDyrektora>(
    [directorViewsCollection],
    [where('orgId', '==', orgId), orderBy('kiedy', 'desc'), limitTo(visitsShown)],
  )
  if (!office?.strukturaId && !office?.politykaStruktury && visits.records.length === 0) return null

  const nazwa = office?.strukturaNazwa || getStructureName(office)
  const directors = [...new Set(visits.records.map(({ dyrektorEmail }) => dyrektorEmail).filter(Boolean))]

  return (
    <Card
      icon={Network}
      title={t('strukturaTytul')}
      text={nazwa ? t('strukturaInfoNazwa', { nazwa }) : t('strukturaInfo')}
    >
      <p className="text-sm text-soft">
        {t('strukturaPodglad2')} {directors.length > 0 && t('strukturaDyrektorzy', { kto: directors.join(', ') })}
      </p>
      <VisitLog title={t('wejsciaTytul')} visits={visits} emptyText={t('wejsciaPusto')}>
        {({ id, leadId, dyrektorEmail, kiedy }) => (
          <ListRow
            key={id}
            title={nazwaKlientaPoId(leadId) || `${t('karta')} ${leadId.slice(0, 8)}`}
            text={dyrektorEmail}
          >
            <span className="caption num">{kiedy && formatDateTime(kiedy)}</span>
          </ListRow>
        )}
      </VisitLog>
    </Card>
  )
}
