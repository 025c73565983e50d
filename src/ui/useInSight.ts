import { useEffect, useState } from 'react'
import { usePageVisible } from './usePageVisible'

const nearlyWhole = 0.9

/** Whether somebody can see the element that gets this ref: scrolled to, and in a shown tab. */
export function useInSight(): [ref: (element: Element | null) => void, isInSight: boolean] {
  const [element, setElement] = useState<Element | null>(null)
  const [isReached, setReached] = useState(false)
  const isVisible = usePageVisible()

  useEffect(() => {
    if (!element) return
    const observer = new IntersectionObserver(
      (changes) => setReached(changes.at(-1)!.intersectionRatio >= nearlyWhole),
      { threshold: nearlyWhole },
    )
    observer.observe(element)
    return () => {
      observer.disconnect()
      setReached(false)
    }
  }, [element])

  return [setElement, isReached && isVisible]
}
