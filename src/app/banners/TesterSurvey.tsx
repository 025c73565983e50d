import { CircleCheck, Star } from 'lucide-react'
import { useState } from 'react'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Checkbox } from '@/ui/Checkbox'
import { ChipGroup } from '@/ui/ChipGroup'
import { Dialog } from '@/ui/Dialog'
import { EmptyState } from '@/ui/EmptyState'
import { Field } from '@/ui/Field'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { RadioGroup } from '@/ui/RadioGroup'
import { Select } from '@/ui/Select'
import { useText } from '@/ui/useText'
import type { SurveyAnswers } from './testerProgram'

const ratings = Array.from({ length: 10 }, (_, place) => ({ value: place + 1, label: String(place + 1) }))

const testerFeatureOptions = {
  leads: 'testerProgram.featureLeads',
  calendar: 'testerProgram.featureCalendar',
  reports: 'testerProgram.featureReports',
  owu: 'testerProgram.featureOwu',
  email: 'testerProgram.featureEmail',
  market: 'testerProgram.featureMarket',
  call_tracker: 'testerProgram.featureCallTracker',
  ai: 'testerProgram.featureAI',
  other: 'testerProgram.featureOther',
}

const recommendOptions = {
  yes: 'testerProgram.recommendYes',
  no: 'testerProgram.recommendNo',
  not_sure: 'testerProgram.recommendNotSure',
}

interface Props {
  answers: SurveyAnswers
  onChange: (change: Partial<SurveyAnswers>) => void
  onSend: () => Promise<void>
  onClose: () => void
}

export function TesterSurvey({ answers, onChange, onSend, onClose }: Props) {
  const { t } = useText()
  const [state, setState] = useState<'open' | 'unrated' | 'sending' | 'failed'>('open')
  const optionsOf = (keys: Record<string, string>) =>
    Object.entries(keys).map(([value, key]) => ({ value, label: t(key) }))

  async function send() {
    if (!answers.rating) return setState('unrated')
    setState('sending')
    await onSend().catch((error: unknown) => {
      console.error('[TesterProgramPanel] zapis ankiety:', error)
      setState('failed')
    })
  }

  return (
    <Dialog
      title={t('testerProgram.surveyTitle')}
      subtitle={t('testerProgram.surveySubtitle')}
      submitLabel={t('testerProgram.submit')}
      cancelLabel={t('testerProgram.cancel')}
      dirty={false}
      onSubmit={send}
      onClose={() => state !== 'sending' && onClose()}
    >
      <Field
        required
        label={t('testerProgram.qRating')}
        error={state === 'unrated' && !answers.rating ? t('testerProgram.chooseRating') : undefined}
      >
        <div className="flex items-center justify-between gap-3">
          <ChipGroup options={ratings} value={answers.rating} onChange={(rating) => onChange({ rating })} />
          {answers.rating && (
            <span className="num flex items-center gap-1 text-sm font-semibold">
              <Star size={14} className="fill-current text-warning" />
              {answers.rating}/10
            </span>
          )}
        </div>
      </Field>
      <Field label={t('testerProgram.qBestFeature')}>
        <Select
          options={[{ value: '', label: '—' }, ...optionsOf(testerFeatureOptions)]}
          value={answers.bestFeature}
          onChange={(bestFeature) => onChange({ bestFeature })}
        />
      </Field>
      <PoleTekstowe
        etykieta={t('testerProgram.qMissing')}
        podpowiedz={t('testerProgram.qMissingPlaceholder')}
        wiersze={3}
        max={1500}
        value={answers.missing}
        onChange={(missing) => onChange({ missing })}
      />
      <Field label={t('testerProgram.qRecommend')}>
        <RadioGroup
          options={optionsOf(recommendOptions)}
          value={answers.recommend}
          onChange={(recommend) => onChange({ recommend })}
        />
      </Field>
      <Checkbox
        label={t('testerProgram.qConsent')}
        checked={answers.quoteConsent}
        onChange={(quoteConsent) => onChange({ quoteConsent })}
      />
      {state === 'failed' && <Banner tone="danger">{t('testerProgram.errorSubmit')}</Banner>}
    </Dialog>
  )
}

export function TesterThanks({ onClose }: { onClose: () => void }) {
  const { t } = useText('testerProgram')
  return (
    <Dialog size="sm" title={t('surveyTitle')} onClose={onClose}>
      <EmptyState
        icon={CircleCheck}
        title={t('thanksTitle')}
        text={t('thanksText')}
        action={
          <Button variant="primary" onClick={onClose}>
            {t('close')}
          </Button>
        }
      />
    </Dialog>
  )
}
