/*
 * Lays out `toolGroups` as buttons, either as a column with names and key hints or as a single
 * strip of icons. The pressed button follows from the `tool` prop, and a click goes to `setTool`
 * on the editor, so nothing is remembered here. Both layouts share the same buttons and differ in
 * classes and in what stands beside the icon.
 */
import { Fragment } from 'react'
import { classes } from '@/ui/classes'
import { scrollStrip } from '@/ui/scrollStrip'
import { useText } from '@/ui/useText'
import { setTool } from '../editing/selection'
import type { BoardEditor } from '../model/boardEditor'
import type { Tool } from '../model/presets'
import { toolGroups } from './tools'

interface Props {
  editor: BoardEditor
  tool: Tool
  /** One row of icons, for where there is little room. */
  inOneRow?: boolean
}

/**
 * The strip leaves out the written name, so `title` and `aria-label` carry it there. In the column
 * a key hint appears for ids of one letter: 'v' shows V, while 'laser' shows none. Dividers stand
 * before each group but the first, and a group must not be empty, since its first id is the React
 * key.
 */
export function ToolButtons({ editor, tool, inOneRow }: Props) {
  // Called without a prefix because `labelKey` already holds the whole key, such as
  // 'diagramEditor.toolRect'.
  const { t } = useText()
  return (
    <div
      ref={inOneRow ? scrollStrip : undefined}
      role="group"
      aria-label={t('diagramEditor.tools')}
      className={inOneRow ? 'strip flex-none gap-1 border-b px-2 py-1' : 'flex flex-col gap-px'}
    >
      {toolGroups.map((group, place) => (
        <Fragment key={group[0].id}>
          {place > 0 && <div className={inOneRow ? 'my-1.5 flex-none border-l' : 'my-1 border-t'} />}
          {group.map(({ id, labelKey, icon: Picture }) => {
            const label = t(labelKey)
            return (
              <button
                key={id}
                type="button"
                title={`${label} (${id.toUpperCase()})`}
                aria-label={label}
                aria-pressed={id === tool}
                onClick={() => setTool(editor, id)}
                className={classes(
                  'flex h-7.5 flex-none items-center gap-2 rounded-md px-2 text-sm text-soft transition-colors touch:h-11',
                  '-outline-offset-2 hover:bg-fill-strong aria-pressed:bg-accent-soft aria-pressed:text-accent-text',
                  inOneRow && 'w-9 justify-center px-0 touch:w-11',
                )}
              >
                <Picture size={16} />
                {!inOneRow && (
                  <>
                    <span className="flex-1 text-left">{label}</span>
                    {/* Drawn by the style sheet, since it is no part of the button's name. */}
                    {id.length === 1 && (
                      <kbd data-key={id.toUpperCase()} className="caption font-sans after:content-[attr(data-key)]" />
                    )}
                  </>
                )}
              </button>
            )
          })}
        </Fragment>
      ))}
    </div>
  )
}
