import { useEffect, useRef, useState, useSyncExternalStore } from 'react'
import { orderBy } from '@/core/database/documents'
import { diagramSavesPath } from '@/core/paths'
import type { DiagramSave } from '@/core/records/diagrams'
import type { SessionUser } from '@/core/records/user'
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

function usePanel(editor: BoardEditor): PanelValues {
  const [subscribe] = useState(() => (listener: () => void) => {
    editor.panelListeners.add(listener)
    return () => void editor.panelListeners.delete(listener)
  })
  return useSyncExternalStore(subscribe, () => editor.panel)
}

/** The whiteboard. It fills the room that it is given. */
export function DiagramEditor({ user: { uid } }: { user: Pick<SessionUser, 'uid'> }) {
  const { t } = useText('sek.DiagramEditor')
  const [editor] = useState(createBoardEditor)
  const panel = usePanel(editor)
  const saves = useList<DiagramSave>(diagramSavesPath(uid), [orderBy('createdAt', 'desc')])
  const room = useRef<HTMLDivElement>(null)
  const isNarrow = useIsNarrow()
  useUnsavedDraft(panel.isUnsaved)
  useEffect(() => attachBoard(editor, room.current!), [editor])

  return (
    <div className="flex h-full min-h-0 flex-col">
      <TopBar editor={editor} panel={panel} saveCount={saves.records.length} />
      {isNarrow && <ToolButtons editor={editor} tool={panel.tool} inOneRow />}
      <div className="relative flex min-h-0 flex-1">
        {!isNarrow && <SidePanel editor={editor} panel={panel} />}
        <div
          ref={room}
          role="region"
          aria-label={t('tablica')}
          className="min-w-0 flex-1 overflow-hidden select-none"
        />
        {panel.isSavesOpen && <SavesPanel editor={editor} panel={panel} uid={uid} saves={saves} />}
      </div>
      <BottomBar editor={editor} panel={panel} hasStyles={isNarrow} />
      {panel.contextMenu && <BoardMenu editor={editor} at={panel.contextMenu} />}
    </div>
  )
}

function BoardMenu({ editor, at }: { editor: BoardEditor; at: NonNullable<PanelValues['contextMenu']> }) {
  const { t } = useText('diagramEditor')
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
