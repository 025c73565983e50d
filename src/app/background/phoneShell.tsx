import { usePhoneSync } from '../native/usePhoneSync'
import { useWidgetFeed } from '../native/useWidgetFeed'
import { useWidgets } from '../native/useWidgets'
import type { BinderProps } from '../root'

export default function PhoneShell({ root }: BinderProps) {
  useWidgets(root)
  useWidgetFeed(root)
  usePhoneSync(root.phoneBookLeads, root.leadsLoaded)
  return null
}
