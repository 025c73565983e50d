import { Lock, Plus, Trash2 } from 'lucide-react'
import { useState } from 'react'
import {
  type BlockChange,
  type BlokadaKalendarza,
  domyslnaBlokada,
  isBlockOn,
  maksBlokad,
  moznaDodacBlokade,
  opisBlokady,
  sprawdzBlokade,
} from '@/core/time/calendarBlocks'
import { errorMessage } from '@/core/texts/userError'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Dialog } from '@/ui/Dialog'
import { IconButton } from '@/ui/IconButton'
import { ListRow } from '@/ui/ListRow'
import { Switch } from '@/ui/Switch'
import { useBusy } from '@/ui/useBusy'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { BlockFields, type BlockKind } from './BlockFields'

interface Props {
  blokady: readonly BlokadaKalendarza[]
  onZapisz: (change: BlockChange) => Promise<unknown>
  onClose: () => void
}

/** Their ids begin with the time at which they were made. A block that is switched is stored anew, at the end. */
const byAge = (a: BlokadaKalendarza, b: BlokadaKalendarza) => (a.id < b.id ? -1 : 1)

/** The window in which a person sets the times at which nobody may invite him. Every change is saved at once. */
export function EdytorBlokad({ blokady, onZapisz, onClose }: Props) {
  const { t } = useText('blokadyKalendarza')
  const [form, setForm, draft] = useDraft(null, '', domyslnaBlokada)
  const [kind, setKind] = useState<BlockKind>('tydzien')
  const [error, setError] = useState('')
  const [busy, run] = useBusy()

  function save(change: BlockChange, onSaved?: () => void) {
    setError('')
    return run(() => onZapisz(change).then(onSaved, (failure) => setError(errorMessage(failure) || t('bladZapisu'))))
  }

  function add() {
    if (!moznaDodacBlokade(blokady)) return setError(t('limit', { n: maksBlokad }))
    const check = sprawdzBlokade(kind === 'tydzien' ? { ...form, dataOd: '', dataDo: '' } : { ...form, dni: [] })
    if (!check.ok) return setError(check.blad)
    return save({ added: check.blokada }, () => setForm(domyslnaBlokada))
  }

  return (
    <Dialog
      title={t('tytul')}
      icon={Lock}
      draft={draft}
      onClose={onClose}
      onSubmit={add}
      footer={
        <>
          {error && (
            <Banner tone="danger" className="w-full">
              {error}
            </Banner>
          )}
          <Button type="submit" size="lg" variant="primary" icon={Plus} busy={busy}>
            {t('dodaj')}
          </Button>
        </>
      }
    >
      <p className="text-soft">{t('opis')}</p>
      <section className="space-y-2">
        <h3 className="font-semibold">{t('twojeBlokady')}</h3>
        {blokady.length === 0 ? (
          <p className="text-muted">{t('brak')}</p>
        ) : (
          <div className="overflow-clip rounded-lg border">
            {blokady.toSorted(byAge).map((block) => (
              <BlockRow
                key={block.id}
                block={block}
                disabled={busy}
                onSwitch={(aktywna) => save({ removed: block, added: { ...block, aktywna } })}
                onDelete={() => save({ removed: block })}
              />
            ))}
          </div>
        )}
      </section>
      <section className="space-y-2">
        <h3 className="font-semibold">{t('nowa')}</h3>
        <BlockFields form={form} kind={kind} onChange={setForm} onKindChange={setKind} />
      </section>
    </Dialog>
  )
}

interface RowProps {
  block: BlokadaKalendarza
  disabled: boolean
  onSwitch: (isOn: boolean) => void
  onDelete: () => void
}

function BlockRow({ block, disabled, onSwitch, onDelete }: RowProps) {
  const { t } = useText('blokadyKalendarza')
  const isOn = isBlockOn(block)
  const description = opisBlokady(block)
  const name = block.etykieta || description

  return (
    <ListRow
      title={<span className={isOn ? undefined : 'text-muted'}>{name}</span>}
      text={block.etykieta && description}
    >
      <Switch
        aria-label={name}
        title={isOn ? t('wylacz') : t('wlacz')}
        checked={isOn}
        disabled={disabled}
        onChange={onSwitch}
      />
      <IconButton label={t('usun')} icon={Trash2} variant="danger-quiet" disabled={disabled} onClick={onDelete} />
    </ListRow>
  )
}
