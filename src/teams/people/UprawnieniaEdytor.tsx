import { Plus, X } from 'lucide-react'
import type { ReactNode } from 'react'
import { towarzystwaUbezpieczen } from '@/core/policies/insurers'
import { makeItemId } from '@/core/database/ids'
import type { FormDraft } from '@/core/merging/mergeForm'
import { liczbaZTekstu } from '@/core/amounts/readAmounts'
import type { UprawnieniaAgenta } from '@/core/records/team'
import { withColon } from '@/core/texts/text'
import { godzinySzkolen } from '@/reports/team/alertyUprawnien'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { classes } from '@/ui/classes'
import { Combobox } from '@/ui/Combobox'
import { DateInput } from '@/ui/DateInput'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { IconButton } from '@/ui/IconButton'
import { Progress } from '@/ui/Progress'
import { TextInput } from '@/ui/TextInput'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'
import { useTypedValue } from '@/ui/useTypedValue'
import { type LicenceContent, licencesToEdit } from './teamRecords'

interface Props {
  uprawnienia: UprawnieniaAgenta | undefined
  draft: FormDraft<LicenceContent> | null
  setDraft: (draft: FormDraft<LicenceContent> | null) => void
  onSave: (draft: FormDraft<LicenceContent>) => Promise<boolean>
}

const registerAddress = 'https://rpu.knf.gov.pl/'
const yearlyHours = 15
const insurers = towarzystwaUbezpieczen.map((name) => ({ value: name, label: name }))

/** The person's permissions, insurance, trainings and absences. */
export function UprawnieniaEdytor({ uprawnienia, draft, setDraft, onSave }: Props) {
  const { t } = useText('sek.PanelLudzie')
  const { t: common } = useText('common')
  const stored = licencesToEdit(uprawnienia)
  const content = draft?.edited ?? stored
  const change = (part: Partial<LicenceContent>) =>
    setDraft({ opened: draft?.opened ?? stored, edited: { ...content, ...part } })
  const hours = godzinySzkolen(content, useNow().getFullYear())

  async function save() {
    if (draft && (await onSave(draft))) setDraft(null)
  }

  return (
    <>
      <Card title={t('rejestrAgentow')}>
        <FormGrid>
          <Field label={t('numerWRejestrze')} hint={t('numerSprawdzaSieWPublicznymRejestrze')}>
            <TextInput
              value={content.rejestrNumer}
              placeholder={`${t('numerWpisuNp')}11200457/A`}
              maxLength={40}
              onChange={(rejestrNumer) => change({ rejestrNumer })}
            />
          </Field>
          <Field
            label={t('sprawdzonoDnia')}
            actions={
              <a className="link text-sm" href={registerAddress} target="_blank" rel="noopener noreferrer">
                {t('sprawdzWRejestrzeKnf')}
              </a>
            }
          >
            <DateInput past value={content.rejestrSprawdzono} onChange={(day) => change({ rejestrSprawdzono: day })} />
          </Field>
          <Field label={t('ocAgentaDo')}>
            <DateInput value={content.ocDo} onChange={(ocDo) => change({ ocDo })} />
          </Field>
        </FormGrid>
      </Card>
      <Rows
        title={t('pelnomocnictwaOdTowarzystw')}
        addLabel={t('dodajPelnomocnictwo')}
        rows={content.pelnomocnictwa}
        empty={{ towarzystwo: '', do: '' }}
        onChange={(pelnomocnictwa) => change({ pelnomocnictwa })}
      >
        {(row, replace) => (
          <>
            <Field label={t('towarzystwo')}>
              <Combobox
                allowCustom
                options={insurers}
                value={row.towarzystwo}
                onChange={(towarzystwo) => replace({ towarzystwo })}
              />
            </Field>
            <Field label={t('wazneDo')}>
              <DateInput value={row.do} onChange={(day) => replace({ do: day })} />
            </Field>
          </>
        )}
      </Rows>
      <Rows
        title={t('szkolenia')}
        columns="md:grid-cols-[2fr_1fr_6rem]"
        text={t('godzinySzkolen', { a: hours, b: yearlyHours })}
        progress={(hours / yearlyHours) * 100}
        addLabel={t('dodajSzkolenie')}
        rows={content.szkolenia}
        empty={{ nazwa: '', data: '', godziny: 0 }}
        onChange={(szkolenia) => change({ szkolenia })}
      >
        {(row, replace) => (
          <>
            <Field label={t('nazwaSzkolenia')}>
              <TextInput value={row.nazwa} maxLength={200} onChange={(nazwa) => replace({ nazwa })} />
            </Field>
            <Field label={t('data')}>
              <DateInput past value={row.data} onChange={(data) => replace({ data })} />
            </Field>
            <Field label={t('godziny')}>
              <HoursInput value={row.godziny} onChange={(godziny) => replace({ godziny })} />
            </Field>
          </>
        )}
      </Rows>
      <Rows
        title={t('nieobecnosci')}
        addLabel={t('dodajNieobecnosc')}
        rows={content.nieobecnosci}
        empty={{ od: '', do: '', powod: '', zastepstwo: '' }}
        onChange={(nieobecnosci) => change({ nieobecnosci })}
      >
        {(row, replace) => (
          <>
            <Field label={t('od')}>
              <DateInput value={row.od} onChange={(od) => replace({ od })} />
            </Field>
            <Field label={t('do')}>
              <DateInput value={row.do} min={row.od || undefined} onChange={(day) => replace({ do: day })} />
            </Field>
            <Field label={t('powod')}>
              <TextInput
                value={row.powod}
                placeholder={t('urlop')}
                maxLength={100}
                onChange={(powod) => replace({ powod })}
              />
            </Field>
            <Field label={t('zastepstwo')}>
              <TextInput value={row.zastepstwo} maxLength={100} onChange={(zastepstwo) => replace({ zastepstwo })} />
            </Field>
          </>
        )}
      </Rows>
      <div className="sticky bottom-0 -mx-5 -mb-5 flex justify-end gap-2 border-t bg-raised px-5 py-3 max-md:-mx-4 max-md:-mb-4 max-md:px-4">
        {draft && (
          <Button variant="ghost" onClick={() => setDraft(null)}>
            {common('cancel')}
          </Button>
        )}
        <Button variant="primary" disabled={!draft} onClick={save}>
          {t('zapiszUprawnienia')}
        </Button>
      </div>
    </>
  )
}

