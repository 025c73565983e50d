/*
 * Paints one board element onto a canvas in its own colours, font, width and rotation.
 * `drawElement` saves the pen, sets the common line style, hands over to the painter for the
 * element's type and restores the pen, so those painters may leave styles behind. Whatever an
 * element needs from outside comes with the scene: the other elements for connectors, loaded
 * pictures and the theme. Painting is not quite free of effects, because text elements get their
 * measured size written back.
 */
import type { DiagramElement, LineHead } from '@/core/records/diagrams'
import {
  type Box,
  boxAround,
  centreOf,
  isConnector,
  normalizedBox,
  type Point,
  roundedRectPath,
  turned,
} from '../model/boxes'
import { connectorLabelPoint, type ResolvedConnector, resolveConnector } from '../model/connectors'
import { elementBounds } from '../model/geometry'
import { middleOf } from '../model/polylines'
import { defaultFont, inkColor, noFill, noStroke } from '../model/presets'
import { themeColors } from './themeColors'

type Pen = CanvasRenderingContext2D

/** What an element's picture depends on besides itself. */
export interface Scene {
  /**
   * Connectors are resolved against these, so they need the whole board and not only the elements
   * being drawn.
   */
  els: readonly DiagramElement[]
  darkMode: boolean
  /**
   * By the same text that an element has in `image` or `src`. While a picture is absent, a shape
   * shows its fill and an image a placeholder.
   */
  pictures: ReadonlyMap<string, HTMLImageElement>
}

/**
 * An element without an outline still needs a colour for its label, so `noStroke` falls back to
 * the ink colour as well.
 */
export const lineColorOf = ({ stroke }: DiagramElement) => (stroke && stroke !== noStroke ? stroke : inkColor)
export const textColorOf = (element: DiagramElement) => element.textColor ?? lineColorOf(element)

export function setFont(pen: Pen, weight: number, size: number, { fontFamily = defaultFont }: DiagramElement): void {
  pen.font = `${weight} ${size}px ${fontFamily}`
}

export function drawElement(pen: Pen, element: DiagramElement, scene: Scene): void {
  pen.save()
  pen.lineCap = 'round'
  pen.lineJoin = 'round'
  pen.strokeStyle = lineColorOf(element)
  pen.lineWidth = element.sw ?? 2
  if (isConnector(element)) drawConnector(pen, element, scene)
  else {
    // Connectors are left out: their place and direction follow from their ends.
    if (element.rotation) turnAbout(pen, centreOf(elementBounds(element, scene.els)), element.rotation)
    if (element.type === 'text') drawText(pen, element)
    else if (element.type === 'draw') drawPenStroke(pen, element)
    else if (element.type === 'image') drawImage(pen, element, scene)
    else drawShape(pen, element, scene)
  }
  pen.restore()
}

function turnAbout(pen: Pen, centre: Point, angle: number): void {
  pen.translate(centre.x, centre.y)
  pen.rotate(angle)
  pen.translate(-centre.x, -centre.y)
}

/**
 * The dashes grow with the line, so a thick one does not close its gaps: width 2 gives 10 drawn
 * and 6 free.
 */
function setDash(pen: Pen, { dash, sw = 2 }: DiagramElement): void {
  pen.setLineDash(dash ? [5 * sw, 3 * sw] : [])
}

/**
 * A blur of 0 also takes away the offset. With a transparent colour this switches the shadow off
 * again.
 */
function setShadow(pen: Pen, blur: number, color: string): void {
  pen.shadowColor = color
  pen.shadowBlur = blur
  pen.shadowOffsetY = blur ? 2 : 0
}

/** The outline of a rectangle, a diamond or an ellipse in a box. */
export function shapePath(pen: Pen, type: DiagramElement['type'], box: Box): void {
  const centre = centreOf(box)
  pen.beginPath()
  if (type === 'ellipse') pen.ellipse(centre.x, centre.y, box.w / 2, box.h / 2, 0, 0, 2 * Math.PI)
  else if (type !== 'diamond') roundedRectPath(pen, box)
  else {
    // The canvas transforms points as they join the path, so the turned outline remains after
    // `restore` has undone the turn. A box of 100 by 100 thus becomes a diamond about 141 wide.
    pen.save()
    turnAbout(pen, centre, Math.PI / 4)
    roundedRectPath(pen, box)
    pen.restore()
  }
}

