/*
 * Shows how far a person has come towards the premium goal of a month and, where saving is
 * allowed, lets it be changed on the spot. The typed text belongs to the parent and doubles as the
 * switch: a string opens GoalEditor, null closes it. From there the text goes through odczytajCel
 * to onSave, and a successful save sets it back to null. Below stand earlier results as background
 * for a talk.
 */
import { X } from 'lucide-react'
import { useState } from 'react'
import { kwotaZl, tekstProcentu, zloty } from '@/core/amounts/formatAmounts'
import { errorMessage } from '@/core/texts/userError'
import type { WynikOsoby } from '@/reports/team/personResults'
import type { WynikiZespolu } from '@/reports/team/teamResults'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { kolorRealizacjiCelu } from '@/ui/charts/chartColors'
import { Field } from '@/ui/Field'
import { IconButton } from '@/ui/IconButton'
import { Pairs } from '@/ui/Pairs'
import { Progress } from '@/ui/Progress'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import { odczytajCel, threeMonthMean } from '../goalEntry'

interface Props {
  w: WynikOsoby
  wynik: WynikiZespolu
  etykietaMiesiaca: string
  /** Null while the editor is closed. */
  typed: string | null
  /**
   * Called with a text to open the editor or follow the typing, and with null to close it and drop
   * what was typed.
   */
  setTyped: (text: string | null) => void
  /** Without it the goal is only shown. */
  onSave?: (skladka: number) => Promise<unknown>
}

/** The person's premium goal, and what a talk about it needs. */
export function GoalTab({ w, wynik, etykietaMiesiaca, typed, setTyped, onSave }: Props) {
  const { t } = useText('sek.PanelZespolu')
  // The button opens the editor with the goal, or with the hint if there is none: no goal and a
  // hint of 1500 start with "1500". A goal of 0 starts with an empty field, since ?? does not pass
  // it on to the hint.
  const { podpowiedzCelu: hint, poprzedni } = w
  // A goal of 0 becomes null and is shown as no goal, which also keeps 0 out of the divisions in
  // GoalReached.
  const cel = w.cel || null
  // Both are needed: without onSave a text left in typed does not open the editor.
  const isEditing = typed !== null && !!onSave

  return (
    <>
      <Card
        title={t('celSkladki', { a: etykietaMiesiaca })}
        actions={
          onSave &&
          !isEditing && (
            <Button onClick={() => setTyped(String((w.cel ?? hint) || ''))}>{t(cel ? 'zmienCel' : 'ustawCel')}</Button>
          )
        }
      >
        {isEditing ? (
          <GoalEditor hint={hint} typed={typed} setTyped={setTyped} onSave={onSave} />
        ) : cel ? (
          <GoalReached w={w} cel={cel} isCurrent={wynik.biezacy} />
        ) : (
          <p className="text-sm text-soft">
            {t('brakCeluNaTenMiesiac', { a: hint ? t('podpowiedzSystemuKwota', { a: kwotaZl(hint) }) : '' })}
          </p>
        )}
        <p className="caption mt-3">{t('agentWidziTenSamCel')}</p>
      </Card>
      <Card title={t('tloDoRozmowyOCelu')}>
        <Pairs
          pairs={[
            [t('sredniaZ3Miesiecy'), kwotaZl(threeMonthMean(w.trend, wynik.biezacy))],
            [t('najlepszyMiesiac'), kwotaZl(Math.max(...w.trend))],
            [t('poprzedniMiesiacPodpis'), `${kwotaZl(poprzedni.skladka)} ${t('polis', { a: poprzedni.polisy })}`],
          ]}
        />
      </Card>
    </>
  )
}

/**
 * cel must not be 0, as it divides twice. The forecast appears for the current month alone.
 */
function GoalReached({ w, cel, isCurrent }: { w: WynikOsoby; cel: number; isCurrent: boolean }) {
  const { t } = useText('sek.PanelZespolu')
  // A premium of 750 against a goal of 1000 gives 75, and 1200 gives 120. The value is not capped
  // here before it goes to Progress and the colour.
  const reached = (w.skladka / cel) * 100
  return (
    <>
      <p className="flex flex-wrap justify-between gap-2 text-sm">
        {t('skladka')}
        <span className="num">
          <b>{`${kwotaZl(w.skladka)} / ${kwotaZl(cel)}`}</b>{' '}
          <span className="text-muted">{`(${tekstProcentu(reached)})`}</span>
        </span>
      </p>
      <Progress className="mt-1.5" value={reached} color={kolorRealizacjiCelu(reached)} />
      {isCurrent && (
        <p className="mt-2 text-sm text-soft">
          {t('prognozaPrzyObecnymTempie')}
          <b>{kwotaZl(w.prognoza)}</b>
          {t('celu2', { a: tekstProcentu((w.prognoza / cel) * 100) })}
        </p>
      )}
    </>
  )
}

function GoalEditor({
  hint,
  typed,
  setTyped,
  onSave,
}: {
  /**
   * Null hides the line with the hint. A click on the hint just fills the field; it still has to
   * be saved.
   */
  hint: number | null
  typed: string
  setTyped: (text: string | null) => void
  onSave: (skladka: number) => Promise<unknown>
}) {
  const { t } = useText('sek.PanelZespolu')
  const { t: common } = useText('common')
  const [error, setError] = useState<string>()

  // Runs on Enter as well as from the button. Until onSave has succeeded the editor stays open
  // with its text, so a refused or failed goal can be corrected.
  async function save() {
    const goal = odczytajCel(typed)
    // undefined stands for a text that cannot be read and stops here. Null is let through and is
    // sent as 0 below, which GoalTab shows as no goal.
    if (goal === undefined) return setError(t('wpiszKwoteWZlotych'))
    setError(undefined)
    try {
      await onSave(goal ?? 0)
    } catch (reason) {
      console.warn('[Karta agenta] cel:', errorMessage(reason))
      return setError(t('nieUdaloSieZapisacCelu'))
    }
    // Must come after the await: GoalTab takes the editor away as soon as typed is null, and an
    // error message would have nowhere to appear.
    setTyped(null)
  }

  return (
    <>
      <Field error={error}>
        <div className="flex items-center gap-2">
          <TextInput
            autoFocus
            inputMode="numeric"
            aria-label={t('celSkladkiWZlotych')}
            className="w-40"
            unit={zloty()}
            value={typed}
            onChange={setTyped}
            onEnter={save}
          />
          <Button size="lg" variant="primary" onClick={save}>
            {common('save')}
          </Button>
          <IconButton icon={X} label={common('cancel')} onClick={() => setTyped(null)} />
        </div>
      </Field>
      {hint !== null && (
        <p className="mt-2 text-sm text-soft">
          {t('podpowiedzSrednia')}
          <button type="button" className="link font-semibold" onClick={() => setTyped(String(hint))}>
            {kwotaZl(hint)}
          </button>
        </p>
      )}
    </>
  )
}
