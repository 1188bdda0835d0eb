import { VumoModule } from '@/vumo_framework/VumoModule'
import { IMEventService } from './IMEventService'
import { IMUtil, sceneWord } from './IMUtil'
import type { KitMessage, KitPicture, KitSend, MessagingKit } from './kit'
import { MESSAGE_FLAGS, type Done, type IMMessage, type IMScene } from './records'
import { YX } from './YX'

/** In the page's own store: a picture has been uploaded and goes out now. */
const PICTURE_SENT = 'isReady'

/** Sends messages from a browser. What is on its way is handed back at once; what came of it, everybody hears. */
export class IMChatting {
  constructor(
    private readonly service: YX,
    private readonly events: IMEventService,
  ) {}

  sendMessage(message: IMMessage, onPending: Done<IMMessage>) {
    this.service.send((kit) => {
      if (message.resend) return this.resendMsg(kit, message)
      const pending = this.send(kit, message, this.optionsFor(message))
      onPending?.(withPicture(IMUtil.dealAnyMsg(pending), message))
    })
  }

  private send(kit: MessagingKit, message: IMMessage, options: KitSend): KitMessage {
    const { type, content = '', filePath = '' } = message
    if (type === 'tip') return kit.sendTipMsg({ ...options, tip: content })
    if (type === 'custom') return kit.sendCustomMsg({ ...options, content: JSON.stringify(message.attach) })
    if (type !== 'image' && type !== 'file') return kit.sendText({ ...options, text: content })
    const beforesend = () => type === 'image' && localStorage.setItem(PICTURE_SENT, 'yes')
    const file: KitPicture = { ...options, type, dataURL: filePath, beforesend }
    return kit.sendFile(file)
  }

  private resendMsg(kit: MessagingKit, message: IMMessage) {
    const { file, ...msg } = IMUtil.reDealMsg({ ...message, flow: 0, status: 'fail' })
    // A picture that never arrived has to be uploaded anew: it has no address yet.
    const upload = file?.url ? { msg: { ...msg, file } } : { msg, dataURL: message.filePath }
    kit.resendMsg({ ...upload, done: this.sendMsgDone(message) } as Parameters<typeof kit.resendMsg>[0])
  }

  createForwardMessage(message: IMMessage, to: string, scene: IMScene, onPending: Done<IMMessage>) {
    if (message.resend) return this.sendMessage(message, onPending)
    const msg = IMUtil.reDealMsg(message)
    this.service.ask((kit) => {
      const sent = kit.forwardMsg({ msg, to, scene: sceneWord(scene), done: this.sendMsgDone(message) })
      onPending?.(IMUtil.dealAnyMsg(sent))
    })
  }

  private optionsFor(message: IMMessage): KitSend {
    const { to = '', scene, remoteExtension, customMessageConfig: config } = message
    const { pushContent, pushPayload, apns, needPushNick = true } = message
    const flags = MESSAGE_FLAGS.map((flag) => [flag, config ? config[flag] : flag !== 'isLocal'])
    return {
      ...{ to, pushContent, pushPayload, apns, needPushNick },
      ...Object.fromEntries(flags),
      scene: sceneWord(scene),
      custom: JSON.stringify(remoteExtension ?? {}),
      done: this.sendMsgDone(message),
    }
  }

  private sendMsgDone(message: IMMessage): KitSend['done'] {
    return (error, answer) => {
      const sent = answer && 'msg' in answer ? answer.msg : answer
      const done = sent ? withPicture(IMUtil.dealAnyMsg(sent), message) : message
      if (!error) return this.events.sendMsgDone(done)
      this.events.onError(error)
      this.events.sendMsgDone({ ...done, errorCode: (error as { code?: number }).code ?? -1 })
    }
  }
}

/** Until a picture has an address of its own it is shown from the device. */
function withPicture(message: IMMessage, { filePath }: IMMessage): IMMessage {
  if (message.type !== 'image' || !filePath || message.attach?.url) return message
  return { ...message, filePath, attach: { filePath } }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    IMChatting: IMChatting
  }
}

VumoModule()
  .group('vumo.helvaran.im.chatting')
  .type('service')
  .name('IMChatting')
  .params(['YX', 'IMEventService'])
  .action((...services) => new IMChatting(...services))
  .build()
