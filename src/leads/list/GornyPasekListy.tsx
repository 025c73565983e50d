import { ArrowUpDown, FunnelX, ListChecks, Plus, SquareKanban } from 'lucide-react'
import { getSoldCategories, type SalesPreferences } from '@/core/policies/policyCategories'
import type { Lead } from '@/core/records/lead'
import type { LeadLabel } from '@/core/records/user'
import type { ChangeView } from '@/core/views'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import { SearchInput } from '@/ui/SearchInput'
import { Select } from '@/ui/Select'
import { useText } from '@/ui/useText'
import { WorkBar } from '@/ui/WorkBar'
import { listAnchors } from '../guideAnchors'
import { AgeFilter } from './AgeFilter'
import { type DataActions, DataMenu, SelectionActions } from './DataMenu'
import { LabelFilter } from './LabelFilter'
import type { ChangeFilters, ListFilters, SortMethod } from './listFilters'
import { PolicyLineFilter } from './PolicyLineFilter'
import { StatusFilterDropdown } from './StatusFilterDropdown'
import { TrashActions } from './TrashActions'
import { ViewModes } from './ViewModes'

interface BarActions extends DataActions {
  changeListFilters: ChangeFilters
  handleViewChange: ChangeView
  restoreSelection: () => Promise<void>
  askToDeleteSelection: () => void
}

interface Props {
  title: string
  isTrash: boolean
  trashLoading: boolean
  filters: ListFilters
  leads: readonly Lead[]
  labels: readonly LeadLabel[]
  rowPreferences: SalesPreferences
  watchesApk: boolean
  selectedCount: number
  /** Also add and import. */
  mayEdit: boolean
  /** Also restore and delete. */
  mayArchive: boolean
  supportRequestCount: number
  actions: BarActions
  onSelectAll: () => void
}

export function GornyPasekListy(props: Props) {
  const { title, isTrash, trashLoading, filters, leads, labels, rowPreferences, watchesApk, selectedCount } = props
  const { mayEdit, mayArchive, supportRequestCount, actions, onSelectAll } = props
  const { viewMode, searchTerm, isDuplicateMode, statusFilter, wiekOd, wiekDo, wiekBezDaty } = filters
  const { t } = useText()
  const change = actions.changeListFilters
  const search = (text: string) => change({ searchTerm: text, isDuplicateMode: isDuplicateMode && text !== '' })
  const reset = () => change({ searchTerm: '', isDuplicateMode: false, statusFilter: [] })
  const categories = getSoldCategories(rowPreferences)
  const hasViews = !isTrash && !isDuplicateMode
  // It narrows the trash and the duplicates too, and must not do so unseen.
  const hasAge = hasViews || Boolean(wiekOd || wiekDo)

  return (
    <WorkBar
      crowded
      title={
        <>
          <span role="presentation" onClick={reset}>
            {title}
          </span>
          {isTrash && trashLoading && <span className="caption ml-3">{t('sek.GornyPasekListy.wczytujeArchiwum')}</span>}
        </>
      }
      views={
        hasAge && (
          <>
            {hasViews && (
              <ViewModes
                viewMode={viewMode}
                watchesApk={watchesApk}
                sellsSeveral={categories.length > 1}
                onChange={change}
              />
            )}
            <AgeFilter {...{ leads, isTrash, wiekOd, wiekDo, wiekBezDaty }} onChange={change} />
          </>
        )
      }
      actions={
        <>
          {!isTrash && (
            <ListActions
              supportRequestCount={supportRequestCount}
              isSupportView={viewMode === 'support'}
              selectedCount={selectedCount}
              mayEdit={mayEdit}
              mayArchive={mayArchive}
              actions={actions}
            />
          )}
        </>
      }
    >
      <Button compact icon={ListChecks} pressed={selectedCount > 0} onClick={onSelectAll}>
        {selectedCount > 0 ? t('app.selectedCount', { count: selectedCount }) : t('app.selectContacts')}
      </Button>
      {!isTrash && <SelectionActions count={selectedCount} mayArchive={mayArchive} actions={actions} />}
      {isTrash && selectedCount > 0 && mayArchive && (
        <TrashActions
          count={selectedCount}
          onRestore={actions.restoreSelection}
          onDelete={actions.askToDeleteSelection}
        />
      )}
      <SearchInput
        className="min-w-24 flex-1"
        placeholder={t('app.searchPlaceholder')}
        value={searchTerm}
        onChange={search}
      />
      {(searchTerm || statusFilter.length > 0) && (
        <IconButton
          icon={FunnelX}
          label={t('app.resetFilters')}
          // On small laptops the buttons of a selection need its room: the list must not move.
          className={selectedCount > 0 ? '@max-6xl/area:hidden' : 'narrow:hidden'}
          onClick={reset}
        />
      )}
      {!isTrash && (
        <>
          <SortChoice sortMethod={filters.sortMethod} onChange={change} />
          <StatusFilterDropdown statusFilter={statusFilter} onChange={change} />
          <LabelFilter labels={labels} labelFilter={filters.labelFilter} onChange={change} />
        </>
      )}
      {hasViews && viewMode === 'with_policy' && categories.length > 1 && (
        <PolicyLineFilter categories={categories} filter={filters.policyLineFilter} onChange={change} />
      )}
      {isDuplicateMode && searchTerm && (
        <Banner
          tone="warning"
          className="w-full"
          action={
            <Button size="sm" onClick={() => search('')}>
              {t('sek.GornyPasekListy.zakoncz')}
            </Button>
          }
        >
          {t('sek.GornyPasekListy.trybSzukaniaDuplikatowPrzeszukujeAktywny')}
        </Banner>
      )}
    </WorkBar>
  )
}

