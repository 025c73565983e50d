import { StrictMode, Suspense } from 'react'
import { createRoot } from 'react-dom/client'
import { appVersion } from '@/core/appVersion'
import { writeStored } from '@/platform/deviceStore'
import { startLanguage } from '@/platform/language'
import { nativeStartup } from '@/platform/native/nativeStartup'
import { readPageSettings } from '@/platform/pageSettings'
import { KitRoot } from '@/ui/KitRoot'
import { App, startLoading } from './App'
import { LoadingFallback } from './LoadingFallback'

/** Some web views have no notifications; code that asks for them must go on working there. As on phones, none shows. */
class SilentNotification {
  static permission = 'granted'
  static requestPermission = async () => 'granted'
  constructor() {
    throw new TypeError('Illegal constructor')
  }
}

function start() {
  document.title = 'KELVO Darorazorare'
  writeStored('app_version', appVersion)
  if (!('Notification' in window)) Object.assign(window, { Notification: SilentNotification })

  createRoot(document.getElementById('root')!).render(
    <StrictMode>
      <KitRoot>
        <Suspense fallback={<LoadingFallback />}>
          <App />
        </Suspense>
      </KitRoot>
    </StrictMode>,
  )
  void nativeStartup()
}

readPageSettings()
startLoading()
void startLanguage().then(start)
