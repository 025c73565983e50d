/*
 * Lists the journal entries of a structure's offices and narrows them by office and by search
 * text. Entries come from the journal hook, which also names the offices that could not be read,
 * so the others still show beneath a warning. Both filters work on entries already loaded; only
 * the refresh button here asks for them again. The list is then drawn in portions.
 */
import { RefreshCw, ScrollText } from 'lucide-react'
import { useState } from 'react'
import { searched, searchTest } from '@/ui/nameSearch'
import { formatDateTime } from '@/core/time/formatDates'
import { db } from '@/platform/database'
import type { WynikiStruktury } from '@/reports/structure/useWynikiStruktury'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { classes } from '@/ui/classes'
import { InPortions } from '@/ui/InPortions'
import { Loading } from '@/ui/Loading'
import { SearchInput } from '@/ui/SearchInput'
import { Select } from '@/ui/Select'
import { useText } from '@/ui/useText'
import { limitDziennikaDostepu, useStructureJournal } from './useStructureJournal'

/**
 * Only the display is cut. The search runs over the whole text, so an entry can match by words
 * that are not visible.
 */
const longestText = 400
/**
 * The keys are the entry types. An ordinary entry gets no class and keeps the colour of its
 * surroundings.
 */
const levelTones = { critical: 'font-semibold text-danger-text', warning: 'text-warning-text', info: '' }

/** What happened in the offices of the structure, for reading only. */
export function DziennikStruktury({ S }: { S: Pick<WynikiStruktury, 'listaBiur' | 'nazwaBiura'> }) {
  const { t } = useText('strukturaDyrektor')
  const { entries, failed, isLoading, reload } = useStructureJournal(db, S.listaBiur)
  // The empty text stands for all offices and is also the value of the first option in the list.
  const [orgId, setOrgId] = useState('')
  const [search, setSearch] = useState('')
  const isFound = searchTest(search)
  // An entry must pass both filters. The search covers details, action and user but not the
  // office's name, for which there is the selection.
  const shown = entries.filter(
    (entry) => (!orgId || entry.orgId === orgId) && isFound(searched([entry.details, entry.action, entry.user])),
  )

  // The loading text shows only while there is nothing yet, so a refresh leaves the old entries in
  // view. The empty notice needs at least one office that was read: with three offices and three
  // failures the warning stands alone, since nothing is known about their journals.
  return (
    <Card icon={ScrollText} title={t('sekcjaDziennik')} text={t('dziennikOpis', { n: limitDziennikaDostepu })}>
      <div className="mb-3 flex flex-wrap gap-2">
        <SearchInput
          className="min-w-0 flex-1 basis-60"
          placeholder={t('dziennikSzukaj')}
          value={search}
          onChange={setSearch}
        />
        <Select
          size="md"
          className="w-56 narrow:w-full"
          label={t('kolBiuro')}
          options={[
            { value: '', label: t('wszystkieBiura') },
            ...S.listaBiur.map((id) => ({ value: id, label: S.nazwaBiura(id) })),
          ]}
          value={orgId}
          onChange={setOrgId}
        />
        <Button icon={RefreshCw} busy={isLoading} onClick={reload}>
          {t('odswiez')}
        </Button>
      </div>
      {failed.length > 0 && (
        <Banner tone="warning">{t('dziennikBlad', { biura: failed.map(S.nazwaBiura).join(', ') })}</Banner>
      )}
      {isLoading && entries.length === 0 && <Loading text={t('dziennikWczytuje')} />}
      {!isLoading && shown.length === 0 && failed.length < S.listaBiur.length && (
        <p className="py-4 text-center text-sm text-muted">{t('dziennikPusto')}</p>
      )}
      <ul className="divide-y">
        <InPortions items={shown} portion={limitDziennikaDostepu}>
          {(entry) => (
            <li key={entry.id} className="flex gap-x-4 gap-y-0.5 py-2 narrow:flex-col">
              <span className="caption num w-32 flex-none">{entry.ms ? formatDateTime(entry.ms) : '—'}</span>
              <span className="caption w-44 flex-none">{S.nazwaBiura(entry.orgId ?? '')}</span>
              <span className="min-w-0 flex-1 wrap-anywhere">
                <span className={classes('block', levelTones[entry.type])}>
                  {(entry.details || entry.action || '').slice(0, longestText)}
                </span>
                <span className="caption">{[entry.user, entry.action].filter(Boolean).join(' · ')}</span>
              </span>
            </li>
          )}
        </InPortions>
      </ul>
    </Card>
  )
}
