import type { SessionUser } from '@/core/records/user'
import { joined } from './joined'
import { useAssistantState } from './useAssistantState'
import { useCalendarState } from './useCalendarState'
import { useCardState } from './useCardState'
import { useDrafts } from './useDrafts'
import { useListState } from './useListState'
import { useNavigationState } from './useNavigationState'
import { useOfficeState } from './useOfficeState'
import { usePreferences } from './usePreferences'
import { useReportState } from './useReportState'
import { useWindowState } from './useWindowState'

export type RootState = ReturnType<typeof useRootState>

/** Everything that the person chooses, opens or types and that more than one screen needs. */
export function useRootState(user: SessionUser) {
  const navigation = useNavigationState(user)
  return joined(
    navigation,
    useOfficeState(),
    useListState(),
    useCardState(),
    useDrafts(user.uid, navigation),
    useCalendarState(),
    useReportState(),
    useWindowState(),
    useAssistantState(),
    usePreferences(user),
  )
}
