/*
 * Serves a page that plays a partner's app with this app in a frame. Its buttons call functions on
 * the frame's window, and once the frame has loaded, the page puts `hostBridge` and `myObject`
 * there for calls in the other direction. A `pay` call opens the till in a second frame, whose
 * message then settles the reply. Reaching into the frame works because both pages come from the
 * same origin.
 */
import { page } from '../core/pages'

const user = { phoneNumber: '13800138001', name: '周若宁', idCard: '999001199208260644', objectid: 'O1' }
const handOver = {
  isLogin: true,
  userName: user.name,
  iDCardNumber: user.idCard,
  phoneNumber: user.phoneNumber,
  objectid: user.objectid,
}

/** What a page that embeds the app asks of it: the function and its argument. */
const requests: Record<string, [string, unknown?]> = {
  '卡行合作方：交出用户': ['setUserData', JSON.stringify(handOver)],
  '卡行合作方：没有姓名的用户': ['setUserData', JSON.stringify({ ...handOver, userName: '' })],
  '卡行合作方：用户未登录': ['setUserData', JSON.stringify({ isLogin: false })],
  '卡行合作方：启动参数': [
    'hostInterface.setCacheValue',
    { client: 'demobank', credentials: 'demobank', ...user },
  ],
  号簿合作方: [
    'hostInterface.setCacheValue',
    {
      userSource: '1',
      mobile: '13800138001',
      userid: 'U1',
      quillonhome: 'demo',
      quillonhomepwd: 'demo123',
      PublicServiceType: '020478',
    },
  ],
  '微信 openid 登录': ['hostInterface.loginForWX', { openid: 'demo-open-id', PublicServiceType: '020000' }],
}

/**
 * Ampersands are escaped before quotes; the other way round, each `&quot;` would become
 * `&amp;quot;` and break the call. The argument of `setUserData` is already JSON, so it is encoded
 * twice and arrives as a string, while the other functions get an object.
 */
const call = ([name, argument]: [string, unknown?]) =>
  `app.contentWindow.${name}(${JSON.stringify(argument)})`.replace(/&/g, '&amp;').replace(/"/g, '&quot;')

// The script reaches `said`, `app` and `till` by their element ids. `onPaid` holds the reply of
// the latest payment; the message 'paid' from the till gives result '0', any other '1', and
// messages from other windows are ignored. Handlers other than `pay` are answered at once with an
// empty object.
page(
  '/demo/host',
  () =>
    `<p>合作方的应用在自己的页面中打开本应用，并替用户登录。</p>
    ${Object.entries(requests)
      .map(([text, request]) => `<p><button onclick="${call(request)}">${text}</button></p>`)
      .join('')}
    <p id="said"></p>
    <iframe id="app" src="/" width="375" height="667" title="应用"></iframe>
    <iframe id="till" width="375" height="667" title="支付" hidden></iframe>
    <script>
      const say = (text) => (said.textContent = '应用请求合作方：' + text)
      let onPaid
      onmessage = ({ source, data }) => {
        if (source !== till.contentWindow) return
        till.hidden = true
        onPaid({ result: data === 'paid' ? '0' : '1' })
      }
      const hostBridge = {
        callHandler(name, data, reply) {
          say(name)
          if (name !== 'pay') return reply({})
          onPaid = reply
          till.src = '/demo/payments/till?sheet&TRADE_NO=' + data.orderNo
          till.hidden = false
        },
        registerHandler() {},
      }
      app.onload = () =>
        Object.assign(app.contentWindow, {
          hostBridge,
          myObject: { login: () => say('登录'), completeKBGH: say, goBack: () => say('返回') },
        })
    </script>`,
  '合作方应用（嵌入本应用）',
)
