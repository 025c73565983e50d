import type { Kandydat, SzablonyRekrutacji } from '@/core/records/recruitment'
import { Button } from '@/ui/Button'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Select } from '@/ui/Select'
import { useText } from '@/ui/useText'

export interface TemplateDraft {
  rodzaj: string
  termin: string
}

interface Props {
  candidate: Kandydat
  templates: SzablonyRekrutacji
  draft: TemplateDraft
  onChange: (changes: Partial<TemplateDraft>) => void
  busy: boolean
  onSend: () => void
  onCancel: () => void
}

export function asksForDate({ temat, tresc }: { temat: string; tresc: string }): boolean {
  return (temat + tresc).includes('{termin}')
}

/** One of the office's mails, sent by hand. */
export function TemplateBox({ candidate, templates, draft, onChange, busy, onSend, onCancel }: Props) {
  const { t } = useText('sek.PanelRekrutacja')
  const kinds = Object.entries(templates).filter(([kind]) => kind !== 'odmowa')
  const chosen = templates[draft.rodzaj]
  if (!chosen) return null
  const needsDate = asksForDate(chosen)

  return (
    <div className="flex flex-col gap-3 rounded-lg bg-fill p-3">
      <div className="flex flex-wrap items-center gap-2">
        <span className="text-sm font-medium">{t('szablon')}</span>
        <Select
          size="md"
          className="w-60"
          label={t('szablon2')}
          options={kinds.map(([value, { nazwa }]) => ({ value, label: nazwa }))}
          value={draft.rodzaj}
          onChange={(rodzaj) => onChange({ rodzaj })}
        />
      </div>
      {needsDate && (
        <PoleTekstowe
          maxLength={120}
          value={draft.termin}
          onChange={(termin) => onChange({ termin })}
          podpowiedz={t('terminNpCzwartek310O')}
        />
      )}
      <div className="flex flex-wrap gap-2">
        <Button variant="primary" busy={busy} disabled={needsDate && !draft.termin.trim()} onClick={onSend}>
          {t('wyslijDo', { a: candidate.email })}
        </Button>
        <Button variant="ghost" onClick={onCancel}>
          {t('anuluj')}
        </Button>
      </div>
      <p className="text-sm whitespace-pre-line text-soft">{chosen.tresc}</p>
    </div>
  )
}
