import { ArrowDown, ArrowUp } from 'lucide-react'
import type { Key, ReactNode } from 'react'
import { classes } from './classes'
import { scrollByKeys } from './scrollByKeys'
import { pressableRow } from './pressableRow'
import { Skeleton } from './Skeleton'
import { useText } from './useText'

export interface Column<Row> {
  header: ReactNode
  cell: (row: Row, index: number) => ReactNode
  align?: 'left' | 'center' | 'right'
  width?: number | string
  /** Makes the header a button that hands this to `onSort`. */
  sortKey?: string
  /** Its cell in the closing row of sums. */
  total?: ReactNode
}

export interface TableSort {
  key: string
  descending: boolean
}

interface Props<Row> {
  /** For screen readers. */
  label?: string
  /** A column that is `false` is left out. */
  columns: readonly (Column<Row> | false)[]
  rows: readonly Row[]
  /** Without it rows are told apart by their place. */
  rowKey?: (row: Row) => Key
  onRowClick?: (row: Row) => void
  isSelected?: (row: Row) => boolean
  rowClassName?: (row: Row) => string | false | undefined
  /** How the rows are sorted; sorting them is the caller's. */
  sort?: TableSort
  onSort?: (key: string) => void
  /** A sentence or an `EmptyState`. */
  empty?: ReactNode
  loading?: boolean
  /** Scrolls sideways with the first column fixed, also on phones. Above ten columns it always does. */
  wide?: boolean
  className?: string
}

const mostColumnsThatFit = 10

export function Table<Row>(props: Props<Row>) {
  const { label, rows, rowKey, onRowClick, isSelected, rowClassName, sort, onSort, empty, loading, wide, className } =
    props
  const { t } = useText()
  const columns = props.columns.filter((column) => column !== false)
  const cells = (contentOf: (column: Column<Row>) => ReactNode) =>
    columns.map((column, place) => (
      <td
        key={place}
        data-align={column.align}
        data-label={(typeof column.header === 'string' && column.header) || undefined}
      >
        {contentOf(column)}
      </td>
    ))

  return (
    <div ref={scrollByKeys} className={classes('relative overflow-x-auto', className)}>
      <table
        aria-label={label}
        aria-busy={loading}
        data-layout={wide || columns.length > mostColumnsThatFit ? 'wide' : 'rows'}
        className="data-table"
      >
        <thead>
          <tr>
            {columns.map((column, place) => (
              <HeaderCell key={place} column={column} sort={sort} onSort={onSort} />
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map((row, index) => (
            <tr
              key={rowKey?.(row) ?? index}
              {...pressableRow(onRowClick && (() => onRowClick(row)))}
              data-selected={isSelected?.(row) || undefined}
              className={rowClassName?.(row) || undefined}
            >
              {cells((column) => column.cell(row, index))}
            </tr>
          ))}
        </tbody>
        {rows.length > 0 && columns.some((column) => column.total !== undefined) && (
          <tfoot>
            <tr>{cells((column) => column.total)}</tr>
          </tfoot>
        )}
      </table>
      {rows.length === 0 && (
        <div className="border-t p-4 text-center text-sm text-muted">
          {loading ? <Skeleton lines={4} /> : (empty ?? t('common.noData'))}
        </div>
      )}
    </div>
  )
}

function HeaderCell<Row>({ column, sort, onSort }: { column: Column<Row> } & Pick<Props<Row>, 'sort' | 'onSort'>) {
  const { sortKey, header, align, width } = column
  const order = sort && sort.key === sortKey ? (sort.descending ? 'descending' : 'ascending') : undefined
  const Arrow = order === 'descending' ? ArrowDown : ArrowUp

  return (
    <th scope="col" aria-sort={order} data-align={align} style={{ width }}>
      {sortKey && onSort ? (
        <button
          type="button"
          onClick={() => onSort(sortKey)}
          className={classes(
            'inline-flex h-full items-center gap-1 rounded-sm align-middle hover:text-text',
            align === 'right' && '@2xl/area:flex-row-reverse',
            order && 'text-text',
          )}
        >
          {header}
          <Arrow size={12} className={order ? '' : 'invisible'} />
        </button>
      ) : (
        header
      )}
    </th>
  )
}
