// Loads before sign-in, so it imports as little as it can.
import { nativePlatform } from '../device'
import { installBackButtonHandler } from './appLifecycle'
import { askPlugin, shellPlugin } from './shell'

interface StatusBarPlugin {
  setOverlaysWebView(options: { overlay: boolean }): Promise<void>
  setStyle(options: { style: 'DARK' | 'LIGHT' }): Promise<void>
  setBackgroundColor(options: { color: string }): Promise<void>
}

const FIXED_VIEWPORT = 'width=device-width, initial-scale=1.0, maximum-scale=1.0, user-scalable=no'

/** Called once, right after the first render. Never fails. */
export async function nativeStartup(): Promise<void> {
  // Fixes the scale on iOS alone, so the page does not zoom there; other platforms keep the
  // viewport of the page.
  if (nativePlatform() === 'ios')
    document.querySelector('meta[name="viewport"]')?.setAttribute('content', FIXED_VIEWPORT)
  // The three do not depend on each other, so a slow plugin does not hold up the start of the
  // others.
  await Promise.all([hideNativeSplash(), styleNativeStatusBar(), installBackButtonHandler()])
}

function hideNativeSplash(): Promise<void> {
  return askPlugin(shellPlugin<{ hide(): Promise<void> }>('SplashScreen'), (splash) => splash.hide())
}

function styleNativeStatusBar(): Promise<void> {
  return askPlugin(shellPlugin<StatusBarPlugin>('StatusBar'), async (bar) => {
    await bar.setOverlaysWebView({ overlay: false })
    // For this plugin DARK means light text on a dark background, which fits the colour set next.
    await bar.setStyle({ style: 'DARK' })
    await bar.setBackgroundColor({ color: '#0f172a' })
  })
}
