// A team's board: topics with their task cards, and notes.
export interface DevBoardEpic {
  /** The time of its creation in milliseconds. */
  id: number
  title: string
  desc: string
}

export interface DevBoardTask {
  id: number
  epicId: number
  status: 'not_started' | 'in_progress' | 'done'
  content: string
  owner: string
  assignedToUid?: string | null
  assignedToName?: string | null
  color?: 'yellow' | 'blue' | 'green' | 'pink'
}

export interface DevBoardNoteItem {
  id: string
  text: string
  done: boolean
}

export interface DevBoardNote {
  id: string
  type: 'text' | 'list'
  title: string
  content: string
  items: DevBoardNoteItem[]
  status?: 'idea' | 'review' | 'in_progress' | 'done' | 'rejected'
  priority?: 'low' | 'medium' | 'high'
  assignee: string
  tags: string[]
  createdAt: number
  createdBy: string
}

export interface DevBoardDocument {
  epics: DevBoardEpic[]
  tasks: DevBoardTask[]
  staticNotes: DevBoardNote[]
  lastChange: number
  lastUpdateBy: string
  lastUpdateByUid: string | null
}
