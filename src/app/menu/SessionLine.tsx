import { dateFormat } from '@/core/texts/intlFormats'
import { classes } from '@/ui/classes'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'

const clockFormat = dateFormat({ hour: '2-digit', minute: '2-digit' })
const clockStepMs = 5000

interface Props {
  person: string
  orgId: string | null
  folded: boolean
}

/** The time, and who is signed in. */
export function SessionLine({ person, orgId, folded }: Props) {
  const { t } = useText()
  const now = useNow(clockStepMs)
  const who = `${person} · ID: ${orgId || t('common.none')}`

  return (
    <div title={who} className={classes('text-xs leading-4.5 text-muted', folded ? 'text-center' : 'px-4')}>
      <p className="truncate">
        <span aria-hidden className="mr-1 inline-block size-1.75 rounded-full bg-sold-dot" />
        <b className="num font-semibold text-text">{clockFormat().format(now)}</b>
        {!folded && ` ${t('app.sessionActive')}`}
      </p>
      {!folded && <p className="truncate">{who}</p>}
    </div>
  )
}
