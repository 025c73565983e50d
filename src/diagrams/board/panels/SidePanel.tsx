/*
 * Draws the column beside the board: the tools, the styles and a list of shortcuts. It only
 * arranges them, passing editor and panel down, and ToolButtons gets just the current tool.
 */
import { useText } from '@/ui/useText'
import type { BoardEditor, PanelValues } from '../model/boardEditor'
import { Group } from './Group'
import { StylePanel } from './StylePanel'
import { ToolButtons } from './ToolButtons'

/**
 * Full keys, shown in this order, one line each. They also serve as React keys, so none may appear
 * twice. The lines are only help: adding one here binds no shortcut.
 */
const helpKeys = [
  'diagramEditor.shortcutsTools',
  'diagramEditor.shortcutsZoom',
  'diagramEditor.shortcutsUndo',
  'diagramEditor.shortcutsDelete',
  'diagramEditor.shortcutsMultiselect',
  'diagramEditor.shortcutsCopy',
  'diagramEditor.shortcutsLayer',
  'diagramEditor.shortcutsCircle',
  'diagramEditor.shortcutsZoomSel',
  'diagramEditor.shortcutsMove',
]

export function SidePanel({ editor, panel }: { editor: BoardEditor; panel: PanelValues }) {
  const { t } = useText()
  return (
    <aside className="flex w-64 flex-none flex-col gap-3.5 overflow-y-auto border-r p-3">
      <Group title={t('diagramEditor.tools')}>
        <ToolButtons editor={editor} tool={panel.tool} />
      </Group>
      <StylePanel editor={editor} panel={panel} />
      <div className="caption border-t pt-3">
        {helpKeys.map((key) => (
          <p key={key}>{t(key)}</p>
        ))}
      </div>
    </aside>
  )
}
