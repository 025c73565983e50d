// Texts are typed in a field that lies over their element.
import type { DiagramElement } from '@/core/records/diagrams'
import { textColorOf } from '../drawing/drawElement'
import type { BoardEditor } from '../model/boardEditor'
import { type Box, isConnector, normalizedBox } from '../model/boxes'
import { connectorLabelPoint, resolveConnector } from '../model/connectors'
import { topmostAt } from '../model/geometry'
import { defaultFont, inkColor, paleInk } from '../model/presets'
import { pushHistory } from './boardHistory'
import { addText } from './newElements'
import { clearSelection, selectElement } from './selection'
import { type ClientPoint, screenToWorld, worldToScreen } from './view'

/**
 * Least distance in page pixels between the field and the left and right sides of the window.
 */
const edgeGap = 8
const darkGround = '#1e1e35'
/** A browser reports a double click also for the double tap that was already answered. */
const sameTapMs = 600

export function openTextEditor(editor: BoardEditor, element: DiagramElement): void {
  // There is room for one open field only, so a text still being typed is stored before the next
  // field takes its place.
  commitTextEditor(editor)
  const { state, canvas } = editor
  const { left, top, width, height } = canvas.getBoundingClientRect()
  // Page pixels for each canvas pixel. They differ when the page shows the canvas scaled: 800
  // canvas pixels shown 400 wide give 0.5.
  const [scaleX, scaleY] = [width / state.CW, height / state.CH]
  const place = fieldPlace(editor, element, scaleX, scaleY)
  const field = document.createElement('textarea')
  field.value = element.txt ?? ''
  field.className =
    'fixed z-popover resize-none overflow-hidden rounded-md border-2 border-[#6366f1] px-2.5 py-1.5 text-center leading-normal font-medium shadow-pop outline-none'
  // The left side is held inside the window: with 1000 pixels of window and a field 200 wide it is
  // at most 792. The outer `Math.max` lets the left gap win if the window is too narrow for both.
  Object.assign(field.style, {
    left: `${Math.max(edgeGap, Math.min(left + place.x * scaleX, innerWidth - place.w - edgeGap))}px`,
    top: `${top + place.y * scaleY}px`,
    width: `${place.w}px`,
    height: `${place.h}px`,
    fontSize: `${element.fontSize ?? (element.type === 'text' ? 16 : 14)}px`,
    fontFamily: element.fontFamily ?? defaultFont,
    ...legibleColors(textColorOf(element), state.darkMode),
  })

  field.addEventListener('input', () => {
    // Set back first, because `scrollHeight` is never less than the field's present inner height
    // and the field could not shrink after lines are deleted.
    field.style.height = `${place.h}px`
    // `scrollHeight` leaves out the borders, so the difference between offset and client height is
    // added for them.
    field.style.height = `${Math.max(place.h, field.scrollHeight + field.offsetHeight - field.clientHeight)}px`
  })
  field.addEventListener('keydown', (event) => {
    // Enter finishes only a connector's label, and with Shift it breaks the line there; in other
    // elements it always breaks the line. Escape keeps what was typed, too.
    const ends = event.key === 'Escape' || (event.key === 'Enter' && !event.shiftKey && isConnector(element))
    // While an input method is composing, these keys belong to its list of suggestions and must
    // not close the field.
    if (!ends || event.isComposing) return
    if (event.key === 'Enter') event.preventDefault()
    commitTextEditor(editor)
  })
  field.addEventListener('blur', () => commitTextEditor(editor))
  document.body.append(field)
  editor.textEdit = { field, element }
  field.focus({ preventScroll: true })
  field.select()
}

/** The text's own colour, on a ground on which it can be read. */
function legibleColors(color: string, isDark: boolean) {
  // The default ink would vanish on the dark ground, so the field shows it pale. The element's own
  // colour is not touched.
  if (isDark && color === inkColor) return { color: paleInk, background: darkGround }
  const isPale = color === '#ffffff' || color === paleInk
  return { color, background: isDark || isPale ? darkGround : '#fff' }
}

/** On the canvas, except for the size, which is the page's. */
function fieldPlace({ state }: BoardEditor, element: DiagramElement, scaleX: number, scaleY: number): Box {
  const { x = 0, y = 0 } = element
  if (element.type === 'text') return { ...worldToScreen(state, { x, y }), w: 260, h: 42 }
  if (isConnector(element)) {
    // The connector is resolved first, so the field lies at the label's present place even if an
    // attached element has moved. Taking off 100 and 17 centres the 200 by 34 field on that point.
    const label = worldToScreen(state, connectorLabelPoint(resolveConnector(element, state.els)))
    return { x: label.x - 100, y: label.y - 17, w: 200, h: 34 }
  }
  const box = normalizedBox(element)
  // Board size times zoom times page scale, but never too small to type in: a box 100 wide at zoom
  // 0.5 and scale 1 would give 50 and gets 80.
  const size = { w: Math.max(80, box.w * state.zoom * scaleX), h: Math.max(38, box.h * state.zoom * scaleY) }
  return { ...worldToScreen(state, box), ...size }
}

/** A text element that was left empty goes. */
export function commitTextEditor(editor: BoardEditor): void {
  // Makes further calls harmless, as Escape, blur and the opening of another field all end up
  // here.
  if (!editor.textEdit) return
  const { state } = editor
  const { field, element } = editor.textEdit
  // Cleared before the field is removed, since removing a focused field can fire `blur`, whose
  // handler calls this function again. It then finds nothing open; otherwise the same edit would
  // be committed twice.
  editor.textEdit = null
  element.txt = field.value
  field.remove()
  // Spaces and line breaks alone count as empty. Other elements stay, as they are more than their
  // text.
  if (element.type === 'text' && !element.txt.trim()) {
    state.els = state.els.filter((other) => other !== element)
    if (state.sel === element) clearSelection(editor)
  }
  pushHistory(editor)
  editor.redraw()
}

export function boardDoubleClick(editor: BoardEditor, event: ClientPoint, now = Date.now()): void {
  const { state } = editor
  // `pointerUp` passes a plain object instead of a `MouseEvent`, so its own double tap gets past
  // this check.
  if (event instanceof MouseEvent && event.type === 'dblclick' && now - state.lastTouchDbl < sameTapMs) return
  const point = screenToWorld(editor, event)
  const hit = topmostAt(point, state.els, state.zoom)
  // An existing element opens with any tool, but only `v` starts a new text on empty ground.
  if (!hit && state.tool !== 'v') return
  const element = hit ?? addText(editor, point)
  state.multiSel = []
  selectElement(editor, element)
  editor.redraw()
  openTextEditor(editor, element)
}
