import { LayoutDashboard, Lock, Plus } from 'lucide-react'
import { appendDictation } from '@/core/ai/dictatedText'
import type { RequestConfirm } from '@/ui/confirmRequest'
import { isRealOfficeId } from '@/core/people/roles'
import { namesAmong } from '@/core/people/people'
import type { DevBoardTask } from '@/core/records/devBoard'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { DictationField } from '@/ui/dictation/DictationField'
import { Dot } from '@/ui/Dot'
import { LoadFailed } from '@/ui/LoadFailed'
import { Loading } from '@/ui/Loading'
import { TextInput } from '@/ui/TextInput'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { boardPathOf, type BoardUser, isBoardManager } from './boardDocument'
import { useChangeDot } from './changeMarks'
import { NotesBoard } from './NotesBoard'
import { TopicRow } from './TopicRow'
import { type Board, useBoard } from './useBoard'
import { useGrips } from './useGrips'
import { steppedTo, taskActions, taskStatusColumns } from './taskActions'

interface Props {
  user: BoardUser
  coworkers: readonly { uid: string; name?: string; email: string; isBlocked?: boolean }[]
  requestConfirm: RequestConfirm
}

/** What a team plans together: topics with their cards, and notes. */
export function DevBoard(props: Props) {
  return <LoadedBoard key={boardPathOf(props.user).join('/')} {...props} />
}

function LoadedBoard(props: Props) {
  const { board, error } = useBoard(props.user)
  if (error) return <LoadFailed className="panel" />
  return board ? <Topics {...props} board={board} /> : <Loading />
}

const statuses = taskStatusColumns.map(({ status }) => status)
const arrowSteps: Record<string, number | undefined> = { ArrowLeft: -1, ArrowRight: 1 }

function Topics({ user, coworkers, requestConfirm, board }: Props & { board: Board }) {
  const { t } = useText()
  const [title, setTitle] = useDraft(null, '', '')
  const hasNews = useChangeDot()
  const isManager = isBoardManager(user)
  const worksAlone = !user.orgId || !isRealOfficeId(user.orgId)
  const nameOf = namesAmong(coworkers)
  const members = worksAlone ? [] : coworkers.map((one) => ({ ...one, name: nameOf(one) || one.uid }))
  const actions = taskActions(board, user)

  const { over, gripOf } = useGrips<DevBoardTask>({
    placeOf: ({ epicId, status }) => `${epicId} ${status}`,
    placeBeside(place, arrow) {
      const [epicId, status] = place.split(' ')
      const next = steppedTo(statuses, status as DevBoardTask['status'], arrowSteps[arrow] ?? 0)
      return next && `${epicId} ${next}`
    },
    // A card stays with its topic.
    onDrop: (task, place) => actions.move(task, place.split(' ')[1] as DevBoardTask['status']),
  })

  function addTopic() {
    if (!title.trim()) return
    const topic = { id: Date.now(), title, desc: t('devboard.editGoalDescPlaceholder') }
    board.act(({ epics }) => ({ epics: [...epics, topic] }))
    setTitle('')
  }

  function deleteTopic(epicId: number) {
    requestConfirm(
      t('devboard.confirmDeleteGeneric'),
      () =>
        board.act(({ epics, tasks }) => ({
          epics: epics.filter(({ id }) => id !== epicId),
          tasks: tasks.filter((task) => task.epicId !== epicId),
        })),
      'danger',
    )
  }

  return (
    <div className="flex flex-col gap-3">
      <Card
        icon={LayoutDashboard}
        title={t('devboard.title')}
        badge={hasNews && <Dot tone="danger" className="animate-pulse" />}
        text={t(isManager ? 'devboard.subtitleManager' : 'devboard.subtitleAgent')}
        actions={
          isManager ? (
            <>
              <DictationField className="w-64" onTekst={(spoken) => setTitle(appendDictation(title, spoken))}>
                <TextInput
                  size="md"
                  aria-label={t('devboard.topicTitlePlaceholder')}
                  placeholder={t('devboard.topicTitlePlaceholder')}
                  value={title}
                  onChange={setTitle}
                  onEnter={addTopic}
                />
              </DictationField>
              <Button variant="primary" icon={Plus} onClick={addTopic}>
                {t('common.add')}
              </Button>
            </>
          ) : (
            <p className="caption flex items-center gap-1.5">
              <Lock size={14} />
              {t('devboard.managerOnlyHint')}
            </p>
          )
        }
      />
      {board.epics.map((epic) => (
        <TopicRow
          key={epic.id}
          epic={epic}
          tasks={board.tasks.filter(({ epicId }) => epicId === epic.id)}
          actions={actions}
          members={members}
          worksAlone={worksAlone}
          gripOf={gripOf}
          dropPlace={over}
          onDescribe={(desc) =>
            board.act(({ epics }) => ({ epics: epics.map((one) => (one.id === epic.id ? { ...one, desc } : one)) }))
          }
          onDelete={() => deleteTopic(epic.id)}
        />
      ))}
      <NotesBoard board={board} user={user} requestConfirm={requestConfirm} />
    </div>
  )
}
