import { useState } from 'react'
import { appendDictation } from '@/core/ai/dictatedText'
import { fixedLeadSources } from '@/core/leads/leadVocabulary'
import { DictationField } from '@/ui/dictation/DictationField'
import { Field } from '@/ui/Field'
import { Select } from '@/ui/Select'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'

interface Props {
  value: string
  onChange: (source: string) => void
  /** Of the field for a source that is not on the list. */
  placeholder: string
}

const other = 'Inne'
const longestSource = 80

const labelKeys: Record<string, string | undefined> = {
  Ręcznie: 'addLead.sourceManual',
  Polecenie: 'addLead.sourceReferral',
  'Strona WWW': 'addLead.sourceWebsite',
  'Import (Excel)': 'addLead.sourceImport',
  [other]: 'addLead.sourceOther',
}

export function SourceSelect({ value, onChange, placeholder }: Props) {
  const { t } = useText()
  // "Facebook Ads" passes through "Facebook" while it is typed, and its field must not vanish then.
  const [isTyping, setTyping] = useState(false)
  const listed = fixedLeadSources.find((source) => source.toLowerCase() === value.trim().toLowerCase())
  const chosen = (!isTyping && listed) || other
  const options = [...fixedLeadSources, other].map((source) => {
    const labelKey = labelKeys[source]
    return { value: source, label: labelKey ? t(labelKey) : source }
  })

  function choose(source: string) {
    setTyping(source === other)
    if (source !== other) onChange(source)
    else if (listed) onChange('')
  }

  function type(source: string) {
    setTyping(true)
    onChange(source)
  }

  return (
    <div className="flex min-w-0 flex-col gap-2">
      <Field label={t('addLead.source')}>
        <Select options={options} value={chosen} onChange={choose} />
      </Field>
      {chosen === other && (
        <DictationField
          tryb="krotkie"
          onTekst={(spoken) => type(appendDictation(value, spoken, 'krotkie', longestSource))}
        >
          <TextInput
            autoFocus={isTyping}
            aria-label={placeholder}
            placeholder={placeholder}
            maxLength={longestSource}
            value={value}
            onChange={type}
          />
        </DictationField>
      )}
    </div>
  )
}