/** Empty for 0, so that a new row asks for the number. */
function HoursInput({ value, onChange }: { value: number; onChange: (hours: number) => void }) {
  const { input, refused } = useTypedValue({
    value: value ? String(value) : '',
    onChange: (hours) => onChange(Number(hours)),
    write: (hours) => hours.replace('.', ','),
    read(text) {
      const hours = liczbaZTekstu(text)
      return hours > 0 ? String(hours) : null
    },
  })
  return <TextInput {...input} inputMode="decimal" invalid={refused} />
}

interface RowsProps<Row> {
  title: string
  text?: string
  progress?: number
  /** How the fields of a row share its width. */
  columns?: string
  addLabel: string
  rows: readonly Row[]
  empty: Omit<Row, 'id'>
  onChange: (rows: Row[]) => void
  children: (row: Row, replace: (part: Partial<Row>) => void) => ReactNode
}

function Rows<Row extends { id: string }>(props: RowsProps<Row>) {
  const { title, text, progress, columns = 'md:grid-cols-2', addLabel, rows, empty, onChange, children } = props
  const { t } = useText('common')
  return (
    <Card
      title={title}
      text={text}
      actions={
        <Button icon={Plus} onClick={() => onChange([...rows, { ...empty, id: makeItemId() } as Row])}>
          {addLabel}
        </Button>
      }
    >
      {progress !== undefined && (
        <Progress label={text} value={progress} tone={progress >= 100 ? 'success' : 'warning'} />
      )}
      {rows.map((row, place) => (
        <div key={row.id} className="mt-3 flex items-end gap-2 border-t pt-3 first:mt-0 first:border-t-0 first:pt-0">
          <div className={classes('grid min-w-0 flex-1 gap-3', columns)}>
            {children(row, (part) => onChange(rows.map((old) => (old === row ? { ...old, ...part } : old))))}
          </div>
          <IconButton
            icon={X}
            label={`${withColon(t('delete'))} ${title} ${place + 1}`}
            onClick={() => onChange(rows.filter((other) => other !== row))}
          />
        </div>
      ))}
    </Card>
  )
}
