/*
 * Shows the form controls in two columns: the meeting form on one side, further fields and
 * reminder settings on the other. MoreFields and Settings each keep their own state, so typing in
 * one doesn't render the other. The cover chips and the full-cover checkbox are two views of a
 * single list, while the remaining controls each have a separate value or a fixed one.
 */
import { useState } from 'react'
import { Card } from '@/ui/Card'
import { Checkbox } from '@/ui/Checkbox'
import { ChipGroup } from '@/ui/ChipGroup'
import { Combobox } from '@/ui/Combobox'
import { DateInput } from '@/ui/DateInput'
import { Field } from '@/ui/Field'
import { FileDrop } from '@/ui/FileDrop'
import { FormGrid } from '@/ui/FormGrid'
import { toggled } from '@/ui/option'
import { Select } from '@/ui/Select'
import { SettingRow } from '@/ui/SettingRow'
import { Switch } from '@/ui/Switch'
import { TextInput } from '@/ui/TextInput'
import { TimeInput } from '@/ui/TimeInput'
import { MeetingFields } from '../MeetingFields'
import { optionsOf, pretendToWork } from '../samples'

/**
 * Used twice, for a Combobox that also accepts custom text and for a Select, so the same options
 * can be compared in both.
 */
const cities = optionsOf('Gdańsk', 'Kraków', 'Łódź', 'Poznań', 'Warszawa')
const covers = optionsOf('Życie', 'Zdrowie', 'Majątek', 'Komunikacja', 'Podróż')
/**
 * The values stay numbers while the labels are text: 15 becomes { value: 15, label: '15 min' }.
 * The delay state in Settings therefore has to be a number as well.
 */
const delays = [5, 15, 60].map((minutes) => ({ value: minutes, label: `${minutes} min` }))

export default function Forms() {
  return (
    <div className="grid items-start gap-3 @3xl/area:grid-cols-2">
      <div className="grid gap-3">
        <Card title="Zaplanuj spotkanie">
          <MeetingFields />
        </Card>
      </div>
      <div className="grid gap-3">
        <MoreFields />
        <Settings />
      </div>
    </div>
  )
}

/**
 * Every control is driven from the state here, so its value changes only through the setter passed
 * to it. The policy number, the disabled inputs and the marketing consent have constant values and
 * can't change.
 */
function MoreFields() {
  const [day, setDay] = useState('')
  const [time, setTime] = useState('09:30')
  const [city, setCity] = useState('')
  // The empty string means nothing has been chosen, and the field then shows its error, so the
  // error is visible from the first render. Once a branch is set, the expression yields false and
  // no message is passed.
  const [branch, setBranch] = useState('')
  const [chosen, setChosen] = useState(['Zdrowie'])
  // Comparing lengths is enough as long as chosen holds each cover at most once and nothing from
  // outside covers. The start value gives 1 of 5, so all is false and the checkbox is mixed; 5 of
  // 5 gives checked, and 0 gives neither.
  const all = chosen.length === covers.length

  // The full-cover checkbox writes the whole list: true puts in the values of all five covers,
  // false empties it. The chips change one cover at a time, and the checkbox follows because its
  // state is derived on each render.
  return (
    <Card>
      <FormGrid>
        <Field label="Początek ochrony">
          <DateInput value={day} onChange={setDay} min="2026-01-10" />
        </Field>
        <Field label="Godzina">
          <TimeInput value={time} onChange={setTime} />
        </Field>
        <Field label="Miasto">
          <Combobox allowCustom options={cities} value={city} onChange={setCity} />
        </Field>
        <Field label="Oddział" error={!branch && 'Wybierz oddział.'}>
          <Select options={cities} value={branch} onChange={setBranch} />
        </Field>
        <Field label="Numer polisy">
          <TextInput readOnly value="PL-2026-004417" />
        </Field>
        <Field label="Opiekun">
          <TextInput disabled value="Joanna Malinowska" />
        </Field>
        <Field label="Zakres" full>
          <ChipGroup options={covers} value={chosen} onChange={(cover) => setChosen(toggled(chosen, cover))} />
        </Field>
        <Checkbox
          label="Pełny zakres"
          hint="Wszystkie rodzaje ochrony"
          checked={all}
          mixed={!all && chosen.length > 0}
          onChange={(checked) => setChosen(checked ? covers.map((cover) => cover.value) : [])}
        />
        <Checkbox label="Zgoda marketingowa" disabled checked={false} onChange={() => {}} />
        <FileDrop className="col-span-full" hint="PDF lub zdjęcie, do 10 MB" onFiles={pretendToWork} />
      </FormGrid>
    </Card>
  )
}

function Settings() {
  const [bySms, setBySms] = useState(false)
  // Must equal one of the values in delays, or the Select would start without a matching option.
  const [delay, setDelay] = useState(15)
  return (
    <Card title="Przypomnienia">
      <SettingRow
        title="SMS do klienta"
        text="Dzień przed spotkaniem."
        control={<Switch checked={bySms} onChange={setBySms} />}
      />
      <SettingRow
        title="Wyprzedzenie"
        control={<Select className="w-32" options={delays} value={delay} onChange={setDelay} />}
      />
    </Card>
  )
}
