import { Handshake } from 'lucide-react'
import { useState } from 'react'
import type { Stored } from '@/core/database/documents'
import { shortMoney, zloty } from '@/core/formatAmounts'
import { peopleToChoose } from '@/core/people/people'
import type { Kandydat } from '@/core/records/recruitment'
import { setAiToast } from '@/ui/aiToast'
import { Button } from '@/ui/Button'
import { Checkbox } from '@/ui/Checkbox'
import { Select } from '@/ui/Select'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import { askRecruitment } from '../recruitmentCalls'
import type { TeamMember } from '../teamMember'
import { CardPart } from './CardPart'

interface Props {
  candidate: Stored<Kandydat>
  team: readonly TeamMember[]
}

/** Who of the office has recommended the candidate. */
export function PolecenieKandydata({ candidate: { id: kandydatId, polecenie }, team }: Props) {
  const { t } = useText('sek.PanelRekrutacja')
  const [form, setForm] = useState<{ uid: string; premia: string; wyplacona: boolean } | null>(null)

  async function save() {
    const failed = t('nieUdaloSieZapisacPolecenia')
    const { fault } = await askRecruitment({ akcja: 'polecenie', kandydatId, ...form }, failed)
    if (fault) return setAiToast({ type: 'error', message: fault })
    setAiToast({ type: 'success', message: t('polecenieZapisane') })
    setForm(null)
  }

  const colleagues = peopleToChoose(team)
  const hasLeft = !!polecenie?.uid && !colleagues.some(({ id }) => id === polecenie.uid)
  const open = () =>
    setForm({
      uid: polecenie?.uid ?? '',
      premia: polecenie?.premia ? String(polecenie.premia) : '',
      wyplacona: polecenie?.wyplacona ?? false,
    })

  return (
    <CardPart
      icon={Handshake}
      title={t('polecenie2')}
      actions={
        !form && (
          <Button size="sm" onClick={open}>
            {t(polecenie?.uid ? 'zmien' : 'dodaj')}
          </Button>
        )
      }
    >
      {!form && !polecenie?.uid && <p className="text-sm text-muted">{t('niktZBiuraNieJestWpisany')}</p>}
      {!form && polecenie?.uid && (
        <p>
          {t('polecilA2')} <b className="font-semibold">{polecenie.nazwa}</b>
          {polecenie.premia > 0 &&
            `, ${t('premia', { a: shortMoney(polecenie.premia) })} (${t(polecenie.wyplacona ? 'wyplacona' : 'niewyplacona')})`}
        </p>
      )}
      {form && (
        <div className="flex flex-wrap items-center gap-2">
          <Select
            size="md"
            className="w-60"
            label={t('polecajacyZBiura')}
            options={[
              { value: '', label: t('niktUsunPolecenie') },
              ...(hasLeft ? [{ value: polecenie.uid, label: polecenie.nazwa }] : []),
              ...colleagues.map(({ id, name, email }) => ({ value: id, label: name || email })),
            ]}
            value={form.uid}
            onChange={(uid) => setForm({ ...form, uid })}
          />
          <TextInput
            size="md"
            className="w-36"
            type="number"
            min={0}
            step={50}
            unit={zloty()}
            aria-label={t('premiaZl')}
            placeholder={t('premiaZl')}
            value={form.premia}
            onChange={(premia) => setForm({ ...form, premia })}
          />
          <Checkbox
            label={t('wyplacona')}
            checked={form.wyplacona}
            onChange={(wyplacona) => setForm({ ...form, wyplacona })}
          />
          <Button variant="primary" onClick={save}>
            {t('zapisz')}
          </Button>
          <Button variant="ghost" onClick={() => setForm(null)}>
            {t('anuluj')}
          </Button>
        </div>
      )}
    </CardPart>
  )
}
