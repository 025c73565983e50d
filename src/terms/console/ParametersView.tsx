import { X as XIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { httpLink } from '@/core/texts/links'
import type { ProduktOwu } from '@/core/records/terms'
import { Banner } from '@/ui/Banner'
import { Card } from '@/ui/Card'
import { IconButton } from '@/ui/IconButton'
import { linkDoStronyOwu } from '../reportingRules'
import { type Dane, type EntryPath, isDane, rowsIn } from './parameterEdits'
import { useQuotes } from '@/ui/useText'

interface Props {
  product: ProduktOwu
  dane: Dane
  onRemove: (path: EntryPath) => void
}

const etykietyStatusuZakresu: Record<string, string | undefined> = {
  objete: 'objęte',
  opcja_za_doplata: 'opcja za dopłatą',
  umowa_dodatkowa: 'umowa dodatkowa',
  wylaczone: 'wyłączone',
}

const blockNames = ['zycieZdrowie', 'majatek', 'komunikacja', 'podroz']

/** What was read out of a document may hold anything; only texts and numbers are shown. */
function plain(value: unknown): string {
  return typeof value === 'string' || typeof value === 'number' ? String(value) : ''
}

/** The value between its two texts, or nothing at all. */
function part(before: string, value: unknown, after = ''): string {
  const text = plain(value)
  return text && `${before}${text}${after}`
}

const inOneLine = (...parts: string[]) => parts.filter(Boolean).join(' · ')

const statusOf = (status: unknown) => etykietyStatusuZakresu[plain(status)] ?? plain(status)

export function Parameters({ product, dane, onRemove }: Props) {
  const version = isDane(dane.wersjaOwu) ? dane.wersjaOwu : {}
  const variants = Array.isArray(dane.warianty) ? dane.warianty.map(plain).filter(Boolean) : []
  const common = { address: product.owu_url, onRemove }
  const scopes = rowsIn(dane.zakresy)
  const exclusions = rowsIn(dane.wylaczenia)

  return (
    <>
      <Head
        product={product}
        format="format v2"
        source={[dane.nazwaZDokumentu, version.kod, version.dataOd]}
        resolution={version.uchwala}
        notes={dane.uwagi}
        variants={variants}
      />
      <SekcjaPolOwu fields={dane.wspolne} path={['wspolne']} title="Dane wspólne i likwidacja" {...common} />
      {blockNames.map((name) => {
        const block = dane[name]
        return isDane(block) && <Block key={name} name={name} block={block} {...common} />
      })}
      <Card title={`Zakresy ochrony (${scopes.length})`}>
        {scopes.map((scope, index) => (
          <Entry key={index} entry={scope} path={['zakresy', index]} {...common}>
            {`${plain(scope.kod)} (${statusOf(scope.status)}${part(', ', scope.wariant)}): `}
            {inOneLine(
              plain(scope.swiadczenie),
              part('', scope.procentSumy, '% SU'),
              part('', scope.kwota, ' zł'),
              part('limit ', scope.limit),
              part('karencja ', scope.karencjaDni, ' dni'),
            )}
            <Conditions entry={scope} />
          </Entry>
        ))}
      </Card>
      <Card title={`Wyłączenia (${exclusions.length})`}>
        {exclusions.map((exclusion, index) => (
          <Entry key={index} entry={exclusion} path={['wylaczenia', index]} {...common}>
            {`[${plain(exclusion.kategoria)}] ${plain(exclusion.opis)}`}
          </Entry>
        ))}
      </Card>
    </>
  )
}

/** Of parameters that were read out before the present form. */
export function FlatParameters({ product, dane, onRemove }: Props) {
  const common = { address: product.owu_url, onRemove }
  const lists: [key: string, title: string, line: (entry: Dane) => ReactNode][] = [
    ['kryteria', 'Kryteria wejścia', (entry) => `${plain(entry.kod)}: ${plain(entry.wartosc)}`],
    [
      'zakresy',
      'Zakresy ochrony',
      (entry) => {
        const amounts = [
          part('', entry.procent_sumy, '% SU '),
          part('limit ', entry.limit_kwota, ' zł '),
          part('karencja ', entry.karencja_dni, ' dni'),
        ].join('')
        return (
          <>
            {`${plain(entry.kod)} (${statusOf(entry.status)}): ${plain(entry.swiadczenie)}${amounts && ` · ${amounts}`}`}
            <Conditions entry={entry} />
          </>
        )
      },
    ],
    ['wylaczenia_kluczowe', 'Kluczowe wyłączenia', (entry) => plain(entry.opis)],
  ]

  return (
    <>
      <Head
        product={product}
        source={[dane.nazwa_z_dokumentu, dane.kod_owu, dane.data_obowiazywania]}
        notes={dane.uwagi}
      />
      {lists.map(([key, title, line]) => {
        const entries = rowsIn(dane[key])
        return (
          <Card key={key} title={`${title} (${entries.length})`}>
            {entries.map((entry, index) => (
              <Entry key={index} entry={entry} path={[key, index]} {...common}>
                {line(entry)}
              </Entry>
            ))}
          </Card>
        )
      })}
    </>
  )
}

interface HeadProps {
  product: ProduktOwu
  format?: string
  /** Name, code and first day, as the document says. */
  source: readonly unknown[]
  resolution?: unknown
  notes?: unknown
  variants?: readonly string[]
}

function Head({ product, format, source, resolution, notes, variants = [] }: HeadProps) {
  const [name, code, from] = source.map((value) => plain(value) || '–')
  const address = httpLink(product.owu_url)
  return (
    <Card title={product.name} text={[product.company, product.segment, format].filter(Boolean).join(' · ')}>
      <div className="flex flex-col gap-1">
        <p>{`Z dokumentu: ${name} · kod ${code} · od ${from}${part(' · ', resolution)}`}</p>
        {variants.length > 0 && <p>{`Warianty: ${variants.join(', ')}`}</p>}
        {address && (
          <a className="link self-start" href={address} target="_blank" rel="noreferrer">
            Otwórz OWU
          </a>
        )}
        {plain(notes) && <Banner tone="warning">{plain(notes)}</Banner>}
      </div>
    </Card>
  )
}

interface Shared {
  address: string | undefined
  onRemove: (path: EntryPath) => void
}

function Block({ name, block, ...common }: Shared & { name: string; block: Dane }) {
  const tables = Object.entries(block).filter(([, rows]) => rowsIn(rows).length > 0)
  return (
    <>
      <SekcjaPolOwu fields={block.pola} path={[name, 'pola']} title={`Blok ${name}`} {...common} />
      {tables.map(([table, rows]) => (
        <Card key={table} title={`${table} (${rowsIn(rows).length})`}>
          <div className="max-h-96 overflow-y-auto">
            {rowsIn(rows).map((row, index) => (
              <Entry key={index} entry={row} path={[name, table, index]} pageOnly {...common}>
                {[plain(row.kod), plain(row.nazwa) || plain(row.opis)].filter(Boolean).join(' · ')}
                {part(' ', row.procent, '%')}
                {plain(row.procentOd) && ` ${plain(row.procentOd)}–${plain(row.procentDo)}%`}
                {part(' ', row.procentSumy, '% SU')}
                {part(' ', row.kwota, ' zł')}
                {part(' · karencja ', row.karencjaDni, ' dni')}
                {part(' · przeżycie ', row.okresPrzezyciaDni, ' dni')}
                {part(' [', row.wariant, ']')}
                {plain(row.definicjaSkrot) && <p className="caption">{plain(row.definicjaSkrot)}</p>}
              </Entry>
            ))}
          </div>
        </Card>
      ))}
    </>
  )
}

interface FieldsProps extends Shared {
  fields: unknown
  path: EntryPath
  title: string
}

/** The fields on which the terms say something, and the names of the others. */
export function SekcjaPolOwu({ fields, path, title, ...common }: FieldsProps) {
  const named = Object.entries(isDane(fields) ? fields : {}).filter((pair): pair is [string, Dane] => isDane(pair[1]))
  const filled = named.filter(([, field]) => field.brak !== true)
  const missing = named.filter(([, field]) => field.brak === true).map(([name]) => name)

  return (
    <Card title={`${title} (${filled.length} z ${named.length})`}>
      <div className="flex flex-col gap-3">
        {filled.map(([name, field]) => (
          <section key={name}>
            <h3 className="font-semibold">{name}</h3>
            {rowsIn(field.wpisy).map((entry, index) => (
              <Entry key={index} entry={entry} path={[...path, name, 'wpisy', index]} {...common}>
                {part('[', entry.wariant, '] ')}
                {inOneLine(plain(entry.wartosc), part('', entry.liczba, ` ${plain(entry.jednostka)}`))}
              </Entry>
            ))}
          </section>
        ))}
        {missing.length > 0 && <p className="caption">{`Brak w OWU: ${missing.join(', ')}`}</p>}
      </div>
    </Card>
  )
}

function Conditions({ entry }: { entry: Dane }) {
  return (
    <>
      {plain(entry.warunki) && <p className="caption">{`warunki: ${plain(entry.warunki)}`}</p>}
      {plain(entry.wylaczenia) && <p className="caption">{`wyłączenia: ${plain(entry.wylaczenia)}`}</p>}
    </>
  )
}

interface EntryProps extends Shared {
  entry: Dane
  path: EntryPath
  /** The rows of a table are too many to quote. */
  pageOnly?: boolean
  children: ReactNode
}

function Entry({ entry, path, pageOnly, address, onRemove, children }: EntryProps) {
  const quoted = useQuotes()
  const page = Number(entry.strona) || 0
  const quote = !pageOnly && plain(entry.cytat)
  const link = linkDoStronyOwu(address, page)
  return (
    <div className="flex items-start gap-2 border-b py-2 last:border-b-0">
      <div className="min-w-0 flex-1 wrap-anywhere">
        <div>{children}</div>
        <p className="caption">
          {quote && `${quoted(quote)} `}
          {page > 0 &&
            (link ? (
              <a className="link" href={link} target="_blank" rel="noreferrer">
                str. {page}
              </a>
            ) : (
              `str. ${page}`
            ))}
        </p>
      </div>
      <IconButton
        size="sm"
        variant="danger-quiet"
        icon={XIcon}
        label="Usuń błędną pozycję"
        onClick={() => onRemove(path)}
      />
    </div>
  )
}
