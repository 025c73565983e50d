import { useEffect, useState, useSyncExternalStore } from 'react'
import { readStored, writeStored } from '@/platform/deviceStore'
import type { GuideStep } from './guideStep'
import { type Box, compactBelow, coversInCorner, panelSizes, panelWidth, workshopWidth } from './panelPlace'

const sizeKey = 'kelvo-hologram-size'
/** A panel of text alone is as wide as reads well. */
const textWidth = 340

function onResize(listener: () => void) {
  window.addEventListener('resize', listener)
  return () => window.removeEventListener('resize', listener)
}

interface Shown {
  hasVideo: boolean
  highlight: Box | null
  /** Then the panel waits beside the new client's form, whose button stands on the right. */
  lacksLead: boolean
}

/** How wide the guide's panel is and where it stands. It steps aside for what it points at. */
export function usePanelLayout(step: GuideStep, { hasVideo, highlight, lacksLead }: Shown) {
  const [size, setSize] = useState(() => panelSizes.find((one) => one === readStored(sizeKey)) ?? 'auto')
  const [panel, setPanel] = useState<HTMLElement | null>(null)
  const [height, setHeight] = useState<number>()
  const screen = {
    width: useSyncExternalStore(onResize, () => window.innerWidth),
    height: useSyncExternalStore(onResize, () => window.innerHeight),
  }

  useEffect(() => {
    if (!panel) return
    const observer = new ResizeObserver(() => setHeight(panel.offsetHeight))
    observer.observe(panel)
    return () => observer.disconnect()
  }, [panel])

  function cycleSize() {
    const next = panelSizes[(panelSizes.indexOf(size) + 1) % panelSizes.length]
    setSize(next)
    writeStored(sizeKey, next)
  }

  const isWorkshop = step.mode === 'warsztat'
  const videoWidth = isWorkshop ? workshopWidth(screen) : panelWidth(size, screen)
  const width = hasVideo ? videoWidth : textWidth
  const isInTheWay = highlight !== null && coversInCorner(highlight, { width, height: height ?? width * 1.5 }, screen)
  const side = isWorkshop ? 'middle' : (step.panelSide ?? (isInTheWay || lacksLead ? 'left' : 'right'))

  return { setPanel, size, cycleSize, width, isCompact: width < compactBelow, side } as const
}
