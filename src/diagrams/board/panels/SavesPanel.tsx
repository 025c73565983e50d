/*
 * Lets the user keep the board as a named save, overwrite the loaded one, and load or delete those
 * in the list. The typed name is the only state held here. Which save is loaded comes from panel,
 * and the records come from a live list passed in. Writing, loading and deleting are left to
 * boardSaves, and closing is a change of the editor's own state.
 */
import { Save, X } from 'lucide-react'
import { useState } from 'react'
import { isConfirmed, type RequestConfirm } from '@/ui/confirmRequest'
import type { Stored } from '@/core/database/documents'
import type { DiagramSave } from '@/core/records/diagrams'
import { dataPl } from '@/core/time/formatDates'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import { LoadFailed } from '@/ui/LoadFailed'
import { TextInput } from '@/ui/TextInput'
import { useBusy } from '@/ui/useBusy'
import { useEscape } from '@/ui/useEscape'
import type { LiveList } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { type BoardEditor, type PanelValues, show } from '../model/boardEditor'
import { deleteSave, loadSave, overwriteSave, saveBoardAsNew } from '../saving/boardSaves'

interface Props {
  editor: BoardEditor
  panel: PanelValues
  uid: string
  saves: LiveList<DiagramSave>
  requestConfirm: RequestConfirm
}

export function SavesPanel({ editor, panel, uid, saves, requestConfirm }: Props) {
  const { t } = useText('diagramEditor')
  const { t: kit } = useText('kit')
  const [name, setName] = useState('')
  // Only run is needed: both ways of saving go through this one, so they share its guard.
  const [, run] = useBusy()
  const { loadedSave } = panel
  const close = () => show(editor, { isSavesOpen: false })
  // Escape closes the panel just as the button in its header does.
  useEscape(close)

  /** Enter may be pressed twice. */
  const save = (write: () => Promise<boolean>) =>
    run(async () => {
      // The field is emptied only after a write that reports true. After false the name stays, so
      // the user can try again without typing it anew.
      if (await write()) setName('')
    })
  // Called by Enter as well as by the button, even while a save is loaded, so Enter makes a new
  // save and does not overwrite. The name is passed on as typed, even when empty.
  const saveAsNew = () => save(() => saveBoardAsNew(editor, uid, name))
  const overwrite = () => {
    // panel knows the loaded save by its id, while overwriteSave also takes the full record from
    // the list. It gets undefined if the list holds no such record, for instance once that save
    // has been deleted.
    const stored = saves.records.find(({ id }) => id === loadedSave?.id)
    return save(() => overwriteSave(editor, uid, name, stored))
  }

  // With a save loaded, overwriting becomes the primary button and saving as new steps back to
  // secondary. Without one, saving as new is the primary and only choice.
  return (
    <section
      aria-label={t('templates')}
      className="popup absolute inset-y-2 right-2 z-sticky flex w-80 max-w-[calc(100%-1rem)] flex-col gap-2.5 p-3 *:flex-none"
    >
      <header className="flex items-center justify-between">
        <h2 className="flex items-center gap-2 font-semibold">
          <Save size={16} className="text-muted" />
          {t('templates')}
        </h2>
        <IconButton label={kit('close')} icon={X} size="sm" onClick={close} />
      </header>
      {loadedSave && (
        <p className="text-sm">
          <span className="text-muted">{t('editingTemplate')}</span> <strong>{loadedSave.name}</strong>
        </p>
      )}
      <p className="caption">{t(loadedSave ? 'saveAsNewOrRename' : 'saveCurrentDiagram')}</p>
      <TextInput
        value={name}
        onChange={setName}
        onEnter={saveAsNew}
        placeholder={t('templateNamePlaceholder')}
        aria-label={t('templateNamePlaceholder')}
      />
      {loadedSave && (
        <Button variant="primary" icon={Save} block onClick={overwrite}>
          {t('saveOverwrite', { name: loadedSave.name })}
        </Button>
      )}
      <Button variant={loadedSave ? 'secondary' : 'primary'} block onClick={saveAsNew}>
        {t('saveAsNew')}
      </Button>
      <SavesList {...{ editor, uid, saves, requestConfirm }} />
    </section>
  )
}

/**
 * Does without panel, since the list looks the same whichever save is loaded.
 */
function SavesList({ editor, uid, saves, requestConfirm }: Omit<Props, 'panel'>) {
  const { t } = useText('diagramEditor')
  const { t: own } = useText('sek.DiagramEditor')

  async function remove({ id, name }: Stored<DiagramSave>) {
    // The question names the save, and nothing is deleted unless it is confirmed.
    if (await isConfirmed(requestConfirm, own('czyUsunac', { name }), 'danger')) await deleteSave(editor, uid, id)
  }

  // The order matters: a list that failed or is still loading may have no records either, and must
  // not be announced as empty.
  if (saves.error) return <LoadFailed title={own('bladListy')} />
  if (saves.loading) return <p className="text-sm text-muted">{t('loadingEllipsis')}</p>
  if (saves.records.length === 0) return <p className="text-sm text-muted">{t('noSavedTemplates')}</p>

  // A record without an elementCount is shown with 0 elements.
  return (
    <ul className="divide-y border-t">
      {saves.records.map((save) => (
        <li key={save.id} className="flex items-center gap-1.5 py-2">
          <div className="min-w-0 flex-1">
            <p className="truncate text-sm font-medium">{save.name}</p>
            <p className="caption">
              {dataPl(save.createdAt)} · {save.elementCount ?? 0} {t('elementsSuffix')}
            </p>
          </div>
          <Button size="sm" onClick={() => loadSave(editor, save)}>
            {t('loadButton')}
          </Button>
          <IconButton
            label={own('usunSzablon', { name: save.name })}
            icon={X}
            size="sm"
            variant="danger-quiet"
            onClick={() => void remove(save)}
          />
        </li>
      ))}
    </ul>
  )
}
