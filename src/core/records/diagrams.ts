/** A place on an element's box, as fractions of its width and height. */
export interface Anchor {
  x: number
  y: number
}

export type ElementType = 'rect' | 'diamond' | 'ellipse' | 'image' | 'draw' | 'text' | 'arrow' | 'l'
export type LineHead = 'none' | 'arrow' | 'circle' | 'bar' | 'diamond'
export type Routing = 'straight' | 'curve' | 'step'

/** One thing on the whiteboard. Lengths are pixels at zoom 1, y grows downwards, angles are radians. */
export interface DiagramElement {
  /** Unique on its board; connectors and pen strokes name others by it. */
  id: number
  type: ElementType
  /** The box. A negative width or height says that it was drawn to the left or upwards. */
  x?: number
  y?: number
  w?: number
  h?: number
  rotation?: number
  stroke?: string
  fill?: string
  /** Line width. */
  sw?: number
  dash?: boolean
  fontFamily?: string
  fontSize?: number
  textColor?: string
  txt?: string
  /** The picture that fills a shape, as a data address; `src` is that of an image. */
  image?: string
  src?: string
  /** Cuts an image to an ellipse or a rhombus; any other value to a rounded rectangle. */
  clipShape?: string

  /** The ends of a connector. Those that are attached follow their element. */
  x1?: number
  y1?: number
  x2?: number
  y2?: number
  startShapeId?: number | null
  endShapeId?: number | null
  startAnchor?: Anchor | null
  endAnchor?: Anchor | null
  startHead?: LineHead
  endHead?: LineHead
  routing?: Routing
  /** How far the line bends to the right of its direction. */
  curvature?: number
  stepDir?: 'h' | 'v'
  stepOffsetX?: number
  stepOffsetY?: number

  /** A pen stroke's points as fractions of its box. */
  points?: { fx: number; fy: number }[]
  highlighter?: boolean
  /** The element that a pen stroke moves with. */
  parentId?: number

  /** The size of a text, as last drawn. */
  _tw?: number
  _th?: number
}

/** Only in a write: the version that was drawn on, and the id for the drawing should another have come first. */
export interface DrawnOver {
  version: number
  keepAs: string
}

/** A saved whiteboard. */
export interface DiagramSave {
  name: string
  /** Of the last write. */
  createdAt: number
  elementCount: number
  /** The list of elements as JSON. */
  elements: string
  over?: DrawnOver
}

/** A saved scheme. */
export interface DrawioSave {
  name: string
  /** As the embedded editor gave it. */
  xml: string
  updatedAt: number
  createdAt?: number
  over?: DrawnOver
}
