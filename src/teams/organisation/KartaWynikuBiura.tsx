/*
 * Draws one card of monthly results: premium, forecast, goal, policies, meetings and trend. The
 * same card serves a single office and the sum of all of them, told apart by whether `suma` is
 * given. `biezacy` changes the notes under the figures, and `onClick` makes the whole card a
 * button.
 */
import { Building2, ChevronRight, Eye } from 'lucide-react'
import type { ReactNode } from 'react'
import { kwotaZl, tekstProcentu } from '@/core/amounts/formatAmounts'
import type { PorownanieBiura } from '@/reports/structure/structureRanking'
import { Badge } from '@/ui/Badge'
import { classes } from '@/ui/classes'
import { useText } from '@/ui/useText'
import { ChangeText } from '../structure/ChangeText'
import { GoalProgress } from '../structure/GoalProgress'
import { OfficeName } from '../structure/OfficeName'

interface Props {
  w: PorownanieBiura & { nazwa: string; blad?: boolean }
  /**
   * Place in the ranking, counted from 1; a 0 would not be shown.
   */
  miejsce?: number
  /**
   * True while the month is still running: the forecast is then explained and the trend compares
   * up to the same day. Otherwise the month is described as closed.
   */
  biezacy: boolean
  /**
   * The reader's own office: the card offers to open the panel instead of a preview, and the eye
   * is left out.
   */
  wlasne?: boolean
  /** How many offices the sums are of; only on the card of sums. */
  suma?: number
  onClick?: () => void
}

/** One office's month in six figures, or that of all offices. */
export function KartaWynikuBiura({ w, miejsce, biezacy, wlasne = false, suma, onClick }: Props) {
  const { t } = useText('sek.PanelDyrektora')
  const { t: shared } = useText('strukturaDyrektor')
  // Without `onClick` this is a plain section, with no hover or arrow. Everything inside is built
  // of spans, as a button may not contain block elements such as `div`.
  const Frame = onClick ? 'button' : 'section'

  // `suma` is compared with undefined, so a sum of 0 offices still gets its badge. The goal
  // forecast likewise tests for null, so 0 percent is shown and only a missing percentage leaves
  // the note out.
  return (
    <Frame
      {...(onClick && { type: 'button', onClick })}
      className={classes(
        'panel block w-full p-4 text-left',
        suma !== undefined && 'bg-fill',
        onClick && 'transition-colors hover:bg-fill',
      )}
    >
      <span className="mb-3 flex items-center gap-2">
        {miejsce && <span className="num text-muted">{miejsce}.</span>}
        {suma !== undefined && <Building2 size={16} className="text-muted" />}
        <span className="min-w-0 flex-1">
          <OfficeName nazwa={w.nazwa} wlasne={wlasne} blad={w.blad} />{' '}
          {suma !== undefined && <Badge>{t('biurIle', { n: suma })}</Badge>}
        </span>
        {onClick && (
          <span className="flex items-center gap-1 text-sm text-soft">
            {!wlasne && <Eye size={14} />}
            <span className="narrow:hidden">{wlasne ? t('otworzPanel') : t('podglad')}</span>
            <ChevronRight size={16} />
          </span>
        )}
      </span>
      <span className="grid grid-cols-6 gap-x-4 gap-y-3 narrow:grid-cols-2 @max-4xl/area:grid-cols-3">
        <PoleWyniku label={shared('kolSkladka')} value={kwotaZl(w.skladka)} />
        <PoleWyniku
          label={t('prognoza')}
          value={kwotaZl(w.prognoza)}
          note={biezacy ? t('prognozaOpis') : t('miesiacZamkniety')}
        />
        <PoleWyniku
          label={shared('kolCel')}
          value={<GoalProgress procent={w.procentCelu} cel={w.cel} className="block" />}
          note={biezacy && w.procentPrognozy !== null && t('prognozaCelu', { p: tekstProcentu(w.procentPrognozy) })}
        />
        <PoleWyniku
          label={shared('kolPolisy')}
          value={w.polisy}
          note={shared('polisyPoprzednio', { n: w.polisyPoprzednio })}
        />
        <PoleWyniku
          label={shared('kolSpotkania')}
          value={w.spotkania}
          note={t('agenciAktywni', { a: w.aktywni, n: w.agenci })}
        />
        <PoleWyniku
          label={shared('kolTrend')}
          value={<ChangeText value={w.zmianaProc} />}
          note={t(biezacy ? 'doTegoDnia' : 'miesiacWczesniej', { kwota: kwotaZl(w.poprzednia) })}
        />
      </span>
    </Frame>
  )
}

/**
 * The value is always rendered, so 0 policies appears as 0. A note that is false, as for the goal
 * in a closed month, leaves no empty line behind.
 */
function PoleWyniku({ label, value, note }: { label: string; value: ReactNode; note?: ReactNode }) {
  return (
    <span className="min-w-0">
      <span className="caption block">{label}</span>
      <span className="num block font-semibold">{value}</span>
      {note && <span className="caption mt-0.5 block">{note}</span>}
    </span>
  )
}
