/*
 * Shows one row per office with its month's premium, and lets a director type a goal and a
 * commission rate. Each render builds the rows from the stored data in S with the typed drafts
 * laid over it, so progress follows the goal while it is being typed. Saving takes a row, checks
 * both drafts, writes what has changed and then drops those drafts, after which the stored values
 * show again.
 */
import { Check, Target } from 'lucide-react'
import { useState } from 'react'
import { kwotaZl, zloty } from '@/core/amounts/formatAmounts'
import { withoutFields } from '@/core/database/storedValues'
import { stawkaBiura } from '@/core/people/structurePolicy'
import { liczbaZTekstu } from '@/core/amounts/readAmounts'
import { errorMessage } from '@/core/texts/userError'
import { grupujCeleWgMiesiaca } from '@/reports/goals/goalsByMonth'
import type { WynikiStruktury } from '@/reports/structure/useWynikiStruktury'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Table } from '@/ui/Table'
import { TextInput } from '@/ui/TextInput'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { odczytajCel } from '../panel/goalEntry'
import { GoalProgress } from './GoalProgress'
import { OfficeName } from './OfficeName'

interface Props {
  S: WynikiStruktury
  etykieta: string
  userOrgId: string | null
}

/**
 * An absent key means that nothing was typed. An empty text is a draft too, and stands for a field
 * that was cleared.
 */
type Typed = Readonly<Record<string, string | undefined>>
type Status = 'ok' | 'blad'

const noteShownMs = 3000

