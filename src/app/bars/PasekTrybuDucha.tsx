import { Clock, Ghost } from 'lucide-react'
import { formatMinutesSeconds } from '@/core/time/timeOfDay'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'
import { AccountBar } from './AccountBar'

interface Props {
  officeName?: string
  supportSecondsLeft: number
  onExit: () => unknown
}

/** Stands above every screen while support is inside somebody's account. */
export function PasekTrybuDucha({ officeName, supportSecondsLeft, onExit }: Props) {
  const { t } = useText('sek.PasekTrybuDucha')
  const [p0, p1] = formatMinutesSeconds(supportSecondsLeft, { padMinutes: true }).split(':')

  return (
    <AccountBar icon={Ghost} tone="warning" caption="Ghost Mode" name={officeName || t('podgladBiura')}>
      <p role="timer" className="num flex items-center gap-1.5 text-xs font-medium @2xl/area:mr-2 @2xl/area:text-sm">
        <Clock size={14} />
        {supportSecondsLeft > 0 ? t('zgodaAgentaZostalo', { p0, p1 }) : t('wejscieZaZgodaAgenta')}
      </p>
      <Button onClick={onExit}>{t('wyjdz')}</Button>
    </AccountBar>
  )
}
