import { applyPublicSettings, type PublicSettings } from '@/core/settings'

/** Takes over the settings that the server wrote into the page. Every page's script calls this first. */
export function readPageSettings(): void {
  const block = document.getElementById('kelvo-settings')?.textContent
  if (block) applyPublicSettings(JSON.parse(block) as PublicSettings)
}
