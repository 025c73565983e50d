/*
 * Tests the drawing board and the scheme editor by real mouse, key and touch input, then compares
 * what was stored with what was drawn. Positions are counted from the canvas corner, which
 * openBoard measures once, so the board has to be opened again after a reload. Each test adds its
 * own person, whose saves therefore start empty, while the app itself is shared by the file.
 */
import { readFile } from 'node:fs/promises'
import { PDFDocument } from '@cantoo/pdf-lib'
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { diagramSavesPath, drawioSavesPath } from '@/core/database/paths'
import type { DiagramElement, DiagramSave, DrawioSave } from '@/core/records/diagrams'
import { phone } from '../support/browser'
import { button, field, patiently } from '../support/controls'
import { startApp, type TestApp } from '../support/startApp'

let app: TestApp
beforeAll(async () => {
  app = await startApp()
})
afterEach(() => app.closePages())
afterAll(() => app.close())

async function openDiagrams(page: Page): Promise<void> {
  const tools = button(page, 'Narzędzia')
  // The group folds and unfolds on the same button, so a click while it is open would hide the
  // entry needed next.
  if ((await tools.getAttribute('aria-expanded')) !== 'true') await tools.click()
  await button(page, 'Prezentacje i Diagramy').click()
}

type Place = [x: number, y: number]

async function openBoard(page: Page) {
  await openDiagrams(page)
  const canvas = page.getByRole('region', { name: 'Tablica' }).locator('canvas')
  const { x: left, y: top, width, height } = (await canvas.boundingBox())!
  return {
    x: left,
    y: top,
    corner: [width - 5, height - 5] as Place,
    async press(x: number, y: number, clickCount = 1) {
      await page.mouse.click(left + x, top + y, { clickCount })
    },
    // Presses at the first place, passes through the others and lets go at the last. The three
    // steps on each stretch give the page moves in between, not one jump.
    async drag([x, y]: Place, ...way: Place[]) {
      await page.mouse.move(left + x, top + y)
      await page.mouse.down()
      for (const place of way) await page.mouse.move(left + place[0], top + place[1], { steps: 3 })
      await page.mouse.up()
    },
  }
}

test('a board is drawn, connected, moved, taken back a step, saved, exported and opened again', async () => {
  const person = await app.addPerson('artist')
  const saves = () => app.documents.list<DiagramSave>(diagramSavesPath(person.uid))
  const stored = async () => JSON.parse((await saves())[0].elements) as DiagramElement[]
  const page = await app.openAs(person)
  const board = await openBoard(page)

  // The letters r, e and a choose the rectangle, the ellipse and the arrow, as the stored types
  // below confirm.
  await page.keyboard.press('r')
  await board.drag([100, 100], [240, 180])
  await page.keyboard.press('e')
  await board.drag([400, 100], [540, 180])
  await page.keyboard.press('a')
  // The arrow starts inside the rectangle (x 100 to 240) and ends inside the ellipse (x 400 to
  // 540), which is what ties it to both ids.
  await board.drag([200, 140], [300, 142], [450, 140])
  // Its label, then a text of its own on the empty board.
  await board.press(170, 120, 2)
  await page.keyboard.type('Wypadek')
  await board.press(300, 400)
  await board.press(300, 400, 2)
  await page.keyboard.type('Co dalej?')
  await page.keyboard.press('Escape')

  // Moves the rectangle 100 down, from y 100 to 200. The ellipse is moved next, and the one undo
  // must put only the ellipse back at 400, 100.
  await board.drag([110, 110], [110, 210])
  await board.drag([410, 140], [600, 340])
  await page.keyboard.press('Control+z')
  // Typed letters are no shortcuts.
  await button(page, 'Szablony').click()
  await field(page, 'Nazwa szablonu...').fill('Dla rodziny')
  await field(page, 'Nazwa szablonu...').press('Enter')
  await page.getByText('Edytujesz szablon: Dla rodziny').waitFor()

  // Relies on the elements being stored in the order in which they were drawn.
  const [box, ellipse, arrow, text] = await stored()
  expect(box).toMatchObject({ type: 'rect', txt: 'Wypadek', w: 140, h: 80 })
  // A precision of -1 accepts anything less than 5 away from 200.
  expect(box.y).toBeCloseTo(200, -1)
  expect(ellipse).toMatchObject({ type: 'ellipse', x: 400, y: 100 })
  expect(arrow).toMatchObject({ type: 'arrow', startShapeId: box.id, endShapeId: ellipse.id })
  expect(text).toMatchObject({ type: 'text', txt: 'Co dalej?' })

  // The wait for the download starts before the click; the other way round a quick download could
  // be missed.
  const [png] = await Promise.all([page.waitForEvent('download'), button(page, 'PNG').click()])
  expect(png.suggestedFilename()).toBe('diagram-kelvo.png')
  const picture = await readFile(await png.path())
  const [pdf] = await Promise.all([page.waitForEvent('download'), button(page, 'PDF').click()])
  const [sheet] = (await PDFDocument.load(await readFile(await pdf.path()))).getPages()
  // A PNG keeps its width at byte 16 and its height at byte 20, so the PDF page must measure as
  // many points as the picture has pixels.
  expect(sheet.getSize()).toEqual({ width: picture.readUInt32BE(16), height: picture.readUInt32BE(20) })

  await page.reload()
  const { corner, drag } = await openBoard(page)
  await button(page, /^Szablony/).click()
  await button(page, 'Wczytaj').click()
  // All of it is in sight, and the doubled board is written under the same name.
  await drag([5, 5], corner)
  await page.keyboard.press('Control+d')
  await button(page, /^Szablony/).click()
  await button(page, 'Zapisz (nadpisz „Dla rodziny”)').click()
  // The frame catches all 4 elements only if the loaded board fits into view; doubled they make 8.
  // The poll gives the save time to arrive.
  await expect.poll(async () => (await stored()).length, patiently).toBe(8)
  // Saving under the same name replaces the document and adds none.
  expect(await saves()).toHaveLength(1)
})

