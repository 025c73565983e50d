import { Checkbox } from '@/ui/Checkbox'
import { useText } from '@/ui/useText'
import { zapiszKrokPrzewodnika } from '../caseServices'
import { stepText } from '../stepText'
import { TermsQuote } from '../TermsQuote'
import type { CasePart } from './casePart'
import { CaseSection } from './CaseSection'

export function FirstHourGuide({ ctx, sprawa, isEditable, isRunning, wykonajAkcjeSprawy }: CasePart) {
  const { t } = useText()
  const { przewodnik = [] } = sprawa
  if (przewodnik.length === 0) return null

  return (
    <CaseSection title={t('szkody.przewodnik.tytul')}>
      <div className="flex flex-col gap-2 touch:gap-0">
        {przewodnik.map((step) => {
          const key = `krok-${step.id}`
          const isDone = isRunning(key) ? !step.zrobione : step.zrobione
          return (
            <Checkbox
              key={step.id}
              label={<span className={isDone ? 'text-muted line-through' : ''}>{stepText(step, t)}</span>}
              hint={step.cytat ? <TermsQuote cytat={step.cytat} /> : step.dokument}
              checked={isDone}
              disabled={!isEditable}
              onChange={(done) => wykonajAkcjeSprawy(key, () => zapiszKrokPrzewodnika(ctx, sprawa, step.id, done))}
            />
          )
        })}
      </div>
    </CaseSection>
  )
}
