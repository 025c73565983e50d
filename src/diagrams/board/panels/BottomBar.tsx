/*
 * Draws the bar under the board, with zoom, undo, redo, duplicate and, on request, the styles. It
 * keeps no state: the zoom shown comes from panel, and each button hands editor to an editing
 * function. The styles are the same StylePanel that the side panel holds, here inside a popover.
 */
import { Copy, Minus, Palette, Plus, Redo2, Undo2 } from 'lucide-react'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import { Popover } from '@/ui/Popover'
import { useText } from '@/ui/useText'
import { duplicateSelection } from '../editing/arrange'
import { redo, undo } from '../editing/boardHistory'
import { fitToContent, stepZoom } from '../editing/view'
import type { BoardEditor, PanelValues } from '../model/boardEditor'
import { StylePanel } from './StylePanel'

/**
 * A difference in zoom, where 0.25 is 25 points of the percentage. The minus button passes it
 * negated.
 */
const zoomStep = 0.25

interface Props {
  editor: BoardEditor
  panel: PanelValues
  /** Where there is no room for the side panel, its styles open from here. */
  hasStyles: boolean
}

export function BottomBar({ editor, panel, hasStyles }: Props) {
  const { t } = useText('diagramEditor')
  // The labels come from two groups of texts, so a key has to be looked up with the function of
  // its own group.
  const { t: own } = useText('sek.DiagramEditor')

  return (
    <footer className="flex min-h-14 flex-none items-center gap-1 border-t bg-surface px-2">
      <IconButton label={own('pomniejsz')} icon={Minus} onClick={() => stepZoom(editor, -zoomStep)} />
      <span className="num min-w-11 text-center text-sm narrow:hidden">{panel.zoomPercent}%</span>
      <IconButton label={own('powieksz')} icon={Plus} onClick={() => stepZoom(editor, zoomStep)} />
      <Button variant="ghost" className="narrow:hidden" onClick={() => fitToContent(editor)}>
        {t('fitButton')}
      </Button>
      <div className="mx-1 h-5 border-l" />
      <IconButton label={own('cofnij')} title="Ctrl+Z" icon={Undo2} onClick={() => undo(editor)} />
      <IconButton label={own('ponow')} title="Ctrl+Y" icon={Redo2} onClick={() => redo(editor)} />
      <IconButton label={t('duplicate')} title="Ctrl+D" icon={Copy} onClick={() => duplicateSelection(editor)} />
      {hasStyles && (
        <Popover side="top" className="w-64" trigger={<IconButton label={own('styl')} icon={Palette} />}>
          <StylePanel editor={editor} panel={panel} />
        </Popover>
      )}
    </footer>
  )
}
