import { closeGuide } from '../guide/guideHandlers'
import { stageHandlers } from '../guide/guideStage'
import { KelvoGuideOverlay } from '../guide/KelvoGuideOverlay'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function Guide({ root }: BinderProps) {
  const { guideStartIndex, guideMode, guideAutoTriggered, latestOwnLead } = root
  const stage = useActions(root, stageHandlers)
  const actions = useActions(root, { closeGuide })

  return (
    <KelvoGuideOverlay
      startAtIndex={guideStartIndex}
      singleTopicMode={guideMode === 'single'}
      hasFocusLead={latestOwnLead !== null}
      stage={stage}
      onClose={actions.closeGuide}
      onOptOut={guideAutoTriggered ? actions.closeGuide : undefined}
    />
  )
}
