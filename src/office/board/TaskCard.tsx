/*
 * Draws one task as a card that can be stepped between statuses, and lets managers edit, assign,
 * recolour and delete it. The card changes nothing itself: it calls `actions` and keeps only which
 * of its modes is open. Two separate rights shape it: `grip` decides whether it can be moved,
 * `actions.isManager` whether it has a menu. Editing replaces the whole card, while assigning
 * replaces just its bottom row.
 */
import { ChevronLeft, ChevronRight, Lock, Palette, Pencil, Trash2, UserPlus } from 'lucide-react'
import { type ComponentProps, useState } from 'react'
import { peopleToChoose } from '@/core/people/people'
import type { DevBoardTask } from '@/core/records/devBoard'
import { classes } from '@/ui/classes'
import { ExpandableText } from '@/ui/ExpandableText'
import { IconButton } from '@/ui/IconButton'
import { Menu } from '@/ui/Menu'
import { Select } from '@/ui/Select'
import { useText } from '@/ui/useText'
import { edgeOf } from './edgeOf'
import type { Member, TaskActions } from './taskActions'
import { TextEditor } from './TextEditor'

/**
 * Listing the colours as a `Record` makes the type checker demand an edge for each colour a task
 * may have.
 */
const cardEdges: Record<NonNullable<DevBoardTask['color']>, string> = {
  yellow: 'var(--color-warning)',
  blue: 'var(--color-info)',
  green: 'var(--color-success)',
  pink: 'var(--color-danger)',
}

interface Props {
  task: DevBoardTask
  actions: TaskActions
  /**
   * May be empty, in which case the menu has no entry for assigning.
   */
  members: readonly Member[]
  /** What lifts and drops the card, for whoever may move it. */
  grip?: ComponentProps<'article'>
}

/**
 * Without a `grip` the card is faded, shows a lock and has no step buttons, so whoever renders it
 * decides on the right to move by passing one or not.
 */
export function TaskCard({ task, actions, members, grip }: Props) {
  const { t } = useText()
  const [isEditing, setEditing] = useState(false)
  const [isAssigning, setAssigning] = useState(false)
  const { isManager } = actions
  // A task without a colour gets the yellow edge.
  const style = edgeOf(cardEdges[task.color ?? 'yellow'])

  // Returns only after the hooks above have run, as React requires. The editing card does not take
  // the grip, so it cannot be dragged while its text is being changed.
  if (isEditing) {
    return (
      <article style={style} className="panel flex flex-col gap-2 p-2.5 pl-3.5">
        <TextEditor
          label={t('devboard.taskDescPlaceholder')}
          text={task.content}
          onSave={(text) => {
            // Hands over the text and then returns to the normal card. There is no wait for the
            // result of the write.
            actions.write(task, text)
            setEditing(false)
          }}
        />
      </article>
    )
  }

  return (
    <article
      {...grip}
      aria-label={task.content}
      style={style}
      className={classes(
        'panel flex flex-col gap-1.5 p-2.5 pl-3.5',
        grip ? 'cursor-grab touch:select-none' : 'opacity-60',
        grip?.className,
      )}
    >
      <ExpandableText
        text={task.content}
        lines={6}
        moreLabel={t('devboard.expand')}
        lessLabel={t('devboard.collapse')}
      />
      {isAssigning ? (
        <Select
          size="sm"
          label={t('devboard.assign')}
          options={[
            { value: '', label: t('devboard.unassignedTeamOptionLong') },
            ...peopleToChoose(members, ({ uid }) => uid === task.assignedToUid).map(({ uid, name }) => ({
              value: uid,
              label: name,
            })),
          ]}
          value={task.assignedToUid ?? ''}
          onChange={(uid) => {
            // The empty option matches no member, so `find` gives undefined and the task is passed
            // on without an assignee. The same happens for a uid that is not among `members`.
            actions.assign(
              task,
              members.find((member) => member.uid === uid),
            )
            // Any pick closes the select and brings back the row with the name and buttons.
            setAssigning(false)
          }}
        />
      ) : (
        <div className="flex items-center gap-1">
          <span className="caption flex min-w-0 flex-1 items-center gap-1">
            {!grip && <Lock size={12} />}
            <span className="truncate">{task.assignedToName || task.owner || t('devboard.wholeTeam')}</span>
          </span>
          {grip && task.status !== 'not_started' && (
            <IconButton
              size="sm"
              label={t('devboard.back')}
              icon={ChevronLeft}
              onClick={() => actions.step(task, -1)}
            />
          )}
          {grip && task.status !== 'done' && (
            <IconButton
              size="sm"
              label={t('devboard.forward')}
              icon={ChevronRight}
              onClick={() => actions.step(task, 1)}
            />
          )}
          {isManager && (
            <Menu
              items={[
                { label: t('devboard.edit'), icon: Pencil, onSelect: () => setEditing(true) },
                members.length > 0 && {
                  label: t('devboard.assign'),
                  icon: UserPlus,
                  // Only swaps the bottom row for the select; nothing is assigned until a person
                  // is picked there.
                  onSelect: () => setAssigning(true),
                },
                { label: t('devboard.color'), icon: Palette, onSelect: () => actions.recolor(task) },
                { label: t('common.delete'), icon: Trash2, danger: true, onSelect: () => actions.remove(task) },
              ]}
            />
          )}
        </div>
      )}
    </article>
  )
}
