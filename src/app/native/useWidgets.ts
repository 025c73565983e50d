import { useEffect } from 'react'
import { onAppResume } from '@/platform/native/appLifecycle'
import { takePendingWidgetAction } from '@/platform/native/widgets'
import type { Root } from '../root'
import { useActions } from '../useActions'
import { followWidgetAction } from './followWidgetAction'

/** Does what was chosen on a home-screen widget: at start, and whenever the app comes back. */
export function useWidgets(root: Root): void {
  const actions = useActions(root, { followWidgetAction })

  useEffect(() => {
    const follow = () => void takePendingWidgetAction().then((chosen) => chosen && actions.followWidgetAction(chosen))
    follow()
    return onAppResume(follow)
  }, [actions])
}