test('on a phone a finger draws, moves and names a shape, and the page stays where it is', async () => {
  const person = await app.addPerson('visitor')
  const page = await app.openAs(person, phone)
  await page.getByRole('button', { name: /menu/i }).first().tap()
  const board = await openBoard(page)
  const { x: left, y: top } = board
  // Playwright's touchscreen can only tap, so a dragging finger is sent as raw touch events over
  // the DevTools protocol, which ties this test to Chromium.
  const line = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    line.send('Input.dispatchTouchEvent', { type, touchPoints })
  async function drag([x, y]: Place, [toX, toY]: Place) {
    await touch('touchStart', { x: left + x, y: top + y })
    // The finger moves in three parts: from 40, 20 to 140, 80 it passes 70, 38 and 100, 56. The
    // closing touchEnd carries no points, since no finger is left on the screen.
    for (const part of [0.3, 0.6, 1]) {
      await touch('touchMove', { x: left + x + (toX - x) * part, y: top + y + (toY - y) * part })
    }
    await touch('touchEnd')
  }

  await button(page, 'Prostokąt').tap()
  await drag([40, 20], [140, 80])
  // Takes the shape by its middle and moves it 340 down, so y goes from 20 to 360. Had the page
  // scrolled along, the shape would stand elsewhere and the two taps that open its label would
  // miss it.
  await drag([90, 50], [90, 390])
  await page.touchscreen.tap(left + 90, top + 390)
  await page.touchscreen.tap(left + 90, top + 390)
  await page.keyboard.type('Dom')
  await button(page, 'Szablony').tap()
  await button(page, 'Zapisz jako nowy').tap()
  await page.getByText('Edytujesz szablon:').waitFor()
  const [{ elements }] = await app.documents.list<DiagramSave>(diagramSavesPath(person.uid))
  expect(JSON.parse(elements)).toMatchObject([{ type: 'rect', txt: 'Dom', y: 360 }])
})

test('a scheme is drawn, named, left at once and opened again; the board beside it keeps its own', async () => {
  const person = await app.addPerson('planner')
  const schemes = () => app.documents.list<DrawioSave>(drawioSavesPath(person.uid))
  const page = await app.openAs(person)
  const asked: string[] = []
  // Listens before the board is opened, so requests made while it loads are counted too.
  page.on('request', (request) => asked.push(new URL(request.url()).pathname))
  const board = await openBoard(page)
  await page.keyboard.press('r')
  await board.drag([100, 100], [240, 180])
  // The scheme editor is fetched on demand: drawing on the board alone must ask for nothing of it.
  expect(asked.filter((path) => path.startsWith('/drawio/'))).toEqual([])

  const editor = page.frameLocator('iframe')
  // Locators are looked up anew at each use, so these two still work after the frame is loaded
  // again.
  const shapes = editor.locator('.geDiagramContainer svg rect[fill="#ffffff"]')
  await page.getByRole('tab', { name: 'Schematy' }).click()
  // Cuts the editor off to bring up the message, then lets requests through again so that the
  // retry can succeed.
  await page.route('/drawio/**', (request) => request.abort())
  await button(page, 'Nowy schemat').click()
  await page.getByText('Edytor schematów się nie wczytał').waitFor()
  await page.unroute('/drawio/**')
  await button(page, 'Spróbuj ponownie').click()
  await field(page, 'Schemat bez nazwy').fill('Obsługa szkody')
  await editor.locator('.geSidebar a.geItem').first().click()
  await expect.poll(() => shapes.count(), patiently).toBe(1)
  await page.getByText('Zapisywanie...').waitFor()
  await shapes.dblclick()
  // The label is typed after a save has already begun, and the scheme is left without waiting for
  // another. It must still be there on return.
  await page.keyboard.type('Zgłoszenie')
  await button(page, 'Moje schematy').click()
  await page.getByRole('button', { name: /^Obsługa szkody/ }).click()
  await expect.poll(() => shapes.count(), patiently).toBe(1)
  await editor.getByText('Zgłoszenie').waitFor()
  // Exactly one scheme: neither the failed first load nor the reopening may leave a second one.
  expect(await schemes()).toEqual([expect.objectContaining({ name: 'Obsługa szkody' })])

  // What is typed here is nothing to the hidden board, whose rectangle is still selected.
  await page.getByRole('tab', { name: 'Schematy' }).press('Delete')
  await page.getByRole('tab', { name: 'Tablica i prezentacja' }).click()
  await button(page, /^Szablony/).click()
  await button(page, 'Zapisz jako nowy').click()
  await page.getByText('Edytujesz szablon:').waitFor()
  const [{ elementCount }] = await app.documents.list<DiagramSave>(diagramSavesPath(person.uid))
  // The one element is the rectangle, so it outlived the Delete pressed on the tab.
  expect(elementCount).toBe(1)

  // A tap presses the menu and lets it go at once.
  await page.getByRole('tab', { name: 'Schematy' }).click()
  await editor.getByText('Zgłoszenie').dblclick()
  // This time the whole screen is left in the middle of typing, not just the scheme, and the text
  // must be kept all the same.
  await page.keyboard.type('Wypłata')
  await button(page, 'Notatki').click()
  await openDiagrams(page)
  await page.getByRole('tab', { name: 'Schematy' }).click()
  await page.getByRole('button', { name: /^Obsługa szkody/ }).click()
  await editor.getByText('Wypłata').waitFor()
})
