import { type Browser, type BrowserContextOptions, chromium } from 'playwright-core'

/** Keeps Chromium from calling home, which only waits on a machine without a network. */
const quiet = [
  '--disable-gpu',
  '--disable-quic',
  '--no-first-run',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
]

export function launchBrowser(more: readonly string[] = []): Promise<Browser> {
  return chromium.launch({ executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium', args: [...quiet, ...more] })
}

const inPoland = { locale: 'pl-PL', timezoneId: 'Europe/Warsaw' }

export const desktop: BrowserContextOptions = { ...inPoland, viewport: { width: 1440, height: 900 } }
export const phone: BrowserContextOptions = {
  ...inPoland,
  viewport: { width: 390, height: 844 },
  hasTouch: true,
  isMobile: true,
}