function drawShape(pen: Pen, element: DiagramElement, { darkMode, pictures }: Scene): void {
  const { type, fill = noFill, image, txt, fontFamily, fontSize = 16 } = element
  const box = normalizedBox(element)
  const picture = image && pictures.get(image)
  // This path serves the clip or the fill and then the outline. `restore` does not bring back an
  // older path, so nothing in between may begin a new one.
  shapePath(pen, type, box)
  if (picture) {
    pen.save()
    pen.clip()
    // A diamond's points reach beyond its box.
    drawCovering(pen, picture, type === 'diamond' ? outlineBoxOfDiamond(box) : box)
    // Lifts the clip before the outline is drawn, or its outer half would be cut away.
    pen.restore()
  } else if (fill !== noFill) {
    setShadow(pen, 6, themeColors(darkMode).shapeShadow)
    pen.fillStyle = fill
    pen.fill()
    // Without this the outline and the label would cast a shadow, too.
    setShadow(pen, 0, 'transparent')
  }
  if (element.stroke !== noStroke) {
    setDash(pen, element)
    pen.stroke()
  }
  if (txt) drawWrappedLabel(pen, txt, centreOf(box), textColorOf(element), box.w, fontFamily, fontSize - 2)
}

/**
 * Turns the four corners as `shapePath` does and takes the box around them, so that the picture
 * also fills the points.
 */
function outlineBoxOfDiamond({ x, y, w, h }: Box): Box {
  const corners = [x, x + w].flatMap((cx) => [y, y + h].map((cy) => ({ x: cx, y: cy })))
  return boxAround(corners.map((corner) => turned(corner, centreOf({ x, y, w, h }), Math.PI / 4)))
}

/** Fills the box with the middle of the picture. */
function drawCovering(pen: Pen, picture: HTMLImageElement, box: Box): void {
  // The larger ratio leaves no gap. A picture of 400 by 200 in a box of 100 by 100 gets 0.5, so a
  // part of 200 by 200 is taken, starting at x = 100.
  const scale = Math.max(box.w / picture.width, box.h / picture.height)
  // A box with neither width nor height gives 0, and the next line would divide by it.
  if (!scale) return
  const [w, h] = [box.w / scale, box.h / scale]
  pen.drawImage(picture, (picture.width - w) / 2, (picture.height - h) / 2, w, h, box.x, box.y, box.w, box.h)
}

/** Words fill the lines one by one; one that is wider than the box stays whole. */
export function wrapLabel(text: string, room: number, widthOf: (line: string) => number): string[] {
  const lines: string[] = []
  // Typed line breaks count as spaces here, unlike in `drawText`.
  for (const word of text.replaceAll('\n', ' ').split(' ')) {
    const line = lines.at(-1)
    // An empty last line takes the next word without measuring. With letters and spaces 10 wide
    // and room for 50, "aa bb cc" becomes "aa bb" and "cc".
    if (line !== undefined && (!line || widthOf(`${line} ${word}`) <= room))
      lines[lines.length - 1] = line ? `${line} ${word}` : word
    else lines.push(word)
  }
  return lines
}

export function drawWrappedLabel(
  pen: Pen,
  text: string,
  centre: Point,
  color: string,
  boxWidth: number,
  fontFamily?: string,
  size = 14,
): void {
  // The default covers only a missing size; this also replaces 0.
  const fontSize = size || 14
  // Must come before the wrapping, which measures words in the pen's current font.
  pen.font = `500 ${fontSize}px ${fontFamily ?? defaultFont}`
  pen.fillStyle = color
  pen.textAlign = 'center'
  pen.textBaseline = 'middle'
  const lineHeight = Math.round(fontSize * 1.35)
  const lines = wrapLabel(text, boxWidth - 16, (line) => pen.measureText(line).width)
  // Centres the block on the point. At size 14 a line is 19 high, so the first of three lines
  // stands 19 above the centre and the second on it.
  const firstLine = centre.y - ((lines.length - 1) * lineHeight) / 2
  for (const [n, line] of lines.entries()) pen.fillText(line, centre.x, firstLine + n * lineHeight)
}

