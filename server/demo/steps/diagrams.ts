/*
 * Gives every person in the office three saved drawings: two boards made of boxes and arrows, and
 * one process scheme written as diagram XML. The boards are kept as JSON strings of their
 * elements, the scheme as plain XML. The drawings are the same for everybody; only the record ids
 * differ.
 */
import { diagramSavesPath, drawioSavesPath } from '@/core/database/paths'
import type { DiagramElement, DiagramSave, DrawioSave } from '@/core/records/diagrams'
import { type DemoStep, storeAll } from '../demoStep'

/**
 * Without a fill the box is transparent, and without a type it is a rectangle.
 */
type Box = [x: number, y: number, text: string, fill?: string, type?: 'rect' | 'ellipse']

/** Boxes joined by arrows; each arrow names two of them by their number, from 1. */
function board(boxes: Box[], arrows: [from: number, to: number, label?: string][]): DiagramElement[] {
  // Ids start at 1, so a box's id is its place in the list plus one. Putting a new box in the
  // middle shifts the numbers that the arrows use.
  const shapes = boxes.map(([x, y, txt, fill = 'transparent', type = 'rect'], index): DiagramElement => {
    return { id: index + 1, type, x, y, w: 190, h: 70, txt, fill, stroke: '#364fc7', textColor: '#1e1e1e', sw: 2.5 }
  })
  // Arrow ids go on where the boxes end: with 6 boxes the first arrow is 7, so no id is used twice
  // on a board.
  const lines = arrows.map(([startShapeId, endShapeId, txt = ''], index): DiagramElement => {
    // The coordinates are the same for every arrow; which boxes it joins is told by the two shape
    // ids.
    const ends = { x1: 100, y1: 100, x2: 110, y2: 110, startShapeId, endShapeId }
    return { id: boxes.length + index + 1, type: 'arrow', ...ends, txt, stroke: '#1e1e1e', sw: 2, endHead: 'arrow' }
  })
  return [...shapes, ...lines]
}

const [yellow, green, blue] = ['#fff9db', '#d3f9d8', '#dbe4ff']

const boards: [name: string, elements: DiagramElement[]][] = [
  [
    'Co daje polisa na życie',
    board(
      [
        [300, 40, 'Rodzina z kredytem', blue, 'ellipse'],
        [40, 190, 'Śmierć: 400 000 PLN', green],
        [300, 190, 'Choroba: 100 000 PLN', green],
        [560, 190, 'Pobyt w szpitalu: 300 PLN za dzień', green],
        [40, 340, 'Spłata kredytu', yellow],
        [300, 340, 'Leczenie i rok bez pracy', yellow],
      ],
      [
        [1, 2],
        [1, 3],
        [1, 4],
        [2, 5, 'od razu'],
        [3, 6],
      ],
    ),
  ],
  [
    'OC i AC na jednej kartce',
    board(
      [
        [60, 60, 'OC: szkody innych', blue],
        [360, 60, 'AC: Twoje auto', green],
        [210, 220, 'Stłuczka na parkingu', yellow, 'ellipse'],
      ],
      [
        [3, 1, 'drugi kierowca'],
        [3, 2, 'naprawa'],
      ],
    ),
  ],
]

const steps = ['Zgłoszenie szkody', 'Oględziny', 'Decyzja', 'Wypłata']

/** The scheme editor reads its drawings also when they are not compressed. */
function processXml(): string {
  // Boxes are 140 wide and start every 200, at 40, 240, 440 and 640, which leaves 60 between them
  // for the arrows. The text goes into the attribute as it is, so a step's name must not hold
  // quotes, angle brackets or ampersands.
  const boxes = steps.map((text, n) => {
    const place = `<mxGeometry x="${40 + n * 200}" y="80" width="140" height="60" as="geometry"/>`
    return `<mxCell id="s${n}" value="${text}" style="rounded=1;whiteSpace=wrap;html=1;" vertex="1" parent="1">${place}</mxCell>`
  })
  // Dropping one step gives one arrow fewer than boxes: four steps make three arrows, and arrow n
  // runs from box n to box n + 1.
  const arrows = steps.slice(1).map((_text, n) => {
    const place = '<mxGeometry relative="1" as="geometry"/>'
    return `<mxCell id="a${n}" edge="1" parent="1" source="s${n}" target="s${n + 1}">${place}</mxCell>`
  })
  // Cell 0 is the root and cell 1 the layer inside it. Boxes and arrows name cell 1 as their
  // parent, so these two must come first.
  const cells = ['<mxCell id="0"/>', '<mxCell id="1" parent="0"/>', ...boxes, ...arrows].join('')
  return `<mxfile><diagram id="d" name="Strona-1"><mxGraphModel><root>${cells}</root></mxGraphModel></diagram></mxfile>`
}

export default {
  order: 230,
  fill({ documents, people, clock, random }) {
    const written = (daysAgo: number) => Date.parse(clock.moment(clock.workday(-daysAgo), 11 * 60))
    const records = Object.values(people).flatMap(({ uid }) => {
      const saves = boards.map(([name, elements], index) => {
        // The boards are dated 3 and 12 working days back. The count is stored beside the string,
        // so it can be read without parsing the elements.
        const save: DiagramSave = {
          ...{ name, createdAt: written(3 + index * 9) },
          ...{ elementCount: elements.length, elements: JSON.stringify(elements) },
        }
        return [diagramSavesPath(uid, random.id()), save] as const
      })
      const times = { createdAt: written(12), updatedAt: written(5) }
      const scheme: DrawioSave = { name: 'Droga szkody', xml: processXml(), ...times }
      return [...saves, [drawioSavesPath(uid, random.id()), scheme] as const]
    })
    return storeAll(documents, records)
  },
} satisfies DemoStep
