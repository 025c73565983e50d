import { ArrowRight } from 'lucide-react'
import { Fragment } from 'react'
import type { Kandydat } from '@/core/records/recruitment'
import { closedStages, type Etap, nazwaEtapu, openStages, stageOf } from '@/core/recruitment/stages'
import { Chip } from '@/ui/Chip'
import { scrollStrip } from '@/ui/scrollStrip'
import { useText } from '@/ui/useText'

interface Props {
  candidate: Kandydat
  busy: boolean
  onChoose: (stage: Etap) => void
}

/** Where the candidate stands on the board. Moving him here tells him nothing. */
export function StageStrip({ candidate, busy, onChoose }: Props) {
  const { t } = useText('sek.PanelRekrutacja')
  const chip = (stage: Etap, isCurrent: boolean) => (
    <Chip
      pressed={isCurrent}
      tone={stage.tone === 'neutral' ? 'accent' : stage.tone}
      aria-disabled={isCurrent}
      disabled={busy && !isCurrent}
      title={isCurrent ? t('obecnyEtap') : t('przestawNaEtap', { etap: nazwaEtapu(stage) })}
      onClick={() => !isCurrent && onChoose(stage)}
    >
      {`${isCurrent ? '● ' : ''}${nazwaEtapu(stage)}`}
    </Chip>
  )

  return (
    <div>
      <p className="mb-1.5 text-sm">
        <b className="font-semibold">{t('etapRekrutacji')}</b>{' '}
        <span className="text-muted">{t('toTylkoStatusNaTablicyKliknij')}</span>
      </p>
      <div ref={scrollStrip} className="strip items-center gap-1.5">
        {openStages.map((stage, place) => (
          <Fragment key={stage.id}>
            {place > 0 && <ArrowRight size={14} className="flex-none text-faint" />}
            {chip(stage, stageOf(candidate).id === stage.id)}
          </Fragment>
        ))}
        <span className="mx-1 h-6 flex-none border-l" />
        {closedStages.map((stage) => (
          <Fragment key={stage.id}>{chip(stage, candidate.etap === stage.id)}</Fragment>
        ))}
      </div>
    </div>
  )
}
