/**
 * What the screens that are still to come are opened with. With its screen each entry moves beside the controller. Where
 * there is a `messageId`, the record is loaded by it.
 */
declare module '@/screen_framework/states' {
  interface Opened {
    /** Why the user may not write in a group, as the notice of it says. */
    disable_send_message: { disableSendMsgParams?: object }
  }
}

export {}
