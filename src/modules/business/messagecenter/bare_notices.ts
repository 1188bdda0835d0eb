import type { NoticeMessage, NoticeStore } from './notices'

export const NOTICES = 'localMessageData'

/** What may stay on the device when nobody is logged in: not what the notices say. */
function bare({
  MESSAGE_ID,
  MESSAGE_SOURCE,
  MESSAGE_TYPE,
  READ_FLAG,
  ...notice
}: NoticeMessage): NoticeMessage {
  const { CREATE_DATE, HOSPITAL_ID, USER_ID, USER_VS_ID } = notice
  const ids = { MESSAGE_ID, MESSAGE_SOURCE, HOSPITAL_ID, USER_ID, USER_VS_ID }
  return { ...ids, MESSAGE_TYPE, READ_FLAG, CREATE_DATE, isBare: true }
}

export function withoutTexts(store: NoticeStore): NoticeStore {
  const { UNREAD_MESSAGE_DATA, READ_MESSAGE_DATA, WELCOME_MESSAGE_DATA } = store
  return {
    ...store,
    UNREAD_MESSAGE_DATA: UNREAD_MESSAGE_DATA?.map(bare),
    READ_MESSAGE_DATA: READ_MESSAGE_DATA?.map(bare),
    WELCOME_MESSAGE_DATA: WELCOME_MESSAGE_DATA?.map(bare),
  }
}
