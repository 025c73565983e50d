/*
 * Puts the whiteboard together from an editor object that lives outside React's state and the bars
 * and panels around it. The editor is made once per mounted component and attached to an empty
 * element, the room. React hears of changes only through the editor's panel listeners: a new
 * `panel` value renders the bars, the list of saves and the context menu again. Commands go the
 * other way, as calls that receive the editor.
 */
import { useEffect, useRef, useState, useSyncExternalStore } from 'react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import { orderBy } from '@/core/database/documents'
import { diagramSavesPath } from '@/core/database/paths'
import type { DiagramSave } from '@/core/records/diagrams'
import type { SessionUser } from '@/core/records/user'
import { countDocuments, db } from '@/platform/database'
import { useIsNarrow } from '@/ui/Area'
import { ContextMenu } from '@/ui/ContextMenu'
import { useUnsavedDraft } from '@/ui/unsavedDraft'
import { useList } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { copySelection, deleteSelection, duplicateSelection, pasteClipboard } from './editing/arrange'
import { attachBoard } from './editing/attachBoard'
import { createBoardEditor } from './editing/createBoardEditor'
import { type BoardEditor, type PanelValues, show } from './model/boardEditor'
import { BottomBar } from './panels/BottomBar'
import { SavesPanel } from './panels/SavesPanel'
import { SidePanel } from './panels/SidePanel'
import { ToolButtons } from './panels/ToolButtons'
import { TopBar } from './panels/TopBar'

/**
 * `useSyncExternalStore` compares snapshots by identity, so a change must put a new object into
 * `editor.panel`; one that alters the old object in place is not rendered.
 */
function usePanel(editor: BoardEditor): PanelValues {
  // Kept in state so that the function stays the same between renders. With a new one each time,
  // React would unsubscribe and subscribe again on every render.
  const [subscribe] = useState(() => (listener: () => void) => {
    editor.panelListeners.add(listener)
    return () => void editor.panelListeners.delete(listener)
  })
  return useSyncExternalStore(subscribe, () => editor.panel)
}

/** The saved boards are large, and read once somebody has opened their list. Until then only their number is asked. */
function useSaves(uid: string, isOpen: boolean) {
  const [wasOpened, setWasOpened] = useState(false)
  const [stored, setStored] = useState(0)
  // Setting state while rendering makes React render again at once, and the check of `wasOpened`
  // stops that from going round. The flag stays true after closing, so the list remains at hand.
  if (isOpen && !wasOpened) setWasOpened(true)
  const saves = useList<DiagramSave>(wasOpened ? diagramSavesPath(uid) : null, [orderBy('createdAt', 'desc')])
  useEffect(() => {
    // Without a connection the button has no number.
    countDocuments(db, diagramSavesPath(uid)).then(setStored, () => {})
  }, [uid])
  // The counted number bridges the time until the list has loaded. From then on the list's own
  // length counts, so it follows saves that are added or deleted.
  return { saves, saveCount: wasOpened && !saves.loading ? saves.records.length : stored }
}

interface Props {
  user: Pick<SessionUser, 'uid'>
  requestConfirm: RequestConfirm
}

/** The whiteboard. It fills the room that it is given. */
export function DiagramEditor({ user: { uid }, requestConfirm }: Props) {
  const { t } = useText('sek.DiagramEditor')
  // The function is passed, not called, so React runs it only for the first render. Changes inside
  // the editor do not render anything by themselves.
  const [editor] = useState(createBoardEditor)
  const panel = usePanel(editor)
  const { saves, saveCount } = useSaves(uid, panel.isSavesOpen)
  const room = useRef<HTMLDivElement>(null)
  const isNarrow = useIsNarrow()
  useUnsavedDraft(panel.isUnsaved)
  // The room is rendered under every condition, so its element exists when the effect runs. What
  // `attachBoard` returns serves as the effect's cleanup.
  useEffect(() => attachBoard(editor, room.current!), [editor])

  return (
    <div className="flex h-full min-h-0 flex-col">
      <TopBar editor={editor} panel={panel} saveCount={saveCount} />
      {isNarrow && <ToolButtons editor={editor} tool={panel.tool} inOneRow />}
      <div className="relative flex min-h-0 flex-1">
        {!isNarrow && <SidePanel editor={editor} panel={panel} />}
        <div
          ref={room}
          role="region"
          aria-label={t('tablica')}
          className="min-w-0 flex-1 overflow-hidden select-none"
        />
        {panel.isSavesOpen && <SavesPanel {...{ editor, panel, uid, saves, requestConfirm }} />}
      </div>
      <BottomBar editor={editor} panel={panel} hasStyles={isNarrow} />
      {panel.contextMenu && <BoardMenu editor={editor} at={panel.contextMenu} />}
    </div>
  )
}

function BoardMenu({ editor, at }: { editor: BoardEditor; at: NonNullable<PanelValues['contextMenu']> }) {
  const { t } = useText('diagramEditor')
  // Copying, duplicating and deleting need an element under the menu. Pasting does not: it depends
  // on the clipboard alone.
  const disabled = !at.hasTarget
  return (
    <ContextMenu
      at={at}
      onClose={() => show(editor, { contextMenu: null })}
      items={[
        { label: t('copy'), disabled, onSelect: () => copySelection(editor) },
        {
          label: t('paste'),
          disabled: editor.state.clipboard.length === 0,
          onSelect: () => pasteClipboard(editor),
        },
        { label: t('duplicate'), disabled, onSelect: () => duplicateSelection(editor) },
        'divider',
        { label: t('delete'), disabled, danger: true, onSelect: () => deleteSelection(editor) },
      ]}
    />
  )
}
