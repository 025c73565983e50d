/*
 * Holds what is selected and which tool is active, and passes both on to the panel. The selection
 * lives in two state fields, `sel` for a single element and `multiSel` for several, and
 * `selectedElements` reads the two as one list. Every change is written to the state first and
 * then handed to `show`, which tells the panel's listeners only if a value differs.
 */
import type { DiagramElement } from '@/core/records/diagrams'
import { textColorOf } from '../drawing/drawElement'
import { type BoardEditor, type DiagramEditorState, show } from '../model/boardEditor'
import { defaultFont, inkColor, noFill, type Tool } from '../model/presets'

/**
 * Drawn twice, 3 wide in white and then 1.5 wide in ink, so a white rim keeps the cross visible on
 * dark ground.
 */
const crosshairLines = 'M10 1v18M1 10h18'
const crosshair = `<svg xmlns="http://www.w3.org/2000/svg" width="20" height="20" fill="none"><path d="${crosshairLines}" stroke="white" stroke-width="3"/><path d="${crosshairLines}" stroke="${inkColor}" stroke-width="1.5"/></svg>`
/**
 * Encoded because the quotes in the SVG would otherwise end the `url("…")`. The hot spot 10 10 is
 * where the two lines cross, and the plain `crosshair` is the fallback.
 */
const drawingCursor = `url("data:image/svg+xml,${encodeURIComponent(crosshair)}") 10 10, crosshair`

export function cursorOf(tool: Tool): string {
  return tool === 'v' ? 'default' : tool === 'h' ? 'grab' : drawingCursor
}

/** What an action on "the selection" means. */
export function selectedElements({ sel, multiSel }: DiagramEditorState): DiagramElement[] {
  return multiSel.length > 1 ? multiSel : sel ? [sel] : []
}

/** The panel then shows its values; new elements keep theirs. */
export function selectElement(editor: BoardEditor, element: DiagramElement): void {
  // `multiSel` is left as it is, so a caller must empty it first; with two or more left in it,
  // `selectedElements` would still answer with the old group.
  editor.state.sel = element
  show(editor, {
    hasSelection: true,
    selectedType: element.type,
    strokeColor: element.stroke ?? inkColor,
    fillColor: element.fill ?? noFill,
    sw: element.sw ?? 2.5,
    fontFamily: element.fontFamily ?? defaultFont,
    fontSize: element.fontSize ?? 16,
    textColor: textColorOf(element),
    startHead: element.startHead ?? 'none',
    endHead: element.endHead ?? 'arrow',
    curvature: Math.round(element.curvature ?? 0),
    routing: element.routing ?? 'straight',
    stepDir: element.stepDir ?? 'h',
  })
}

export function clearSelection(editor: BoardEditor): void {
  editor.state.sel = null
  show(editor, { hasSelection: false, selectedType: null })
}

export function selectNothing(editor: BoardEditor): void {
  editor.state.multiSel = []
  clearSelection(editor)
}

/** One becomes the single selection, several are selected together. */
export function selectAll(editor: BoardEditor, elements: DiagramElement[]): void {
  selectNothing(editor)
  if (elements.length === 1) return selectElement(editor, elements[0])
  // The caller's array is kept, not copied. An empty one ends as no selection, since
  // `hasSelection` is then false.
  editor.state.multiSel = elements
  show(editor, { hasSelection: elements.length > 0 })
}

export function setTool(editor: BoardEditor, tool: Tool, keepSelection = false): void {
  const { state, canvas } = editor
  // Both marks came from hovering with the previous tool and would otherwise still be there at the
  // redraw below.
  Object.assign(state, { tool, hoverEl: null, snapShape: null })
  canvas.style.cursor = cursorOf(tool)
  show(editor, { tool })
  if (!keepSelection) selectNothing(editor)
  editor.redraw()
}
