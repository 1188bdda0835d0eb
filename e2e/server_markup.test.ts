import { expect, test } from './test'
import { build, type Rolldown } from 'vite'

declare const cleaner: { cleanHtml(html: string): string }

const cases = [
  ['<b>请</b><script>alert(1)</script>', '<b>请</b>'],
  ['<img src="x" onerror="alert(1)">', ''],
  ['<img src="https://a.cn/1.png" width="9" onload="alert(1)">', '<img src="https://a.cn/1.png">'],
  ['<a href="javascript:alert(1)">看</a>', '<a>看</a>'],
  ['<a href="tel:120" target="_top">电话</a>', '<a href="tel:120">电话</a>'],
  ['<iframe src="https://a.cn"></iframe><form><input></form>', ''],
  ['<p style="position:fixed;color:red">贴</p>', '<p style="color: red;">贴</p>'],
  ['<svg><a xlink:href="javascript:alert(1)"><text>x</text></a></svg>', ''],
  // Taps that the server binds to operations of the screen stay as data, those with code of their own go.
  [
    `<span on-tap="call('029-1', 2)">拨打</span>`,
    '<span data-calls="[[&quot;call&quot;,&quot;029-1&quot;,&quot;2&quot;]]" role="button" tabindex="0">拨打</span>',
  ],
  [
    `<button ng-click="close(); call('(010) 1');">拨打</button>`,
    '<button data-calls="[[&quot;close&quot;],[&quot;call&quot;,&quot;(010) 1&quot;]]" type="button" role="button" tabindex="0">拨打</button>',
  ],
  ['<i onclick="x();location=1">x</i>', '<i>x</i>'],
  ['<p style="display: none">旧</p><p hidden>旧</p>', '<p hidden="">旧</p><p hidden="">旧</p>'],
  ['<i onclick="send(document.cookie());x()">x</i>', '<i>x</i>'],
]

// Only a browser parses markup as browsers do.
test('nothing in a text from the server runs by itself', async ({ page }) => {
  const [{ output }] = (await build({
    configFile: false,
    logLevel: 'warn',
    build: { write: false, lib: { entry: 'src/common/clean_html.ts', name: 'cleaner', formats: ['iife'] } },
  })) as Rolldown.RolldownOutput[]
  await page.addScriptTag({ content: output[0].code })
  for (const [html, clean] of cases) {
    expect(await page.evaluate((text) => cleaner.cleanHtml(text), html), html).toBe(clean)
  }
})
