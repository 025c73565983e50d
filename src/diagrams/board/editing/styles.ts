// What the side panel changes: the values for new elements, and those of the one selected element.
import type { DiagramElement } from '@/core/records/diagrams'
import { type BoardEditor, type PanelValues, show } from '../model/boardEditor'
import { isConnector } from '../model/boxes'
import { inkColor, paleInk } from '../model/presets'
import { pushHistory } from './boardHistory'

/**
 * Changes the selected element in place, then records and draws it. While several are selected
 * `sel` is null, so the setters below then leave the elements alone.
 */
function restyle(editor: BoardEditor, changes: Partial<DiagramElement>): void {
  const { sel } = editor.state
  if (!sel) return
  Object.assign(sel, changes)
  pushHistory(editor, true)
  editor.redraw()
}

type Style = Pick<DiagramElement, 'sw' | 'fontFamily' | 'fontSize'>

/**
 * The three fields have the same names in the state, the panel and the element, so one object
 * serves all of them.
 */
export function setStyle(editor: BoardEditor, style: Style): void {
  Object.assign(editor.state, style)
  show(editor, style as Partial<PanelValues>)
  restyle(editor, style)
}

/**
 * The element keeps this colour as `stroke`, whereas the state and the panel call it
 * `strokeColor`.
 */
export function setStrokeColor(editor: BoardEditor, strokeColor: string): void {
  editor.state.strokeColor = strokeColor
  show(editor, { strokeColor })
  restyle(editor, { stroke: strokeColor })
}

export function setFillColor(editor: BoardEditor, fillColor: string): void {
  const { state } = editor
  state.fillColor = fillColor
  show(editor, { fillColor })
  // A connector gets no fill, but the colour is still kept for new elements and shown in the
  // panel.
  if (state.sel && !isConnector(state.sel)) restyle(editor, { fill: fillColor })
}

/**
 * The editor state has no text colour, so this one reaches only the panel and the selected
 * element.
 */
export function setTextColor(editor: BoardEditor, textColor: string): void {
  show(editor, { textColor })
  restyle(editor, { textColor })
}

export function toggleDash(editor: BoardEditor): void {
  const { state } = editor
  // The new value is the opposite of the state's, not of the selected element's own dash.
  state.dashLine = !state.dashLine
  show(editor, { dashLine: state.dashLine })
  restyle(editor, { dash: state.dashLine })
}

type ToolSize = Partial<Pick<PanelValues, 'penSw' | 'markerSw' | 'laserFadeMs'>>

/**
 * There is no `restyle` here: these sizes belong to the tools, and a selected element keeps its
 * width.
 */
export function setToolSize(editor: BoardEditor, size: ToolSize): void {
  Object.assign(editor.state, size)
  show(editor, size)
}

type ConnectorStyle = Partial<Pick<PanelValues, 'routing' | 'startHead' | 'endHead' | 'curvature' | 'stepDir'>>

/**
 * The state has no fields for these, so without a selected element only the panel changes.
 */
export function setConnectorStyle(editor: BoardEditor, style: ConnectorStyle): void {
  show(editor, style)
  restyle(editor, style)
}

/** Only the board's ground and the ink for new elements follow; what is drawn keeps its colours. */
export function toggleDarkMode(editor: BoardEditor): void {
  const { state, panel } = editor
  state.darkMode = !state.darkMode
  const [old, ink] = state.darkMode ? [inkColor, paleInk] : [paleInk, inkColor]
  // The panel may show the colour of a selected element instead.
  const isShown = panel.strokeColor === old
  // Only the default ink is swapped; a colour that was picked stays. The state follows if either
  // place holds the old ink, the panel only if it showed it itself. With a red element selected
  // and ink in the state, the state turns pale while the panel stays red.
  if (isShown || state.strokeColor === old) state.strokeColor = ink
  if (isShown) show(editor, { strokeColor: ink })
  show(editor, { darkMode: state.darkMode })
  editor.redraw()
}
