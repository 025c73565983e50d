import type { Kandydat } from '@/core/records/recruitment'
import { translateStoredValue } from '@/core/texts/text'
import { Button } from '@/ui/Button'
import { Checkbox } from '@/ui/Checkbox'
import { Select } from '@/ui/Select'
import { useText } from '@/ui/useText'
import { powodyOdrzucenia } from './candidateDecisions'

export interface RejectDraft {
  powod: string
  email: boolean
  lawka: boolean
}

interface Props {
  candidate: Kandydat
  draft: RejectDraft
  onChange: (changes: Partial<RejectDraft>) => void
  busy: boolean
  /** The same person's other applications, in words. */
  others: string
  onReject: () => void
  onCancel: () => void
}

export function RejectBox({ candidate, draft, onChange, busy, others, onReject, onCancel }: Props) {
  const { t } = useText('sek.PanelRekrutacja')
  const { email, zgody } = candidate
  return (
    <div className="flex flex-col gap-3 rounded-lg bg-danger-soft p-3">
      {others && <p className="text-sm font-medium">{t('maInneZgloszenie', { a: others })}</p>}
      <div className="flex flex-wrap items-center gap-2">
        <span className="text-sm font-medium">{t('powodWidziszGoTylkoTy')}</span>
        <Select
          size="md"
          className="w-60"
          label={t('powodOdrzucenia')}
          options={powodyOdrzucenia.map((powod) => ({ value: powod, label: translateStoredValue(powod) }))}
          value={draft.powod}
          onChange={(powod) => onChange({ powod })}
        />
        <Button variant="danger" busy={busy} onClick={onReject}>
          {t('odrzuc')}
        </Button>
        <Button variant="ghost" onClick={onCancel}>
          {t('anuluj')}
        </Button>
      </div>
      <Checkbox
        label={t('wyslijKandydatowiUprzejmyEMailZ', {
          a: email ? '' : t('brakEmailaPoKropce'),
        })}
        disabled={!email}
        checked={!!email && draft.email}
        onChange={(next) => onChange({ email: next })}
      />
      {zgody?.przyszle === true ? (
        <Checkbox
          label={t('przeniesNaLawkeRezerwowychKandydatZgodzi')}
          checked={draft.lawka}
          onChange={(lawka) => onChange({ lawka })}
        />
      ) : (
        <p className="text-sm text-soft">{t('lawkaRezerwowychNiedostepnaKandydatNieZg')}</p>
      )}
    </div>
  )
}
