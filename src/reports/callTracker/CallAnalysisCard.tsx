import { ArrowRight } from 'lucide-react'
import { withColon } from '@/core/texts/text'
import { Badge } from '@/ui/Badge'
import { Progress } from '@/ui/Progress'
import type { Tone } from '@/ui/tones'
import { useQuotes, useText } from '@/ui/useText'
import type { CallAnalysis } from './callAnalysis'

const moodTones: Record<string, Tone | undefined> = {
  zainteresowany: 'success',
  sceptyczny: 'warning',
  odkładający: 'danger',
}

const objectionKeys: Record<string, string | undefined> = {
  cena: 'callTracker.objections.cena',
  czas: 'callTracker.objections.czas',
  konkurencja: 'callTracker.objections.konkurencja',
  brak_potrzeby: 'callTracker.objections.brak_potrzeby',
  wspolmalzonek: 'callTracker.objections.wspolmalzonek',
  inne: 'callTracker.objections.inne',
}

/** What the AI heard in a conversation. */
export function CallAnalysisCard({ analysis }: { analysis: CallAnalysis }) {
  const { t } = useText()
  const quoted = useQuotes()
  const { nastroj = '', gotowosc = 0, objekcja = '', zobowiazanie, nastepny_krok: nextStep } = analysis
  const tone: Tone = gotowosc >= 7 ? 'success' : gotowosc >= 4 ? 'warning' : 'danger'
  const objectionKey = objectionKeys[objekcja]

  return (
    <div className="mt-2 grid gap-1.5 rounded-md bg-fill p-3 text-sm wrap-anywhere">
      <p className="flex flex-wrap items-center gap-2">
        <b>KELVO AI</b>
        {nastroj && <Badge tone={moodTones[nastroj] ?? 'neutral'}>{nastroj}</Badge>}
        {objectionKey && <span>{`· ${withColon(t('callTracker.objection'))} ${t(objectionKey)}`}</span>}
      </p>
      <div className="flex items-center gap-2">
        <span className="text-muted">{withColon(t('callTracker.readiness'))}</span>
        <Progress className="max-w-40 flex-1" label={t('callTracker.readiness')} value={gotowosc * 10} tone={tone} />
        <b className="num">{gotowosc}/10</b>
      </div>
      {zobowiazanie && <p>{quoted(zobowiazanie)}</p>}
      {nextStep && (
        <p className="flex gap-1.5">
          <ArrowRight size={14} className="mt-0.75 flex-none" />
          {`${withColon(t('callTracker.nextStep'))} ${nextStep}`}
        </p>
      )}
    </div>
  )
}
