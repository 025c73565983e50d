import { useEffect } from 'react'
import { openGuide } from '../guide/guideHandlers'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function GuideOpening({ root }: BinderProps) {
  const actions = useActions(root, { openGuide })
  useEffect(() => actions.openGuide(0, 'full', true), [actions])
  return null
}