/** Also notes how much room the text takes, which only drawing it can tell. */
function drawText(pen: Pen, element: DiagramElement): void {
  const { x = 0, y = 0, fontSize = 16 } = element
  const lineHeight = Math.round(fontSize * 1.4)
  const lines = (element.txt ?? '').split('\n')
  setFont(pen, 500, fontSize, element)
  pen.fillStyle = textColorOf(element)
  pen.textAlign = 'left'
  pen.textBaseline = 'top'
  for (const [n, line] of lines.entries()) pen.fillText(line, x, y + n * lineHeight)
  // Splitting yields at least one line, so even an empty text gets a valid size: width 0 and the
  // height of one line. `drawMemberOutline` reads both values.
  element._tw = Math.max(...lines.map((line) => pen.measureText(line).width))
  element._th = lines.length * lineHeight
}

/** Rounds a hand's line: every point bends it towards the middle of the way to the next. */
export function smoothPath(pen: Pen, points: readonly Point[]): void {
  // Needs at least one point. Each inner point is only a control point, so the curve passes near
  // it and not through it; with two points the loop is skipped and a straight line remains.
  pen.beginPath()
  pen.moveTo(points[0].x, points[0].y)
  for (let n = 1; n < points.length - 1; n++) {
    const middle = middleOf(points[n], points[n + 1])
    pen.quadraticCurveTo(points[n].x, points[n].y, middle.x, middle.y)
  }
  const last = points[points.length - 1]
  pen.lineTo(last.x, last.y)
}

export const markerOpacity = 0.32

/**
 * The points are fractions of the element's box, so a stroke stretches with it: with x = 100 and w
 * = 50, an fx of 0.5 lies at 125.
 */
function drawPenStroke(pen: Pen, { x = 0, y = 0, w = 0, h = 0, points = [], highlighter }: DiagramElement): void {
  if (points.length < 2) return
  // The whole stroke is one path, so it does not get darker where it crosses itself. `drawElement`
  // resets the opacity.
  if (highlighter) pen.globalAlpha = markerOpacity
  smoothPath(
    pen,
    points.map(({ fx, fy }) => ({ x: x + fx * w, y: y + fy * h })),
  )
  pen.stroke()
}

function drawImage(pen: Pen, element: DiagramElement, { darkMode, pictures }: Scene): void {
  const { src, clipShape, txt, fontSize = 16 } = element
  const colors = themeColors(darkMode)
  const box = normalizedBox(element)
  const picture = src && pictures.get(src)
  // Clip, shadow and dashes end with the matching `restore`, so the caption below is neither cut
  // to the shape nor shadowed.
  pen.save()
  if (clipShape) {
    clipPath(pen, clipShape, box)
    pen.clip()
  }
  if (picture) {
    setShadow(pen, 8, colors.pictureShadow)
    drawCovering(pen, picture, box)
  } else {
    pen.fillStyle = colors.placeholder
    pen.fillRect(box.x, box.y, box.w, box.h)
    pen.strokeStyle = colors.placeholderLine
    pen.setLineDash([4, 4])
    pen.strokeRect(box.x, box.y, box.w, box.h)
  }
  pen.restore()
  if (!txt) return

  const lines = txt.split('\n')
  const lineHeight = Math.round(fontSize * 1.3)
  // The caption's strip grows upwards from the lower edge. At size 16 a line is 21 high, so two
  // lines make a strip of 52.
  const top = box.y + box.h - (lines.length * lineHeight + 10)
  pen.fillStyle = 'rgba(0,0,0,0.55)'
  pen.fillRect(box.x, top, box.w, lines.length * lineHeight + 10)
  setFont(pen, 600, fontSize, element)
  pen.fillStyle = element.textColor ?? '#ffffff'
  pen.textAlign = 'center'
  pen.textBaseline = 'top'
  for (const [n, line] of lines.entries()) {
    // The last argument squeezes a line that is too wide. It is kept at 1 or more because canvas
    // draws nothing for a width of 0 or less.
    pen.fillText(line, box.x + box.w / 2, top + 6 + n * lineHeight, Math.max(1, box.w - 12))
  }
}

function clipPath(pen: Pen, clipShape: string, box: Box): void {
  // Any other name clips to the rounded rectangle. The diamond below differs from that of
  // `shapePath`: its points lie in the middle of the box's sides and do not reach beyond it.
  if (clipShape !== 'diamond') return shapePath(pen, clipShape === 'ellipse' ? 'ellipse' : 'rect', box)
  pen.beginPath()
  const { x, y } = centreOf(box)
  pen.moveTo(x, box.y)
  pen.lineTo(box.x + box.w, y)
  pen.lineTo(x, box.y + box.h)
  pen.lineTo(box.x, y)
  pen.closePath()
}

