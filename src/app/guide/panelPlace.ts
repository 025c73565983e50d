export const panelSizes = ['auto', 'small', 'normal', 'large'] as const
export type PanelSize = (typeof panelSizes)[number]

export interface Size {
  width: number
  height: number
}

export type Box = Size & { left: number; top: number }

export const panelMargin = 24
export const compactBelow = 265

const fixedWidths = { small: 200, normal: 260, large: 320 }

export function panelWidth(size: PanelSize, screen: Size): number {
  if (size !== 'auto') return fixedWidths[size]
  const fitting = Math.min(fixedWidths.large, Math.round(screen.height * 0.3), Math.round(screen.width * 0.26))
  return Math.max(fixedWidths.small, fitting)
}

export function workshopWidth(screen: Size): number {
  return Math.min(960, screen.width * 0.88, screen.height * 1.35)
}

/** Whether the panel would cover the box from its usual place in the bottom right corner. */
export function coversInCorner(box: Box, panel: Size, screen: Size): boolean {
  const right = screen.width - panelMargin
  const bottom = screen.height - panelMargin
  return (
    box.left <= right &&
    box.left + box.width >= right - panel.width &&
    box.top <= bottom &&
    box.top + box.height >= bottom - panel.height
  )
}
