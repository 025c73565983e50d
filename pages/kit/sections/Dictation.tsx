/*
 * Shows the dictation controls next to a rendered report. Three pieces of state (client, premium
 * and note) are each shared by several inputs, so typed and dictated text end up in the same
 * value. The client fields go through one merging function that both the main microphone and the
 * single fields call. The report and the HTML sample are constant strings handed to their viewers.
 */
import { useState } from 'react'
import { appendPhrase } from '@/core/ai/dictatedText'
import { AiReportView } from '@/ui/AiReportView'
import { Card } from '@/ui/Card'
import { DictationField } from '@/ui/dictation/DictationField'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { GlownyMikrofon, type PoleMikrofonu } from '@/ui/dictation/GlownyMikrofon'
import { MicButton } from '@/ui/dictation/MicButton'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { SafeHtml } from '@/ui/SafeHtml'
import { TextInput } from '@/ui/TextInput'
import { VoiceField } from '@/ui/dictation/VoiceField'
import { Row } from '../Row'

/**
 * Each klucz names a property of the client state below. The microphone gets that state as
 * wartosci and reports through change, so a key added here needs a matching property there.
 */
const pola: PoleMikrofonu[] = [
  { klucz: 'name', opis: 'imię i nazwisko', typ: 'imie' },
  { klucz: 'phone', opis: 'telefon', typ: 'telefon' },
]

/**
 * Mixes the forms a report can contain: headings of two levels, bold labels with and without a
 * value, a bare address, a named link, list items and a quote. The line breaks are part of the
 * sample, since the markers stand at line starts.
 */
const report = `Raport z publicznych źródeł.
## 🎯 Wniosek
Zacznij od **floty**: polisy kończą się w październiku.
## 🏢 Firma
**Nazwa:** Wilczek Transport
**Strona:** https://www.wilczek.example/o-nas/historia-firmy-od-1998
**Zatrudnienie**
### Zmiany
- Nowa baza pod Krakowem, zob. [ogłoszenie](https://wilczek.example/baza)
> W przyszłym roku podwoimy liczbę aut.
## ⚠️ Na co uważać
- Dwie szkody w ostatnim roku.`

export default function Dictation() {
  const [client, setClient] = useState({ name: 'Paulina Wilczek', phone: '' })
  // Held as text, not as a number, because the same string feeds the TextInput and is replaced by
  // both typing and dictation.
  const [premium, setPremium] = useState('350')
  const [note, setNote] = useState('')
  // Merges over the client of the current render: change({ phone: '604' }) keeps the name. Fields
  // that change together must come in one call, because a second call in the same render would
  // start from the same old client.
  const change = (fields: Partial<typeof client>) => setClient({ ...client, ...fields })

  // The microphones and the text field receive setNote directly, whereas the first VoiceField
  // joins its sentence to the present note through appendPhrase, so earlier text is handed on and
  // not dropped.
  return (
    <div className="grid items-start gap-3 @3xl/area:grid-cols-2">
      <Card className="space-y-4">
        <GlownyMikrofon pola={pola} wartosci={client} onWynik={change} />
        <FormGrid>
          <PoleTekstowe etykieta="Klient" tryb="imie" value={client.name} onChange={(name) => change({ name })} />
          <PoleTekstowe
            etykieta="Telefon"
            tryb="telefon"
            value={client.phone}
            onChange={(phone) => change({ phone })}
          />
          <Field label="Składka">
            <DictationField tryb="liczba" ustaw={setPremium}>
              <TextInput unit="PLN" value={premium} onChange={setPremium} />
            </DictationField>
          </Field>
          <PoleTekstowe etykieta="Numer polisy" disabled value="PL-2026-004417" onChange={() => {}} />
          <PoleTekstowe
            etykieta="Notatka"
            podpowiedz="Napisz lub nagraj notatkę..."
            full
            wiersze={3}
            value={note}
            onChange={setNote}
          />
        </FormGrid>
        <Row>
          <MicButton ustaw={setNote} />
          <MicButton ustaw={setNote} maly />
          <VoiceField onParse={(sentence) => setNote(appendPhrase(note, sentence))} />
          <VoiceField busy onParse={() => {}} />
        </Row>
        <SafeHtml html='<p>Obcy <b>HTML</b> z <a href="https://kelvo.example">odnośnikiem</a>:</p><ul><li>bez skryptów</li></ul>' />
      </Card>
      <AiReportView content={report} />
    </div>
  )
}
