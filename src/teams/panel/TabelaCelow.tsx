/*
 * Lists the agents with their premium goals for one month, lets them be typed in together with the
 * office's goal, and saves that month in one step. What a field shows comes from three layers: the
 * typed draft, then the saved goal, then the suggested amount. The sum in the total row is worked
 * out from the same texts, so it moves while he types. Saving passes the texts through
 * changedGoals, sends the result with zapiszCele, and after success drops the sent entries from
 * the draft, so that the fields fall back to the saved goals.
 */
import { Info, Lightbulb } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { kwotaZl, zloty } from '@/core/amounts/formatAmounts'
import { countedGoals, hasGoalIn, sumOfGoals } from '@/core/people/goalRules'
import { namesAmong } from '@/core/people/people'
import { errorMessage } from '@/core/texts/userError'
import type { MonthGoals } from '@/reports/goals/goalsByMonth'
import { OfLeavers } from '@/reports/OfLeavers'
import type { WynikOsoby } from '@/reports/team/personResults'
import type { WynikiZespolu } from '@/reports/team/teamResults'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { classes } from '@/ui/classes'
import { Segments } from '@/ui/Segments'
import { SuccessNote } from '@/ui/SuccessNote'
import { Table } from '@/ui/Table'
import { TextInput } from '@/ui/TextInput'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { Awatar } from './Awatar'
import { changedGoals, odczytajCel, threeMonthMean } from './goalEntry'
import type { ZakladkaKarty } from './panelTables'

export interface MiesiacCelow {
  /** YYYY-MM. */
  klucz: string
  nazwa: string
  biezacy: boolean
}

/** An office's goal of null is removed; one that is left out stays. */
export type ZapiszCele = (
  miesiac: string,
  agenci: Readonly<Record<string, number>>,
  biuro?: number | null,
) => Promise<unknown>

interface Props {
  wynik: WynikiZespolu
  /**
   * Must hold at least one month, because the key of the picked one is read during every render.
   */
  miesiace: readonly MiesiacCelow[]
  /**
   * Keyed by the klucz of a month. A month without an entry is treated as one without goals.
   */
  celeWgMiesiaca: Readonly<Record<string, MonthGoals | undefined>>
  zapiszCele: ZapiszCele
  otworzAgenta: (uid: string, tab: ZakladkaKarty) => void
  ponizej?: ReactNode
  tylkoPodglad?: boolean
  /** He may set goals although the rest is only for reading. */
  mozeCele?: boolean
}

const noGoals: MonthGoals = { agenci: {}, wlasne: [], biuro: null }
/**
 * The office shares the draft with the people and is told apart by this key alone, so no person's
 * id may equal it.
 */
const officeKey = 'biuro'
const noteShownMs = 3000

