import { appVersion } from '@/core/appVersion'
import { isNativeApp } from '@/platform/device'
import { NewVersionBanner } from '../banners/NewVersionBanner'
import { useVersionCheck } from '../banners/useVersionCheck'

export default function NewVersion() {
  // The phone app is updated through its store.
  return <NewVersionBanner version={useVersionCheck(appVersion, !isNativeApp())} />
}
