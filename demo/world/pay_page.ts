/*
 * Serves a till that plays the part of every payment provider. Its script asks the demo server for
 * the order named by TRADE_NO and shows the amount with three buttons. Only "paid" changes the
 * order, and it does so first: if the server refuses, its message is shown and the app hears
 * nothing. Otherwise the outcome is posted to the window that framed or opened the till. A second
 * page shows a pay address in a frame, with a link back to the app.
 */
import { page } from '../core/pages'

/** Stands for every page and app that takes money: somebody chooses how the payment goes. */
const till = `<main></main>
  <style>button { display: block; width: 100%; margin: 12px 0; padding: 12px; font: inherit }</style>
  <script>
    const query = new URLSearchParams(location.search)
    const show = (markup) => (document.querySelector('main').innerHTML = markup)
    const ask = (op) => fetch('/APP/demo/pay?op=' + op + '&TRADE_NO=' + query.get('TRADE_NO')).then((reply) => reply.json())
    /** The app may have framed this page, or lie under it. */
    const around = parent === window ? opener : parent
    async function settle(how) {
      if (how === 'paid') {
        const { success, message } = await ask('pay')
        if (!success) return show('<p>' + message + '</p>')
        try {
          Object.assign(around, { result: '00', payOrderResult: 'paySuccess' })
        } catch {}
      }
      show({ paid: '<h2>支付成功</h2>', failed: '<h2>支付失败</h2>', left: '' }[how] + '<p>请返回医院应用。</p>')
      around?.postMessage(how, '*')
      if (how === 'left' && !query.has('sheet')) history.back()
    }
    ask('show').then(({ success, message, data }) =>
      show(
        success
          ? '<h2>¥' + data.amount + '</h2><p>' + data.title + '</p>' +
              '<button onclick="settle(\\'paid\\')">已支付</button>' +
              '<button onclick="settle(\\'failed\\')">支付失败</button>' +
              '<button onclick="settle(\\'left\\')">离开</button>'
          : '<p>' + message + '</p>',
      ),
    )
  </script>`

// One markup does for all three addresses, since the script takes the order from the query and not
// from the path.
for (const address of [
  '/demo/payments/till',
  '/APP/webPayment/submitForm.jsp',
  '/APP/webPaymentNew/submitForm.jsp',
])
  page(address, () => till, '收银台（演示）')

/** Shows a pay page in place of the app, and leads back. */
page(
  '/helvaran/payIndex.html',
  () => `<p><a href="/">返回医院应用</a></p><iframe style="width: 100%; height: 420px; border: 0"></iframe>
    <script>document.querySelector('iframe').src = location.search.replace(/^\\?url=/, '')</script>`,
  '支付',
)