function drawConnector(pen: Pen, element: DiagramElement, scene: Scene): void {
  const { endHead = 'arrow', startHead = 'none', sw = 2, txt, fontSize = 13 } = element
  const color = lineColorOf(element)
  const connector = resolveConnector(element, scene.els)
  setDash(pen, element)
  connectorPath(pen, connector)
  pen.stroke()
  // The dashes belong to the line alone; a bar at its end is stroked and would be broken up by
  // them.
  pen.setLineDash([])
  drawArrowhead(pen, connector.end, connector.endAng, endHead, color, sw)
  drawArrowhead(pen, connector.start, connector.startAng, startHead, color, sw)
  if (!txt) return

  const { x, y } = connectorLabelPoint(connector)
  setFont(pen, 500, fontSize, element)
  // Measured after the font is set, with 4 to spare on either side. The ground painted from it
  // hides the line behind the text.
  const width = pen.measureText(txt).width + 8
  pen.fillStyle = themeColors(scene.darkMode).labelGround
  pen.fillRect(x - width / 2, y - fontSize * 0.75, width, fontSize * 1.5)
  pen.fillStyle = textColorOf(element)
  pen.textAlign = 'center'
  pen.textBaseline = 'middle'
  pen.fillText(txt, x, y)
}

export function connectorPath(pen: Pen, { start, end, pts, control }: ResolvedConnector): void {
  pen.beginPath()
  pen.moveTo(start.x, start.y)
  if (pts) {
    const [first, second, third, fourth] = pts
    // Short routes get tighter corners. For legs of 40 across, 30 down and 40 across, the limits
    // are 12, 12 and 9, so the radius is 9.
    const radius = Math.min(12, 0.3 * Math.abs(third.x - first.x), 0.3 * Math.abs(fourth.y - first.y))
    // A corner must not be rounder than its legs are long.
    const legs = [first, second, third].map((from, n) => Math.hypot(pts[n + 1].x - from.x, pts[n + 1].y - from.y))
    // Both corners share the middle leg, so each may use only half of it.
    const rounding = Math.min(radius, legs[0], legs[1] / 2, legs[2])
    if (rounding > 3) {
      // `arcTo` also draws the straight piece that leads to each curve. The last leg is added by
      // the line to `end` below.
      pen.arcTo(second.x, second.y, third.x, third.y, rounding)
      pen.arcTo(third.x, third.y, fourth.x, fourth.y, rounding)
    } else {
      pen.lineTo(second.x, second.y)
      pen.lineTo(third.x, third.y)
    }
  }
  if (control) pen.quadraticCurveTo(control.x, control.y, end.x, end.y)
  else pen.lineTo(end.x, end.y)
}

/** The tip lies at the point and looks along the angle. */
export function drawArrowhead(pen: Pen, tip: Point, angle: number, kind: LineHead, color: string, width: number): void {
  if (kind === 'none') return
  const length = 10 + 2.5 * width
  pen.save()
  // With the origin at the tip and the x axis along the angle, negative x lies back along the
  // connector, whichever way it points.
  pen.translate(tip.x, tip.y)
  pen.rotate(angle)
  pen.beginPath()
  pen.fillStyle = color
  if (kind === 'bar') {
    pen.strokeStyle = color
    pen.lineCap = 'round'
    // Two wider than the connector, so that the bar stands out. It crosses the tip and does not
    // lie behind it.
    pen.lineWidth = width + 2
    pen.moveTo(0, -0.55 * length)
    pen.lineTo(0, 0.55 * length)
    pen.stroke()
  } else {
    // The circle ends just short of the tip, at -0.08 of the length. For the other heads the first
    // `lineTo` on the empty path only sets the starting point.
    if (kind === 'circle') pen.arc(-0.5 * length, 0, 0.42 * length, 0, 2 * Math.PI)
    else for (const [x, y] of headCorners[kind]) pen.lineTo(x * length, y * length)
    pen.closePath()
    pen.fill()
  }
  pen.restore()
}

/**
 * Corners as shares of the head's length, starting at the tip. At width 2 the length is 15, so an
 * arrow's barbs lie 15 back and 6 to the side, with the notch between them 3.75 behind the tip.
 */
const headCorners = {
  arrow: [
    [0, 0],
    [-1, -0.4],
    [-0.25, 0],
    [-1, 0.4],
  ],
  diamond: [
    [0, 0],
    [-0.5, -0.32],
    [-1, 0],
    [-0.5, 0.32],
  ],
}