/** The goals of everybody and of the office, a month at a time. Fields without a goal offer a hint that can be saved. */
export function TabelaCelow(props: Props) {
  const { wynik, miesiace, celeWgMiesiaca, zapiszCele, otworzAgenta, ponizej } = props
  const { t } = useText('sek.PanelZespolu')
  const { t: full } = useText()
  // Reading only needs tylkoPodglad set and mozeCele not set; mozeCele alone changes nothing.
  const isReadOnly = !!props.tylkoPodglad && !props.mozeCele
  // Null until he picks a month or types. While it is null the table follows whichever month is
  // marked biezacy.
  const [chosen, setChosen] = useState<string | null>(null)
  /** Typed and not yet saved, by month and person. */
  const [typed, setTyped] = useDraft<Readonly<Record<string, string | undefined>>>(null, '', {})
  // 'blad' is a save that failed, 'nieczytelne' a text that was refused before anything was sent.
  const [status, setStatus] = useState<'ok' | 'blad' | 'nieczytelne' | null>(null)

  // His own choice comes first, then the current month, then the first of the list. A chosen month
  // that has left the list falls through to the next rule.
  const month = miesiace.find(({ klucz }) => klucz === chosen) ?? miesiace.find(({ biezacy }) => biezacy) ?? miesiace[0]
  const saved = celeWgMiesiaca[month.klucz] ?? noGoals
  // For the month YYYY-MM and the person u1 the key is "YYYY-MM|u1". The clean-up in save finds a
  // month's entries by the part up to the bar, so both have to change together.
  const entryKey = (who: string) => `${month.klucz}|${who}`
  // Takes the text as it is, readable or not, and clears the last message, which no longer fits
  // what the fields hold.
  const type = (who: string, text: string) => {
    // Goals that are half typed when a month begins stay before him.
    setChosen(month.klucz)
    setTyped((entries) => ({ ...entries, [entryKey(who)]: text }))
    setStatus(null)
  }
  // A typed empty text wins over the rest, because ?? passes on just null and undefined; a field
  // he emptied therefore stays empty. With nothing typed, a saved 1000 shows "1000", no saved goal
  // with a hint of 1500 shows "1500", and a saved 0 shows an empty field, not the hint.
  const textOf = ({ osoba, podpowiedzCelu }: WynikOsoby) =>
    typed[entryKey(osoba.id)] ?? String((saved.agenci[osoba.id] ?? podpowiedzCelu) || '')
  // The office has no hint in its text. The agents' sum appears merely as a placeholder, so an
  // untouched field without a goal is still empty when it is saved.
  const officeText = typed[entryKey(officeKey)] ?? String(saved.biuro ?? '')
  // Somebody switched off keeps a row just where hasGoalIn agrees and a goal other than 0 is saved
  // for the month.
  const people = wynik.lista.filter(
    ({ osoba }) => !osoba.isBlocked || (hasGoalIn(month.klucz, osoba) && saved.agenci[osoba.id]),
  )
  const nameOf = namesAmong(people.map(({ osoba }) => osoba))
  // Built from what the fields show, so unsaved hints count as well. A text that cannot be read
  // counts as 0 until it is corrected.
  const typedGoals = Object.fromEntries(people.map((person) => [person.osoba.id, odczytajCel(textOf(person)) ?? 0]))
  const everybody = wynik.lista.map(({ osoba }) => osoba)
  // The typed goals are spread last and replace the saved ones of the same person: with 1000 saved
  // and 1200 in the field, 1200 is counted. Entries of people without a row remain, which is why
  // countedGoals gets everybody and not the filtered rows.
  const sum = sumOfGoals({ ...countedGoals(saved.agenci, month.klucz, everybody), ...typedGoals })

  // People who are switched off are left out, as their goals have no field. The month, the texts
  // and the draft are those of the render in which he clicked, even if he moves on while the save
  // is running.
  async function save() {
    const goals = changedGoals(
      people
        .filter(({ osoba }) => !osoba.isBlocked)
        .map((person) => ({ ...person, uid: person.osoba.id, text: textOf(person) })),
      officeText,
      saved,
    )
    // One refused text stops the whole month, so nothing is stored by halves.
    if (!goals) return setStatus('nieczytelne')
    try {
      await zapiszCele(month.klucz, goals.agenci, goals.biuro)
    } catch (error) {
      console.warn('[Cele] zapis:', errorMessage(error))
      // The draft is left untouched here, so he can press the button again without retyping.
      return setStatus('blad')
    }
    // Other months keep what was typed for them, and so does a field that was changed in the meantime.
    const isSaved = ([key, text]: [string, string | undefined]) =>
      key.startsWith(`${month.klucz}|`) && text === typed[key]
    // entries is the latest draft, typed the one from the click. If "1200" was sent and he has
    // since made it "1300", the two differ and "1300" stays. A removed entry lets the field show
    // celeWgMiesiaca again, which has to bring the new goal.
    setTyped((entries) => Object.fromEntries(Object.entries(entries).filter((entry) => !isSaved(entry))))
    setStatus('ok')
    // Clears the note just if it still says 'ok'; an error that came up within the three seconds
    // must not vanish with it.
    setTimeout(() => setStatus((now) => (now === 'ok' ? null : now)), noteShownMs)
  }

  // isSaved means that some goal is stored, not that it equals the text. A hint gets the dashed
  // border, while 1200 typed over a saved 1000 does not.
  const input = (who: string, label: string, text: string, isSaved: boolean, placeholder?: string) => (
    <TextInput
      size="md"
      inputMode="numeric"
      aria-label={label}
      value={text}
      placeholder={placeholder}
      invalid={odczytajCel(text) === undefined}
      unit={zloty()}
      onChange={(value) => type(who, value)}
      className={classes('w-28', !isSaved && text !== '' && 'border-dashed border-accent text-accent-text')}
    />
  )

  return (
    <div className="grid items-start gap-3 wide:grid-cols-3">
      <Card
        flush
        className="min-w-0 wide:col-span-2"
        title={t('celeSkladki')}
        text={t(isReadOnly ? 'celeUstawionePrzezMenadzeraBiuraPodglad' : 'podpowiedzSystemuMozeszZmienic')}
        actions={
          <Segments
            label={t('miesiacCelow')}
            options={miesiace.map(({ klucz, nazwa }) => ({ value: klucz, label: nazwa }))}
            value={month.klucz}
            onChange={setChosen}
          />
        }
      >
        <Table
          rows={people}
          rowKey={({ osoba }) => osoba.id}
          empty={t('brakAgentow')}
          columns={[
            {
              header: t('agent'),
              total: t('celBiura'),
              cell: ({ osoba }) => (
                <button
                  type="button"
                  className="flex items-center gap-2 max-w-56 rounded-sm text-left font-semibold hover:underline narrow:max-w-full touch:min-h-11"
                  onClick={() => otworzAgenta(osoba.id, 'cele')}
                >
                  <Awatar osoba={osoba} size="sm" />
                  <span className="min-w-24 wrap-anywhere">{nameOf(osoba)}</span>
                  {osoba.isBlocked && <Badge tone="danger">{full('userMgmt.switchedOff')}</Badge>}
                </button>
              ),
            },
            {
              header: t('srednia3Mies'),
              align: 'right',
              // Comes from wynik, so picking another month above does not change it.
              cell: ({ trend }) => kwotaZl(threeMonthMean(trend, wynik.biezacy)),
            },
            {
              header: t('podpowiedz'),
              align: 'right',
              total: (
                <span className="whitespace-normal">
                  {t('sumaAgentow', { a: kwotaZl(sum) })}
                  <OfLeavers total={sum} rows={Object.values(typedGoals)} />
                </span>
              ),
              // Here null alone gives the dash. A hint of 0 is written as an amount, although the
              // input beside it stays empty.
              cell: ({ podpowiedzCelu }) =>
                podpowiedzCelu === null ? '—' : <span className="text-accent-text">{kwotaZl(podpowiedzCelu)}</span>,
            },
            {
              header: t('celNa', { a: month.nazwa }),
              total: isReadOnly
                ? amountOrDash(saved.biuro)
                : input(officeKey, t('celBiura'), officeText, saved.biuro !== null, sum ? String(sum) : undefined),
              cell(person) {
                const goal = saved.agenci[person.osoba.id]
                if (isReadOnly || person.osoba.isBlocked) return <b>{amountOrDash(goal)}</b>
                const label = t('celOsoby', { a: nameOf(person.osoba) })
                return input(person.osoba.id, label, textOf(person), goal !== undefined)
              },
            },
            {
              header: t('teraz'),
              total: !isReadOnly && <span className="font-normal text-muted">{t('pusteSumaCelow')}</span>,
              cell({ osoba }) {
                // The stored goal, not the typed one, so he can compare the two before saving. A
                // goal of 0 reads as none.
                const goal = saved.agenci[osoba.id]
                return <span className="text-muted">{goal ? t('zapisany', { p0: kwotaZl(goal) }) : t('brakCelu')}</span>
              },
            },
          ]}
        />
        {!isReadOnly && wynik.lista.length > 0 && (
          <div className="flex flex-wrap items-center justify-end gap-3 border-t px-4 py-3">
            <SuccessNote text={status === 'ok' ? t('celeZapisane') : null} />
            {(status === 'blad' || status === 'nieczytelne') && (
              <p role="alert" className="text-sm font-medium text-danger-text">
                {t(status === 'blad' ? 'blad' : 'celeNieczytelne')}
              </p>
            )}
            <Button variant="primary" onClick={save}>
              {t('zatwierdzCeleNa', { a: month.nazwa })}
            </Button>
          </div>
        )}
      </Card>
      <div className="flex flex-col gap-3">
        <Card title={t('jakLiczymyPodpowiedz')} icon={Info}>
          <p className="text-sm text-soft">{t('jakLiczymyPodpowiedzOpis')}</p>
        </Card>
        <Card title={t('dobraPraktyka')} icon={Lightbulb}>
          <p className="text-sm text-soft">{t('dobraPraktykaOpis')}</p>
        </Card>
      </div>
      {ponizej && <div className="min-w-0 wide:col-span-2">{ponizej}</div>}
    </div>
  )
}

/**
 * Null, undefined and 0 all give the dash.
 */
function amountOrDash(goal: number | null | undefined): string {
  return goal ? kwotaZl(goal) : '—'
}
