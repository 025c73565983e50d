// What the panel offers. Labels are full keys of texts.
import type { LineHead, Routing } from '@/core/records/diagrams'

/**
 * StylePanel compares the current tool with 'p', 'm' and 'laser' to decide which size choices to
 * show.
 */
export type Tool = 'v' | 'h' | 'r' | 'd' | 'e' | 'a' | 'l' | 't' | 'p' | 'm' | 'laser'

/**
 * The key includes its 'diagramEditor.' prefix, so it must be looked up with a useText that was
 * given no prefix.
 */
interface Preset<Value> {
  value: Value
  labelKey: string
}

export const inkColor = '#1e1e1e'
/** In its place on a dark board. */
export const paleInk = '#e8e8e8'
/**
 * Listed among the stroke colours like any other, and recognised by this value when the panel
 * names it.
 */
export const noStroke = 'none'
export const noFill = 'transparent'
export const defaultFont = 'system-ui,sans-serif'

/**
 * The panel names '#ffffff' by an exact comparison, so its spelling matters. The other colours are
 * labelled with their own code.
 */
export const textColors = [
  inkColor,
  '#ffffff',
  '#e03131',
  '#2f9e44',
  '#6366f1',
  '#e67700',
  '#9c36b5',
  '#f03e3e',
  '#087f5b',
  '#364fc7',
]
export const strokeColors = [noStroke, ...textColors]

/**
 * The panel offers one colour of each pair, by darkMode: yellow is '#fff9db' on a light board and
 * '#3d3000' on a dark one. None and white are the same in both.
 */
export const fillColors = [
  { labelKey: 'diagramEditor.fillNone', light: noFill, dark: noFill },
  { labelKey: 'diagramEditor.fillWhite', light: '#ffffff', dark: '#ffffff' },
  { labelKey: 'diagramEditor.fillYellow', light: '#fff9db', dark: '#3d3000' },
  { labelKey: 'diagramEditor.fillGreen', light: '#d3f9d8', dark: '#003d1a' },
  { labelKey: 'diagramEditor.fillBlue', light: '#dbe4ff', dark: '#00103d' },
  { labelKey: 'diagramEditor.fillPink', light: '#fff0f6', dark: '#3d0020' },
  { labelKey: 'diagramEditor.fillGray', light: '#f8f9fa', dark: '#1a1a2e' },
  { labelKey: 'diagramEditor.fillOrange', light: '#ffe8cc', dark: '#3d1a00' },
  { labelKey: 'diagramEditor.fillCyan', light: '#e3fafc', dark: '#003d40' },
  { labelKey: 'diagramEditor.fillPurple', light: '#f3f0ff', dark: '#1a003d' },
]

/**
 * An element may have another width, which the panel then adds to the list.
 */
export const lineWidths: Preset<number>[] = [
  { value: 1.5, labelKey: 'diagramEditor.swThin' },
  { value: 2.5, labelKey: 'diagramEditor.swMedium' },
  { value: 4, labelKey: 'diagramEditor.swThick' },
]

/**
 * Pens and markers share the three labels but not the numbers: thin is 2 for a pen and 14 for a
 * marker.
 */
const sizes = (thin: number, medium: number, wide: number): Preset<number>[] => [
  { value: thin, labelKey: 'diagramEditor.sizeThin' },
  { value: medium, labelKey: 'diagramEditor.sizeMedium' },
  { value: wide, labelKey: 'diagramEditor.sizeWide' },
]
export const penWidths = sizes(2, 6, 20)
export const markerWidths = sizes(14, 24, 42)

/**
 * Milliseconds, handed on as laserFadeMs, so the fastest has the smallest number.
 */
export const laserTimes: Preset<number>[] = [
  { value: 1200, labelKey: 'diagramEditor.speedFast' },
  { value: 2500, labelKey: 'diagramEditor.speedNormal' },
  { value: 4500, labelKey: 'diagramEditor.speedSlow' },
]

export const fontSizes = [12, 14, 16, 20, 24, 32]

/**
 * Each value is a CSS font list ending in a generic family, which serves where the named font is
 * missing.
 */
export const fontFamilies: Preset<string>[] = [
  { value: defaultFont, labelKey: 'diagramEditor.fontModern' },
  { value: "'Caveat',cursive", labelKey: 'diagramEditor.fontHandwritten' },
  { value: 'Georgia,serif', labelKey: 'diagramEditor.fontClassic' },
  { value: "'Courier New',monospace", labelKey: 'diagramEditor.fontMono' },
]

/**
 * The labels are signs and need no translation.
 */
export const lineHeads: { value: LineHead; label: string }[] = [
  { value: 'none', label: '—' },
  { value: 'arrow', label: '▶' },
  { value: 'circle', label: '●' },
  { value: 'bar', label: '|' },
  { value: 'diamond', label: '◆' },
]

/**
 * The sign is the visible label, and the text behind labelKey becomes its hint.
 */
export const routings: (Preset<Routing> & { label: string })[] = [
  { value: 'straight', label: '╱', labelKey: 'diagramEditor.routingStraight' },
  { value: 'curve', label: '⌒', labelKey: 'diagramEditor.routingCurve' },
  { value: 'step', label: '⌐', labelKey: 'diagramEditor.routingStep' },
]
