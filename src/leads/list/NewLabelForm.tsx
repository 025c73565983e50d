/*
 * A small form that creates a label from a name and a colour, with a live preview. The typed text
 * and the colour are its only state; the trimmed name decides whether the preview shows and
 * whether anything can be created. Saving hands both values to the parent and closes the form
 * without waiting for an answer.
 */
import { type KeyboardEvent, useId, useState } from 'react'
import { defaultLabelColor, labelColors } from '@/core/leads/leadVocabulary'
import { Button } from '@/ui/Button'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import { LeadLabelChip } from './LeadLabelChip'
import type { LabelActions } from './rowTypes'

/**
 * Limits the typed text before trimming, so spaces at the ends count towards it.
 */
const longestName = 20

interface Props {
  onCreate: LabelActions['handleSaveLabel']
  onClose: () => void
}

export function NewLabelForm({ onCreate, onClose }: Props) {
  const { t } = useText()
  // Radio inputs with the same name form one group, so a generated one keeps two open forms from
  // sharing a choice.
  const palette = useId()
  const [typed, setTyped] = useState('')
  const [color, setColor] = useState(defaultLabelColor)
  // " VIP " becomes "VIP"; spaces alone leave it empty, which disables the button.
  const name = typed.trim()

  function create() {
    // Enter in the text field comes here without passing the disabled button, so the empty name
    // must be stopped here too.
    if (!name) return
    onCreate({ name, color })
    onClose()
  }

  function closeOnEscape(event: KeyboardEvent) {
    if (event.key !== 'Escape') return
    // Keeps the React handlers of the elements around from answering the same key, so that Escape
    // is used up by this form.
    event.stopPropagation()
    onClose()
  }

  return (
    <div role="presentation" className="flex flex-col gap-2.5 p-2" onKeyDown={closeOnEscape}>
      <TextInput
        autoFocus
        size="md"
        maxLength={longestName}
        aria-label={t('labels.newLabel')}
        placeholder={t('labels.labelNamePlaceholder')}
        value={typed}
        onChange={setTyped}
        onEnter={create}
      />
      <div
        role="radiogroup"
        aria-label={t('labels.color')}
        className="grid grid-cols-8 justify-items-center gap-y-2 touch:grid-cols-6"
      >
        {labelColors.map(({ hex, name: colorName }) => (
          <input
            key={hex}
            type="radio"
            name={palette}
            title={colorName}
            checked={hex === color}
            onChange={() => setColor(hex)}
            style={{ background: hex }}
            className="size-5 cursor-pointer appearance-none rounded-full ring-1 ring-line transition-transform checked:scale-120 checked:ring-2 checked:ring-text touch:size-8"
          />
        ))}
      </div>
      <p className="caption flex h-4 items-center gap-2">
        {name && t('labels.preview')}
        {name && <LeadLabelChip label={{ name, color }} />}
      </p>
      <div className="flex justify-end gap-2">
        <Button size="sm" variant="ghost" onClick={onClose}>
          {t('common.cancel')}
        </Button>
        <Button size="sm" variant="primary" disabled={!name} onClick={create}>
          {t('labels.create')}
        </Button>
      </div>
    </div>
  )
}