type ListActionsProps = Pick<Props, 'supportRequestCount' | 'selectedCount' | 'mayEdit' | 'mayArchive' | 'actions'> & {
  isSupportView: boolean
}

function ListActions(props: ListActionsProps) {
  const { supportRequestCount, isSupportView, selectedCount, mayEdit, mayArchive, actions } = props
  const { t } = useText()
  return (
    <>
      {supportRequestCount > 0 && (
        <Button
          variant="danger-quiet"
          className="tight:px-1.5"
          pressed={isSupportView}
          onClick={() => actions.changeListFilters({ viewMode: 'support' })}
        >
          {`${t('app.supportTabLabel')} (${supportRequestCount})`}
        </Button>
      )}
      <DataMenu
        count={selectedCount}
        mayImport={mayEdit}
        mayArchive={mayArchive}
        isCrowded={supportRequestCount > 0}
        actions={actions}
      />
      <IconButton
        variant="secondary"
        icon={SquareKanban}
        label={t('nav.kanban')}
        onClick={() => actions.handleViewChange('kanban')}
      />
      {mayEdit && (
        <Button
          id={listAnchors.newLead}
          variant="primary"
          compact
          icon={Plus}
          onClick={() => actions.handleViewChange('add_lead')}
        >
          {t('app.newClient')}
        </Button>
      )}
    </>
  )
}

const sortChoices: [SortMethod, labelKey: string][] = [
  ['date_created', 'sek.GornyPasekListy.dataNajnowsze'],
  ['next_meeting', 'sek.GornyPasekListy.pilneZadania'],
  ['last_contact', 'sek.GornyPasekListy.ostatniKontakt'],
  ['alphabetical', 'sek.GornyPasekListy.alfabetAZ'],
]

function SortChoice({ sortMethod, onChange }: { sortMethod: SortMethod; onChange: ChangeFilters }) {
  const { t } = useText()
  return (
    <Select
      label={t('sek.GornyPasekListy.kolejnosc')}
      size="md"
      compact
      icon={ArrowUpDown}
      className="w-52"
      options={sortChoices.map(([value, labelKey]) => ({ value, label: t(labelKey) }))}
      value={sortMethod}
      onChange={(method) => onChange({ sortMethod: method })}
    />
  )
}
