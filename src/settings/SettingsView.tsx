import { Suspense, useEffect, useState } from 'react'
import { ErrorBoundary } from '@/ui/ErrorBoundary'
import { type GuestPiece, inOneOrder } from '@/ui/guestPiece'
import { Page } from '@/ui/Page'
import { Skeleton } from '@/ui/Skeleton'
import { Tabs } from '@/ui/Tabs'
import { useText } from '@/ui/useText'
import type { SettingsProps } from './settingsPanel'
import { settingsTabs } from './settingsTabs'

/** Time for the panels above the anchor to take their height. */
const scrollDelayMs = 400

interface Props extends SettingsProps {
  startTab?: string | null
  /** The id of an element to scroll to. */
  startKotwica?: string | null
  /** Panels of other subsystems, by the id of their tab. */
  guests: readonly GuestPiece[]
}

/** The keyboard goes on from there too. */
function goToAnchor(id: string): void {
  const anchor = document.getElementById(id)
  if (!anchor) return
  if (anchor.tabIndex < 0) anchor.tabIndex = -1
  anchor.focus({ preventScroll: true })
  anchor.scrollIntoView({ behavior: 'smooth', block: 'center' })
}

export function SettingsView({ startTab, startKotwica, guests, ...settings }: Props) {
  const { t } = useText()
  const [chosenId, setChosenId] = useState(startTab)
  const tabs = settingsTabs(settings, guests)
  const tab = tabs.find(({ id }) => id === chosenId) ?? tabs[0]
  const own = tab.panels.map(({ path, order, Panel }) => ({
    order,
    node: (
      <ErrorBoundary key={path} logAs={`[SettingsView] ${path}`}>
        <Suspense fallback={<Skeleton />}>
          <Panel {...settings} />
        </Suspense>
      </ErrorBoundary>
    ),
  }))

  useEffect(() => {
    if (!startKotwica) return
    const timer = setTimeout(() => goToAnchor(startKotwica), scrollDelayMs)
    return () => clearTimeout(timer)
  }, [startKotwica])

  return (
    <Page narrow title={t('nav.settings')}>
      <Tabs
        label={t('nav.settings')}
        options={tabs.map(({ id, labelKey, icon }) => ({
          value: id,
          label: t(labelKey),
          icon,
          id: `guide-ustawienia-${id}`,
        }))}
        value={tab.id}
        onChange={setChosenId}
      >
        <div className="flex flex-col gap-3">{inOneOrder(own, tab.guests)}</div>
      </Tabs>
    </Page>
  )
}
