import type { IMSession } from './records'

/** How much is unread in these chats. */
export const unreadIn = (sessions: IMSession[] | null) =>
  (sessions ?? []).reduce((sum, { unreadCount }) => sum + (Number(unreadCount) || 0), 0)
