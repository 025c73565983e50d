/*
 * Shows the owner's console as tabs, one section at a time. The list of tabs comes from
 * `consoleSections`, and the content of a tab is its entry in `ownSections` joined with the guest
 * pieces placed under the same id. The chosen id is the only state kept here and decides both.
 * Props other than the guests and the two callbacks are passed on whole to the own section.
 */
import { ArrowLeft, ShieldCheck } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { Button } from '@/ui/Button'
import { ErrorBoundary } from '@/ui/ErrorBoundary'
import { type GuestPiece, inOneOrder } from '@/ui/guestPiece'
import { Page } from '@/ui/Page'
import { Tabs } from '@/ui/Tabs'
import { useText } from '@/ui/useText'
import { BackupSection } from './console/BackupSection'
import { CareSection } from './console/CareSection'
import type { ConsoleProps } from './console/consoleProps'
import { consoleSections } from './console/consoleSections'
import { JournalSection } from './console/JournalSection'
import { MessagesSection, ReachNotices } from './console/MessagesSection'
import { MoneySection } from './console/MoneySection'
import { NewsSection } from './console/NewsSection'
import { OfficesSection } from './console/OfficesSection'
import { UsersSection } from './console/UsersSection'

interface Props extends ConsoleProps {
  /** Sections of other subsystems, by the id of the section. */
  guests: readonly GuestPiece[]
  onExit: () => void
  onOpenPanel: () => void
}

/**
 * The keys have to match the ids in `consoleSections`. An id without an entry here still gets a
 * tab if a guest is placed there; with neither, it gets none.
 */
const ownSections: Record<string, (props: ConsoleProps) => ReactNode> = {
  users: (props) => <UsersSection {...props} />,
  offices: (props) => <OfficesSection {...props} />,
  journal: (props) => <JournalSection {...props} />,
  news: (props) => <NewsSection {...props} />,
  money: (props) => <MoneySection {...props} />,
  messages: () => <MessagesSection />,
  backup: (props) => <BackupSection {...props} />,
  care: (props) => <CareSection {...props} />,
}

/** The product owner's console. */
export function SuperAdminDashboard({ guests, onExit, onOpenPanel, ...shared }: Props) {
  const { t } = useText()
  const sections = consoleSections.filter(({ id }) => ownSections[id] || guests.some(({ place }) => place === id))
  const [chosen, setChosen] = useState('users')
  // Undefined for a section made of guests alone, which then starts from an empty list of own
  // pieces.
  const own = ownSections[chosen]?.(shared)
  const pieces = inOneOrder(
    own ? [{ order: 0, node: own }] : [],
    guests.filter(({ place }) => place === chosen),
  )

  // Each piece has its own error boundary, so one that fails to render leaves its neighbours
  // standing. The section id in the key makes React mount a new boundary on a change of tab, so a
  // caught error does not carry over.
  return (
    <Page
      title={t('nav.console')}
      leading={<ShieldCheck className="text-accent-text" />}
      actions={
        <>
          <Button onClick={onOpenPanel}>{t('sek.SuperAdminDashboard.panelAdministratora')}</Button>
          <Button icon={ArrowLeft} onClick={onExit}>
            {t('sek.SuperAdminDashboard.wrocDoAplikacji')}
          </Button>
        </>
      }
    >
      <ReachNotices />
      <Tabs
        label={t('nav.console')}
        options={sections.map(({ id, labelKey }) => ({ value: id, label: t(labelKey) }))}
        value={chosen}
        onChange={setChosen}
      >
        <div className="flex flex-col gap-3">
          {pieces.map((piece, index) => (
            <ErrorBoundary key={`${chosen}-${index}`} logAs={`[SuperAdminDashboard] ${chosen}`}>
              {piece}
            </ErrorBoundary>
          ))}
        </div>
      </Tabs>
    </Page>
  )
}
