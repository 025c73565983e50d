// While something is dragged, everything else stays as it is. It is drawn once onto pictures of its own, so that a frame
// costs the same on a full board as on an empty one.
import type { DiagramElement } from '@/core/records/diagrams'
import type { BoardEditor, DiagramEditorState } from '../model/boardEditor'
import { isConnector } from '../model/boxes'

/** Each takes as much memory as the canvas. */
const mostLayers = 4
/** Fewer are drawn as quickly as a picture of them. */
const fewElements = 12

export interface Run {
  elements: DiagramElement[]
  picture: HTMLCanvasElement | null
}

export interface StillLayers {
  key: string
  /** In the order of the board; made when the second frame of the same kind is due. */
  runs: Run[] | null
}

/** Those that a drag changes: the selected ones, what is attached to them and the pen strokes on them. */
export function movingElements({ dragMode, sel, multiSel, els }: DiagramEditorState): Set<DiagramElement> {
  if (!dragMode || dragMode === 'marquee') return new Set()
  const selected = multiSel.length > 1 ? multiSel : sel ? [sel] : []
  const ids = new Set(selected.map(({ id }) => id))
  const isWith = (id: number | null | undefined) => !!id && ids.has(id)
  const followers = els.filter((element) =>
    isConnector(element) ? isWith(element.startShapeId) || isWith(element.endShapeId) : isWith(element.parentId),
  )
  return new Set([...selected, ...followers])
}

/** Whatever else decides how the still elements look. */
export function stillKey({ state, pictures }: BoardEditor): string {
  const { zoom, vpx, vpy, CW, CH, darkMode, dragMode, els } = state
  return [zoom, vpx, vpy, CW, CH, darkMode, dragMode, els.length, pictures.size].join()
}

export function splitIntoRuns(
  elements: readonly DiagramElement[],
  moving: ReadonlySet<DiagramElement>,
  paint: (elements: DiagramElement[]) => HTMLCanvasElement,
): Run[] {
  const runs: (Run & { isStill: boolean })[] = []
  for (const element of elements) {
    const isStill = !moving.has(element)
    const last = runs.at(-1)
    if (last?.isStill === isStill) last.elements.push(element)
    else runs.push({ elements: [element], picture: null, isStill })
  }
  const longest = runs
    .filter(({ isStill, elements: own }) => isStill && own.length > fewElements)
    .toSorted((a, b) => b.elements.length - a.elements.length)
  for (const run of longest.slice(0, mostLayers)) run.picture = paint(run.elements)
  return runs
}