/** The director sets every office's goal of the month and its commission rate. */
export function CeleIProwizjeBiur({ S, etykieta, userOrgId }: Props) {
  const { t } = useText('strukturaDyrektor')
  /** By month and office: an amount belongs to the month for which it was typed. */
  const [goals, setGoals] = useDraft<Typed>(null, '', {})
  // By office alone, unlike the goals, so a typed rate is still there after another month is
  // chosen.
  const [rates, setRates] = useDraft<Typed>(null, '', {})
  const [statuses, setStatuses] = useState<Readonly<Record<string, Status | undefined>>>({})
  const setStatus = (orgId: string, status?: Status) => setStatuses((all) => ({ ...all, [orgId]: status }))

  const rows = S.listaBiur.map((orgId) => {
    const office = S.dane[orgId]
    const result = S.wyniki[orgId]?.wynik ?? null
    const goalKey = `${S.miesiacWybrany}|${orgId}`
    const storedGoal = grupujCeleWgMiesiaca(office?.cele)[S.miesiacWybrany]?.biuro ?? null
    const goalText = goals[goalKey] ?? String(storedGoal ?? '')
    const typedGoal = odczytajCel(goalText)
    // An unreadable text leaves the stored goal in force. Null falls back to the sum of the
    // agents' goals, but a goal of 0 does not, and then no progress is worked out. With 3900 sold
    // and a goal of 6000, progress is 65.
    const goal = (typedGoal === undefined ? storedGoal : typedGoal) ?? result?.razem.celAgentow
    const rate = stawkaBiura(office?.org, result?.miesiac.od)
    // A rate that is already set is locked outside the current month. Where none was set, one can
    // still be entered for a past month.
    const isRateFinal = rate !== null && !result?.biezacy
    const storedRate = String(rate ?? '')
    // Hides the draft from a locked row, so that it is neither shown nor saved there.
    const typedRate = isRateFinal ? undefined : rates[orgId]
    return {
      orgId,
      goalKey,
      goalText,
      storedGoal,
      storedRate,
      isRateFinal,
      typedRate,
      isEdited: goals[goalKey] !== undefined || typedRate !== undefined,
      isUnknown: !result,
      areGoalsUnknown: !result || !!office?.bladCelow,
      premium: result?.razem.skladka ?? null,
      agentsGoal: result?.razem.celAgentow || null,
      reached: result && goal ? (result.razem.skladka / goal) * 100 : null,
    }
  })

  // Works on the row as it was when the button was pressed. The goal is written before the rate,
  // and the drafts go only after both, so an error in either leaves the typed texts in their
  // fields.
  async function save({ orgId, goalKey, storedGoal, storedRate, typedRate }: (typeof rows)[number]) {
    const typedGoal = goals[goalKey]
    // Undefined has two sources: nothing typed, or a text that cannot be read. The check below
    // tells them apart by looking at the draft itself.
    const goal = typedGoal === undefined ? undefined : odczytajCel(typedGoal)
    // Typed and taken back again, it is no change.
    const rate = typedRate === undefined || typedRate === storedRate ? undefined : liczbaZTekstu(typedRate)
    // The range is tested in the positive and then negated, because NaN fails every comparison and
    // is refused this way.
    const isWrong =
      (typedGoal !== undefined && goal === undefined) || (rate !== undefined && !(rate >= 0 && rate <= 100))
    if (isWrong) return setStatus(orgId, 'blad')
    try {
      // A goal equal to the stored one is skipped, so a draft typed back to its old value is
      // dropped without a write.
      if (goal !== undefined && goal !== storedGoal) await S.zapiszCele(orgId, S.miesiacWybrany, {}, goal)
      if (rate !== undefined) await S.zapiszStawke(orgId, rate)
    } catch (error) {
      console.warn('[Struktura] zapis celów/stawki', orgId, errorMessage(error))
      return setStatus(orgId, 'blad')
    }
    // What was typed while it was being saved stays.
    const without = (all: Typed, key: string, saved: string | undefined) =>
      all[key] === saved ? (withoutFields(all, [key]) as Typed) : all
    // If '5000' was sent and the field has since become '55000', the two differ, so the draft
    // stays and the row still counts as edited.
    setGoals((all) => without(all, goalKey, typedGoal))
    setRates((all) => without(all, orgId, typedRate))
    setStatus(orgId, 'ok')
    // Takes away only a success. If a later attempt has failed in the meantime, its error stays in
    // view.
    setTimeout(() => setStatuses((all) => (all[orgId] === 'ok' ? { ...all, [orgId]: undefined } : all)), noteShownMs)
  }

  return (
    <Card flush icon={Target} title={t('celeTytul', { miesiac: etykieta })} text={t('celeOpis')}>
      <Table
        label={t('celeTytul', { miesiac: etykieta })}
        rows={rows}
        rowKey={({ orgId }) => orgId}
        empty={t('brakBiur')}
        columns={[
          {
            header: t('kolBiuro'),
            cell: ({ orgId, isUnknown }) => (
              <OfficeName nazwa={S.nazwaBiura(orgId)} wlasne={orgId === userOrgId} blad={isUnknown} />
            ),
          },
          {
            header: t('kolSkladka'),
            align: 'right',
            cell: ({ premium }) => (premium === null ? '—' : kwotaZl(premium)),
          },
          {
            header: t('celeSumaAgentow'),
            align: 'right',
            cell: ({ agentsGoal }) => (agentsGoal === null ? '—' : kwotaZl(agentsGoal)),
          },
          {
            header: t('celeCelBiura'),
            // The field is closed while the goals are unknown, since an empty one would then look
            // like an office without a goal. The agents' sum appears as the placeholder because it
            // applies when no goal is set.
            cell: ({ orgId, goalKey, goalText, areGoalsUnknown, agentsGoal }) => (
              <TextInput
                size="md"
                className="w-36"
                inputMode="numeric"
                unit={zloty()}
                aria-label={t('celeCelBiuraAria', { nazwa: S.nazwaBiura(orgId) })}
                disabled={areGoalsUnknown}
                placeholder={agentsGoal === null ? undefined : String(Math.round(agentsGoal))}
                value={goalText}
                onChange={(text) => setGoals((all) => ({ ...all, [goalKey]: text }))}
              />
            ),
          },
          { header: t('kolCel'), cell: ({ reached }) => <GoalProgress procent={reached} className="block min-w-20" /> },
          {
            header: t('celeStawka'),
            cell: ({ orgId, storedRate, typedRate, isRateFinal, isUnknown }) => (
              <TextInput
                size="md"
                className="w-24"
                inputMode="decimal"
                unit="%"
                aria-label={t('celeStawkaAria', { nazwa: S.nazwaBiura(orgId) })}
                disabled={isUnknown || isRateFinal}
                value={typedRate ?? storedRate}
                onChange={(text) => setRates((all) => ({ ...all, [orgId]: text }))}
              />
            ),
          },
          {
            header: '',
            cell: (row) => (
              <span className="flex flex-wrap items-center gap-2 py-1.5">
                <Button disabled={!row.isEdited} onClick={() => save(row)}>
                  {t('zapisz')}
                </Button>
                {statuses[row.orgId] === 'ok' && (
                  <span role="status" className="flex items-center gap-1 text-sm text-success-text">
                    <Check size={14} />
                    {t('zapisano')}
                  </span>
                )}
                {statuses[row.orgId] === 'blad' && (
                  <span role="alert" className="text-sm text-danger-text">
                    {t('celeBlad')}
                  </span>
                )}
              </span>
            ),
          },
        ]}
      />
      <p className="caption border-t px-4 py-3">{t('celeStopka')}</p>
    </Card>
  )
}
