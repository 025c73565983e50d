import { openGuide } from '../guide/guideHandlers'
import { GuideMenu } from '../guide/GuideMenu'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function GuideContents({ root }: BinderProps) {
  const { guideMenuGroup, setGuideMenuGroup, setIsGuideMenuOpen } = root
  const actions = useActions(root, { openGuide })

  return (
    <GuideMenu
      expanded={guideMenuGroup}
      onExpand={setGuideMenuGroup}
      onSelectStep={actions.openGuide}
      onClose={() => setIsGuideMenuOpen(false)}
    />
  )
}
