// Debian's WebKit, on a screen that nobody sees.
import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { Builder, type WebDriver } from 'selenium-webdriver'
import { vi } from 'vitest'
import { freePort } from '@server/freePort'
import { patiently } from './controls'

const programs: ChildProcess[] = []

export async function openWebKit(): Promise<WebDriver> {
  // It looks for a free number, and tells it in stream 3.
  const screen = spawn('Xvfb', ['-displayfd', '3', '-screen', '0', '1600x1200x24'], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
  })
  programs.push(screen)
  const [display] = await once(screen.stdio[3]!, 'data')

  const port = await freePort()
  const env = { ...process.env, DISPLAY: `:${String(display).trim()}` }
  programs.push(spawn('WebKitWebDriver', [`--port=${port}`], { stdio: 'ignore', env }))
  const url = `http://127.0.0.1:${port}`
  await vi.waitFor(() => fetch(`${url}/status`), patiently)
  return new Builder().usingServer(url).forBrowser('MiniBrowser').build()
}

/** The browser ends with its screen, also while it hangs. */
export function closeWebKit(): void {
  for (const program of programs) program.kill()
}
