// Dragging a shape over a full whiteboard, in Chromium on the built app.
import { diagramSavesPath } from '@/core/database/paths'
import type { DiagramElement } from '@/core/records/diagrams'
import { startApp } from '../tests/support/startApp'
import { percentile } from './support/percentile'
import type { Figure } from './support/runAll'

const columns = 25
const shapes = columns ** 2
const lines = 1000 - shapes
const moves = 120

/** Filled, labelled shapes in as many rows as columns, and arrows from one to the next. */
function fullBoard(): DiagramElement[] {
  const boxes = Array.from({ length: shapes }, (_, n): DiagramElement => {
    const place = { x: (n % columns) * 130, y: Math.floor(n / columns) * 110, w: 100, h: 60 }
    return {
      id: n + 1,
      type: n % 3 ? 'rect' : 'ellipse',
      ...place,
      txt: `Ryzyko numer ${n}`,
      fill: '#fff9db',
      stroke: '#e03131',
    }
  })
  const arrows = Array.from({ length: lines }, (_, n): DiagramElement => {
    return { id: shapes + n + 1, type: 'arrow', startShapeId: n + 1, endShapeId: n + 2, stroke: '#555', txt: 'potem' }
  })
  return [...boxes, ...arrows]
}

interface Drag {
  from: { x: number; y: number }
  moves: number
}

/** Runs in the page: for each frame of the drag, the time that the page was busy with it. */
async function timeDrag(canvas: HTMLElement | SVGElement, { from: { x, y }, moves: count }: Drag): Promise<number[]> {
  const { left, top } = canvas.getBoundingClientRect()
  const send = (type: string, by: number) => {
    const place = { clientX: left + x + by, clientY: top + y + by / 2 }
    canvas.dispatchEvent(new PointerEvent(type, { ...place, pointerId: 1, pointerType: 'mouse', bubbles: true }))
  }
  const painted = () =>
    new Promise<number>((done) => {
      const { port1, port2 } = new MessageChannel()
      port1.onmessage = () => done(performance.now())
      port2.postMessage(null)
    })

  const times: number[] = []
  send('pointerdown', 0)
  for (let move = 1; move <= count; move++) {
    let frameStart = 0
    requestAnimationFrame(() => (frameStart = performance.now()))
    const start = performance.now()
    send('pointermove', move * 2)
    const handled = performance.now() - start
    await new Promise(requestAnimationFrame)
    times.push(handled + (await painted()) - frameStart)
  }
  send('pointerup', count * 2)
  return times
}

export default async function boardDrag(): Promise<Figure[]> {
  const app = await startApp()
  const person = await app.addPerson('artist')
  const elements = fullBoard()
  const save = { name: 'Pełna', createdAt: 1, elementCount: elements.length, elements: JSON.stringify(elements) }
  await app.documents.add(diagramSavesPath(person.uid), save)

  const page = await app.openAs(person)
  await page.getByRole('button', { name: 'Narzędzia' }).click()
  await page.getByRole('button', { name: 'Prezentacje i Diagramy' }).click()
  await page.getByRole('button', { name: /^Szablony/ }).click()
  await page.getByRole('button', { name: 'Wczytaj' }).click()
  const canvas = page.getByRole('region', { name: 'Tablica' }).locator('canvas')
  const { width, height } = (await canvas.boundingBox())!
  // The fitted board has a shape in its middle.
  const times = await canvas.evaluate(timeDrag, { from: { x: width / 2, y: height / 2 }, moves })
  await app.close()

  const frame = `${percentile(times, 0.5).toFixed(1)} ms, p95 ${percentile(times, 0.95).toFixed(1)} ms`
  return [{ what: 'dragging on a board of 1,000 elements: a frame', figure: frame, aim: 'under 16 ms' }]
}
