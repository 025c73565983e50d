/*
 * Replaces the board with a ready-made tree of labelled boxes joined by arrows. Two tables
 * describe it: the shapes with place, size and label, and the arrows as pairs of shape numbers.
 * Ids are given by position from 1 with the shapes first, so those numbers are also the ids that
 * the arrows attach to. Moving a row in the shape table therefore means renumbering the arrows.
 */
import type { DiagramElement } from '@/core/records/diagrams'
import { translate } from '@/core/texts/text'
import type { BoardEditor } from '../model/boardEditor'
import { defaultFont, inkColor, noFill } from '../model/presets'
import { noteKept, replaceBoard, serializeElements } from './boardHistory'
import { fitToContent } from './view'

const red = '#e03131'
const amber = '#e67700'

type Row = [
  type: 'ellipse' | 'rect',
  x: number,
  y: number,
  w: number,
  h: number,
  labelKey: string,
  stroke: string,
  sw: number,
]

/** What one illness or accident sets off in a family. */
const shapes: Row[] = [
  ['ellipse', 220, 20, 260, 56, 'sek.DiagramEditor.klient', inkColor, 2],
  ['rect', 30, 130, 190, 70, 'sek.DiagramEditor.zawalSerca', red, 2.5],
  ['rect', 255, 130, 190, 70, 'sek.DiagramEditor.wypadek', red, 2.5],
  ['rect', 480, 130, 190, 70, 'sek.DiagramEditor.powaznaChoroba', red, 2.5],
  ['rect', 20, 270, 175, 65, 'sek.DiagramEditor.brakDochodu', amber, 2],
  ['rect', 215, 270, 175, 65, 'sek.DiagramEditor.kredytNadalChodzi', amber, 2],
  ['rect', 410, 270, 175, 65, 'sek.DiagramEditor.oszczednosci3Mies', amber, 2],
  ['rect', 100, 405, 185, 65, 'sek.DiagramEditor.bankZajmujeDom', red, 2.5],
  ['rect', 370, 405, 185, 65, 'sek.DiagramEditor.rodzinaBezSrodkow', red, 2.5],
]

/** Between shapes by their number in the list, from 1. */
const arrows: [from: number, to: number, stroke: string][] = [
  [1, 2, '#555'],
  [1, 3, '#555'],
  [1, 4, '#555'],
  [2, 5, red],
  [2, 6, red],
  [3, 6, red],
  [4, 7, red],
  [6, 8, red],
  [7, 9, red],
]

export function loadRiskTreeExample(editor: BoardEditor): void {
  const style = { fill: noFill, fontFamily: defaultFont }
  const elements = [
    ...shapes.map(([type, x, y, w, h, labelKey, stroke, sw]): Omit<DiagramElement, 'id'> => {
      // Labels become plain text at loading and do not follow a later change of language.
      return { type, x, y, w, h, txt: translate(labelKey), stroke, sw, ...style }
    }),
    ...arrows.map(([startShapeId, endShapeId, stroke]): Omit<DiagramElement, 'id'> => {
      // Every arrow gets the same coordinates; where it belongs is told by the two shape ids
      // alone.
      const ends = { x1: 0, y1: 0, x2: 10, y2: 10, startShapeId, endShapeId, startAnchor: null, endAnchor: null }
      const line = { startHead: 'none', endHead: 'arrow', routing: 'straight', curvature: 0 } as const
      return { type: 'arrow', ...ends, ...line, txt: '', stroke, sw: 1.8, ...style }
    }),
  ].map((element, index) => ({ id: index + 1, ...element }))
  replaceBoard(editor, elements)
  // Nine shapes and nine arrows make 18, so the next element gets id 19.
  editor.state.nid = elements.length
  // Notes the example as already kept, so that it does not ask to be saved before it is changed.
  noteKept(editor, serializeElements(elements))
  fitToContent(editor)
}
