import { nazwaLubEmail } from '@/core/people/people'
import type { DevBoardTask } from '@/core/records/devBoard'
import { translate } from '@/core/texts/text'
import { type BoardUser, canMoveTask, isBoardManager } from './boardDocument'
import type { Board } from './useBoard'

export interface Member {
  uid: string
  name: string
  isBlocked?: boolean
}

export const taskStatusColumns = [
  { status: 'not_started', labelKey: 'devboard.colNotStarted', tone: 'neutral' },
  { status: 'in_progress', labelKey: 'devboard.colInProgress', tone: 'info' },
  { status: 'done', labelKey: 'devboard.colDone', tone: 'success' },
] as const

const taskCardColors = ['yellow', 'blue', 'green', 'pink'] as const

/** The value so many places from another one; nothing beyond the ends. */
export function steppedTo<T extends string>(order: readonly T[], value: T | undefined, step: number): T | undefined {
  const place = order.findIndex((one) => one === value) + step
  return place >= 0 ? order[place] : undefined
}

function assignment(member: Member | undefined) {
  return {
    assignedToUid: member?.uid ?? null,
    assignedToName: member?.name ?? null,
    owner: member?.name || translate('devboard.teamOwner'),
  }
}

export type TaskActions = ReturnType<typeof taskActions>

export function taskActions(board: Board, user: BoardUser) {
  const change = ({ id }: DevBoardTask, changes: Partial<DevBoardTask>) =>
    board.act(({ tasks }) => ({ tasks: tasks.map((task) => (task.id === id ? { ...task, ...changes } : task)) }))

  function move(task: DevBoardTask, status: DevBoardTask['status'] | undefined) {
    if (status && canMoveTask(user, task)) change(task, { status })
  }

  return {
    isManager: isBoardManager(user),
    mayMove: (task: DevBoardTask) => canMoveTask(user, task),
    move,
    step(task: DevBoardTask, step: 1 | -1) {
      const order = taskStatusColumns.map(({ status }) => status)
      move(task, steppedTo(order, task.status, step))
    },
    write: (task: DevBoardTask, content: string) => change(task, { content }),
    recolor(task: DevBoardTask) {
      const color = steppedTo(taskCardColors, task.color ?? 'yellow', 1) ?? 'yellow'
      change(task, { color })
    },
    assign: (task: DevBoardTask, member: Member | undefined) => change(task, assignment(member)),
    remove: ({ id }: DevBoardTask) => board.act(({ tasks }) => ({ tasks: tasks.filter((task) => task.id !== id) })),
    /** Whoever works alone does it himself. */
    add(epicId: number, content: string, member: Member | undefined, worksAlone: boolean) {
      const assignee = worksAlone ? { uid: user.uid, name: nazwaLubEmail(user) || 'Ja' } : member
      board.act(({ tasks }) => ({
        tasks: [
          ...tasks,
          { id: Date.now(), epicId, status: 'not_started', content, ...assignment(assignee), color: 'yellow' },
        ],
      }))
    },
  }
}
