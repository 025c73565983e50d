import { Suspense, useEffect, useState } from 'react'
import { ErrorBoundary } from '@/ui/ErrorBoundary'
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
}

export function SettingsView({ startTab, startKotwica, ...settings }: Props) {
  const { t } = useText()
  const [chosenId, setChosenId] = useState(startTab)
  const tabs = settingsTabs(settings)
  const tab = tabs.find(({ id }) => id === chosenId) ?? tabs[0]

  useEffect(() => {
    if (!startKotwica) return
    const scroll = () => document.getElementById(startKotwica)?.scrollIntoView({ behavior: 'smooth', block: 'center' })
    const timer = setTimeout(scroll, scrollDelayMs)
    return () => clearTimeout(timer)
  }, [startKotwica])

  return (
    <Page narrow title={t('nav.settings')}>
      <Tabs
        label={t('nav.settings')}
        options={tabs.map(({ id, labelKey, icon }) => ({ value: id, label: t(labelKey), icon }))}
        value={tab.id}
        onChange={setChosenId}
      >
        <div className="flex flex-col gap-3">
          {tab.panels.map(({ id, Panel }) => (
            <ErrorBoundary key={id} logAs={`[SettingsView] ${id}`}>
              <Suspense fallback={<Skeleton />}>
                <Panel {...settings} />
              </Suspense>
            </ErrorBoundary>
          ))}
        </div>
      </Tabs>
    </Page>
  )
}
