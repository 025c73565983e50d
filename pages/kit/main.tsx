/*
 * Waits for loadAllTexts at module level and only then mounts the kit page, so a rejected load
 * leaves the root element unrendered.
 */
import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { loadAllTexts } from '@/platform/language'
import { KitRoot } from '@/ui/KitRoot'
import { KitPage } from './KitPage'

await loadAllTexts()

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <KitRoot>
      <KitPage />
    </KitRoot>
  </StrictMode>,
)
