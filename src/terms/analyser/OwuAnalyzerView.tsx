import { useState } from 'react'
import { Badge } from '@/ui/Badge'
import { Page } from '@/ui/Page'
import { Segments } from '@/ui/Segments'
import { useText } from '@/ui/useText'
import type { AnalyserProps } from './analyserProps'
import { LegalAnalyser } from './LegalAnalyser'
import { TermsAnalyser } from './TermsAnalyser'

/** Answers questions from the indexed terms of insurers, or from legal acts. */
export function OwuAnalyzerView(props: AnalyserProps) {
  const { t } = useText('owuAnalyzer')
  const [source, setSource] = useState<'owu' | 'legal'>('owu')

  return (
    <Page
      title={
        <>
          {t('titleMain')} <span className="text-accent-text">{t('titleColored')}</span>
        </>
      }
      text={t('description')}
      actions={<Badge>{t('badge')}</Badge>}
    >
      <Segments
        label={t('badge')}
        options={[
          { value: 'owu', label: t('sourceOwu') },
          { value: 'legal', label: t('sourceLegal'), id: 'guide-owu-przepisy' },
        ]}
        value={source}
        onChange={setSource}
      />
      {/* Both stay, so that each keeps its question, its run and its answer. */}
      <div hidden={source !== 'owu'}>
        <TermsAnalyser {...props} />
      </div>
      <div hidden={source !== 'legal'}>
        <LegalAnalyser isShown={source === 'legal'} {...props} />
      </div>
    </Page>
  )
}
