import { useEffect, useState } from 'react'
import { brandLine } from '@/core/settings'
import { type AnalizaLogo, analizujLogo, pamiecAnalizLogo } from './analizujLogo'
import { classes } from './classes'
import { dobierzTloLogo, ksztaltLogo, normalizujTloLogo } from './logoBackground'
import { useText } from './useText'

interface Props {
  logo: string
  nazwa?: string
  /** The office's choice of ground; anything unknown is "auto". */
  tryb?: string
  /** The menu is folded. */
  zwiniete?: boolean
}

/** An office's own logo at the top of the side menu, cropped and set on a ground that suits it. */
export function LogoBiuraWMenu({ logo, nazwa = '', tryb, zwiniete }: Props) {
  const analysis = useAnalizaLogo(logo)
  const { tlo, ramka, dopasowane } = dobierzTloLogo(tryb, analysis)
  const square = ksztaltLogo(analysis?.proporcja) === 'kwadrat'
  // A light drawing needs no tile on a dark menu, but would vanish on a light one.
  const needsDarkGround = tlo === 'transparent' && normalizujTloLogo(tryb) === 'auto'

  return (
    <div className={classes('flex min-w-0', square ? 'items-center gap-2.5' : 'flex-col gap-0.5')}>
      <img
        src={analysis?.przyciete ?? logo}
        alt={nazwa}
        style={needsDarkGround ? undefined : { backgroundColor: tlo }}
        className={classes(
          'flex-none rounded-[0.5rem] object-contain',
          square ? 'size-11' : zwiniete ? 'size-10' : 'h-10 w-32 touch:w-24',
          dopasowane ? !square && 'px-1' : 'p-1',
          ramka && 'ring ring-line-strong',
          needsDarkGround && 'not-dark:bg-text not-dark:p-1',
        )}
      />
      {!zwiniete && (
        <div className="min-w-0">
          {square && nazwa && <p className="line-clamp-2 text-sm leading-4 font-semibold wrap-anywhere">{nazwa}</p>}
          <PoweredByStopka />
        </div>
      )}
    </div>
  )
}

export function PoweredByStopka() {
  const { t } = useText('kit')
  return (
    <p className="truncate pr-0.5 text-2xs text-muted">
      {t('poweredBy')} <b className="text-text italic">KELVO</b> <span className="text-accent-text">{brandLine}</span>
    </p>
  )
}

function useAnalizaLogo(logo: string): AnalizaLogo | null {
  const [latest, setLatest] = useState<{ logo: string; analysis: AnalizaLogo | null } | null>(null)

  useEffect(() => {
    let wanted = true
    if (logo) void analizujLogo(logo).then((analysis) => wanted && setLatest({ logo, analysis }))
    return () => {
      wanted = false
    }
  }, [logo])

  return latest?.logo === logo ? latest.analysis : (pamiecAnalizLogo.get(logo) ?? null)
}
