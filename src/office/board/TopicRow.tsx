/*
 * Shows one topic with its description and its tasks, sorted into a column per status. Managers
 * can change the description, delete the topic and write a new card in a draft that stays local
 * until it is saved. Tasks are changed through `actions`, which is handed on to each `TaskCard`,
 * and the topic itself through `onDescribe` and `onDelete`. The row also joins in dragging: it
 * names its columns as drop places and gives grips to the cards the user may move.
 */
import { Pencil, Trash2 } from 'lucide-react'
import { type ComponentProps, useState } from 'react'
import { appendDictation } from '@/core/ai/dictatedText'
import { peopleToChoose } from '@/core/people/people'
import type { DevBoardEpic, DevBoardTask } from '@/core/records/devBoard'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { Count } from '@/ui/Count'
import { DictationField } from '@/ui/dictation/DictationField'
import { Dot } from '@/ui/Dot'
import { IconButton } from '@/ui/IconButton'
import { Select } from '@/ui/Select'
import { Textarea } from '@/ui/Textarea'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { TaskCard } from './TaskCard'
import { type Member, type TaskActions, taskStatusColumns } from './taskActions'
import { TextEditor } from './TextEditor'

interface Props {
  epic: DevBoardEpic
  /**
   * Must already be narrowed to this topic: the row sorts them by status but does not check which
   * topic they belong to.
   */
  tasks: readonly DevBoardTask[]
  actions: TaskActions
  /** Of the office. Whoever works alone has none. */
  members: readonly Member[]
  /**
   * Hides the choice of a person for a new card and is passed on to `actions.add`.
   */
  worksAlone: boolean
  /**
   * Gets the new description as typed, without trimming.
   */
  onDescribe: (desc: string) => void
  onDelete: () => void
  /**
   * Asked only for tasks that `actions.mayMove` allows. The others get no grip, which `TaskCard`
   * shows as a locked card.
   */
  gripOf: (task: DevBoardTask) => ComponentProps<'article'>
  /** Where a lifted card would land. */
  dropPlace: string | null | undefined
}

/** A topic with its cards in three columns. */
export function TopicRow({
  epic,
  tasks,
  actions,
  members,
  worksAlone,
  onDescribe,
  onDelete,
  gripOf,
  dropPlace,
}: Props) {
  const { t } = useText()
  const [isDescribing, setDescribing] = useState(false)
  // Null means that no new card is being written; an object, even with empty text, keeps the form
  // open. `mayGo` is true for null or blank text and false once something is written: "  " may go,
  // "call" may not.
  const [card, setCard] = useDraft<{ text: string; uid: string } | null>(null, '', null, {
    mayGo: (card) => !card?.text.trim(),
  })

  // Blank text is ignored and the form stays open. Otherwise the text goes on untrimmed, spaces
  // included.
  function addCard() {
    if (!card?.text.trim()) return
    // A uid of '' stands for no chosen person and matches no member, so `actions.add` gets
    // undefined.
    const member = members.find(({ uid }) => uid === card.uid)
    actions.add(epic.id, card.text, member, worksAlone)
    // Closes the form and drops the draft, which brings back the button for adding a card.
    setCard(null)
  }

  return (
    <section aria-label={epic.title} className="panel grid overflow-clip wide:grid-cols-[minmax(11rem,1fr)_3fr]">
      <div className="flex flex-col gap-2 p-4 narrow:p-3">
        <div className="flex items-start gap-1">
          <h3 className="min-w-0 flex-1 font-semibold wrap-anywhere">{epic.title}</h3>
          {actions.isManager && (
            <>
              <IconButton size="sm" label={t('devboard.editGoal')} icon={Pencil} onClick={() => setDescribing(true)} />
              <IconButton size="sm" label={t('common.delete')} icon={Trash2} onClick={onDelete} />
            </>
          )}
        </div>
        {isDescribing ? (
          <TextEditor
            label={t('devboard.editGoal')}
            text={epic.desc}
            onSave={(desc) => {
              // The description is handed over before the editor closes; the paragraph then shows
              // `epic.desc` again, as the parent supplies it.
              onDescribe(desc)
              setDescribing(false)
            }}
          />
        ) : (
          <p className="text-sm wrap-anywhere whitespace-pre-wrap text-muted">{epic.desc}</p>
        )}
        {actions.isManager && !card && (
          <Button className="self-start" onClick={() => setCard({ text: '', uid: '' })}>
            {t('devboard.addCardBtn')}
          </Button>
        )}
        {card && (
          <>
            <DictationField onTekst={(spoken) => setCard({ ...card, text: appendDictation(card.text, spoken) })}>
              <Textarea
                autoFocus
                autoGrow
                aria-label={t('devboard.taskDescPlaceholder')}
                placeholder={t('devboard.taskDescPlaceholder')}
                value={card.text}
                onChange={(text) => setCard({ ...card, text })}
              />
            </DictationField>
            {!worksAlone && (
              <Select
                size="md"
                label={t('devboard.assign')}
                options={[
                  { value: '', label: t('devboard.unassignedTeamOption') },
                  ...peopleToChoose(members).map(({ uid, name }) => ({ value: uid, label: name })),
                ]}
                value={card.uid}
                onChange={(uid) => setCard({ ...card, uid })}
              />
            )}
            <div className="flex justify-end gap-2">
              <Button variant="ghost" onClick={() => setCard(null)}>
                {t('common.cancel')}
              </Button>
              <Button variant="primary" onClick={addCard}>
                {t('common.save')}
              </Button>
            </div>
          </>
        )}
      </div>
      <div className="grid grid-cols-3 gap-2 bg-canvas/60 p-2 narrow:grid-cols-1">
        {taskStatusColumns.map(({ status, labelKey, tone }) => {
          // Keeps the order that `tasks` came in. A task appears only if its status is one of the
          // columns.
          const cards = tasks.filter((task) => task.status === status)
          // Topic and status together, because the same statuses occur in each topic: the `done`
          // column of topic 1 is "1 done", of topic 2 "2 done". `dropPlace` has to be written in
          // exactly this form for the column to light up.
          const place = `${epic.id} ${status}`
          return (
            <div
              key={status}
              data-drop={place}
              className={classes(
                'flex min-h-20 flex-col gap-2 rounded-md p-1.5',
                dropPlace === place && 'bg-accent-soft',
              )}
            >
              <h4 className="caption flex items-center gap-1.5">
                <Dot tone={tone} />
                {t(labelKey)}
                <Count value={cards.length} />
              </h4>
              {cards.map((task) => (
                <TaskCard
                  key={task.id}
                  task={task}
                  actions={actions}
                  members={members}
                  grip={actions.mayMove(task) ? gripOf(task) : undefined}
                />
              ))}
            </div>
          )
        })}
      </div>
    </section>
  )
}
