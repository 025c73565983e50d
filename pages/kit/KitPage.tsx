// Every control in every state, for developers. The Polish words in the sections are samples, not interface texts.
import { Moon } from 'lucide-react'
import { type ComponentType, useState } from 'react'
import { IconButton } from '@/ui/IconButton'
import { LanguageSwitcher } from '@/ui/LanguageSwitcher'
import { Page } from '@/ui/Page'
import { PageSection } from '@/ui/PageSection'

/**
 * The glob is resolved at build time, so a new file in the folder appears on the page without
 * being registered. Cutting off both ends turns './sections/Buttons.tsx' into 'Buttons'.
 */
const sections = Object.entries(
  import.meta.glob<ComponentType>('./sections/*.tsx', { eager: true, import: 'default' }),
).map(([file, Samples]) => ({ name: file.slice('./sections/'.length, -'.tsx'.length), Samples }))

/**
 * Each section's file name is its React key, its title and its `id`, which is what the links at
 * the top jump to. Renaming a file therefore changes its anchor too.
 */
export function KitPage() {
  const [dark, setDark] = useState(false)

  function switchTheme() {
    // `toggle` returns whether the class is now present, so the button's state is taken from the
    // document and not worked out separately.
    setDark(document.documentElement.classList.toggle('dark'))
  }

  return (
    <main>
      <Page
        title="KELVO kit"
        text="Every control in every state. Their properties: docs/kit.md."
        actions={
          <>
            <LanguageSwitcher variant="compact" />
            <IconButton label="Dark theme" icon={Moon} pressed={dark} onClick={switchTheme} />
          </>
        }
      >
        <nav className="flex flex-wrap gap-x-4 gap-y-1 text-sm">
          {sections.map(({ name }) => (
            <a key={name} href={`#${name}`} className="link">
              {name}
            </a>
          ))}
        </nav>
        {sections.map(({ name, Samples }) => (
          <PageSection key={name} id={name} title={name}>
            <Samples />
          </PageSection>
        ))}
      </Page>
    </main>
  )
}
