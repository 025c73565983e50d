import type { DiagramElement, DrawnOver, ElementType, LineHead, Routing } from '@/core/records/diagrams'
import type { Point } from './boxes'
import type { Guides } from './geometry'
import { defaultFont, inkColor, noFill, type Tool } from './presets'

export interface LaserStroke {
  points: Point[]
  /** The way up to each point. */
  lengths: number[]
  endTime: number
  fadeMs: number
}

export type DragMode = 'move' | 'resize' | 'rotate' | 'as' | 'ae' | 'curve' | 'stepDrag' | 'marquee'

interface HistoryEntry {
  board: string
  /** Changes whenever another board takes the place of this one. */
  origin: number
  isSmall?: boolean
}

/** Changed in place by every gesture, without drawing the page anew. */
export interface DiagramEditorState {
  els: DiagramElement[]
  sel: DiagramElement | null
  /** The selected elements while there are several. */
  multiSel: DiagramElement[]
  /** The last id handed out. */
  nid: number

  tool: Tool
  /** For new elements. */
  strokeColor: string
  fillColor: string
  sw: number
  fontFamily: string
  fontSize: number
  dashLine: boolean
  penSw: number
  markerSw: number
  laserFadeMs: number

  /** A gesture is under way, from the press point `ox`, `oy` to the current `mx`, `my`. */
  isDown: boolean
  ox: number
  oy: number
  mx: number
  my: number
  dragMode: DragMode | null
  resizeIdx: number
  /** Where the last move event of a drag was. */
  dox: number
  doy: number
  /** The place of a moved element before it snaps, and the size of a resized text before it is rounded. */
  dragRawX: number
  dragRawY: number
  dragRawSize: number

  /** A point of the board shows on the canvas at x * zoom + vpx, y * zoom + vpy. */
  zoom: number
  vpx: number
  vpy: number
  isPanning: boolean
  panSX: number
  panSY: number
  panVX: number
  panVY: number
  /** The canvas in CSS pixels. */
  CW: number
  CH: number

  /** Where a connector would attach. */
  snapShape: DiagramElement | null
  hoverEl: DiagramElement | null
  snapGuides: Guides | null
  drawingArrowStart: Pick<DiagramElement, 'startShapeId' | 'startAnchor'> | null
  dragPoints: Point[]
  currentDraw: Point[] | null
  currentLaser: Point[] | null
  laserStrokes: LaserStroke[]

  darkMode: boolean
  exportMode: boolean

  hist: HistoryEntry[]
  hIdx: number
  origin: number
  clipboard: DiagramElement[]
  /** The window was left since the last copy, so a picture on the system's clipboard is newer. */
  copiedElsewhere: boolean
  loadedSaveId: string | null
  /** The version of that save which the board builds on. */
  loadedOver: DrawnOver | null
  /** The board as it was last saved, loaded or made by the example. */
  keptBoard: string

  /** Of the last press: anything but a mouse. */
  touch: boolean
  pointers: Map<number, Point>
  pinch: { d: number; middle: Point; zoom: number; vpx: number; vpy: number } | null
  activePointer: number | null
  lastTap: { time: number; at: Point } | null
  lastTouchDbl: number
}

/** What the bars and panels show. Replaced, never changed. */
export interface PanelValues {
  tool: Tool
  strokeColor: string
  fillColor: string
  sw: number
  fontFamily: string
  fontSize: number
  textColor: string
  dashLine: boolean
  penSw: number
  markerSw: number
  laserFadeMs: number
  hasSelection: boolean
  /** While exactly one element is selected. */
  selectedType: ElementType | null
  startHead: LineHead
  endHead: LineHead
  curvature: number
  routing: Routing
  stepDir: 'h' | 'v'
  darkMode: boolean
  zoomPercent: number
  isSavesOpen: boolean
  loadedSave: { id: string; name: string } | null
  contextMenu: (Point & { hasTarget: boolean }) | null
  /** The board holds something that would be lost with it. */
  isUnsaved: boolean
}

export interface BoardEditor {
  state: DiagramEditorState
  panel: PanelValues
  panelListeners: Set<() => void>
  canvas: HTMLCanvasElement
  /** By their data address. */
  pictures: Map<string, HTMLImageElement>
  /** Draws a frame as soon as the browser has one, unless one is due already. */
  requestRedraw: () => void
  /** Draws at once, after a change of elements. */
  redraw: () => void
  textEdit: { field: HTMLTextAreaElement; element: DiagramElement } | null
}

export function newEditorState(): DiagramEditorState {
  return {
    ...{ els: [], sel: null, multiSel: [], nid: 0, tool: 'v' },
    ...{
      strokeColor: inkColor,
      fillColor: noFill,
      sw: 2.5,
      dashLine: false,
      penSw: 3,
      markerSw: 24,
      laserFadeMs: 2500,
    },
    ...{ fontFamily: defaultFont, fontSize: 16 },
    ...{ isDown: false, ox: 0, oy: 0, mx: 0, my: 0, dragMode: null, resizeIdx: -1, dox: 0, doy: 0 },
    ...{ dragRawX: 0, dragRawY: 0, dragRawSize: 0 },
    ...{ zoom: 1, vpx: 0, vpy: 0, isPanning: false, panSX: 0, panSY: 0, panVX: 0, panVY: 0, CW: 800, CH: 500 },
    ...{ snapShape: null, hoverEl: null, snapGuides: null, drawingArrowStart: null, dragPoints: [] },
    ...{ currentDraw: null, currentLaser: null, laserStrokes: [], darkMode: false, exportMode: false },
    ...{ hist: [{ board: '[]', origin: 0 }], hIdx: 0, origin: 0, clipboard: [], copiedElsewhere: false },
    ...{ loadedSaveId: null, loadedOver: null, keptBoard: '[]' },
    ...{ touch: false, pointers: new Map(), pinch: null, activePointer: null, lastTap: null, lastTouchDbl: 0 },
  }
}

export function panelOf(state: DiagramEditorState): PanelValues {
  const { tool, strokeColor, fillColor, sw, fontFamily, fontSize, dashLine, penSw, markerSw, laserFadeMs } = state
  return {
    ...{ tool, strokeColor, fillColor, sw, fontFamily, fontSize, dashLine, penSw, markerSw, laserFadeMs },
    ...{ textColor: inkColor, hasSelection: false, selectedType: null, darkMode: false, zoomPercent: 100 },
    ...{ startHead: 'none', endHead: 'arrow', curvature: 0, routing: 'straight', stepDir: 'h' },
    ...{ isSavesOpen: false, loadedSave: null, contextMenu: null, isUnsaved: false },
  }
}

export function show(editor: BoardEditor, values: Partial<PanelValues>): void {
  const { panel } = editor
  const isNew = Object.entries(values).some(([name, value]) => panel[name as keyof PanelValues] !== value)
  if (!isNew) return
  editor.panel = { ...panel, ...values }
  for (const listener of editor.panelListeners) listener()
}
