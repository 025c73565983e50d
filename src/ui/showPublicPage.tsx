import { type ReactNode, StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { loadAllTexts } from '@/platform/language'
import { readPageSettings } from '@/platform/pageSettings'
import { KitRoot } from './KitRoot'

/** Starts a page of `pages/`. `draw` runs once, when settings and texts are there, so it may also start a request. */
export async function showPublicPage(draw: () => ReactNode): Promise<void> {
  readPageSettings()
  await loadAllTexts()
  createRoot(document.getElementById('root')!).render(
    <StrictMode>
      <KitRoot>{draw()}</KitRoot>
    </StrictMode>,
  )
}
