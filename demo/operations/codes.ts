/*
 * Sends a check code to a decrypted phone number, as a message or as a voice call; only the first
 * wraps the result in a reply.
 */
import { operation, reply } from '../core/operations'
import { sendCode } from '../world/messages'
import { decrypt } from '../world/secrets'

const CODES = 'user/action/DataValidationActionC.jspx'

operation(CODES, 'sendRegCheckCodeActionC', ({ params }) =>
  reply({ message: '验证码已发送，请注意查收', data: sendCode(decrypt(params.PHONE_NUMBER)) }),
)
operation(CODES, 'requestVoiceCodeActionC', ({ params }) => sendCode(decrypt(params.PHONE_NUMBER), '语音'))
