import { nazwaLubEmail } from '@/core/people/people'
import { dataPL } from '@/core/time/formatDates'
import { stoodInFor } from '@/secretariat/agendas'
import { Banner } from '@/ui/Banner'
import { useText } from '@/ui/useText'
import type { BinderProps } from '../root'

/** For whom the person stands in, today or soon. It opens nothing to him. */
export default function StandIn({ root: { absences, user } }: BinderProps) {
  const { t } = useText('secretariat')
  return (
    <Banner className="w-full" title={t('standsInFor')}>
      {stoodInFor(absences, user.uid).map((absence) => (
        <p key={`${absence.userUid} ${absence.from}`}>
          {nazwaLubEmail({ name: absence.userName, email: absence.userEmail })}, {dataPL(absence.from)} –{' '}
          {dataPL(absence.to)}
        </p>
      ))}
    </Banner>
  )
}
