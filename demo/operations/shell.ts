/*
 * Registers a demo page whose links reopen the app root with a `shell` query naming Android or
 * iOS.
 */
import { page } from '../core/pages'

page(
  '/demo/shell',
  () => `<p>应用在手机外壳中运行的样子（仅限 <code>npm start</code>）：</p>
    <ul><li><a href="/?shell=Android">Android</a></li><li><a href="/?shell=iOS">iOS</a></li></ul>
    <p>Esc 键相当于手机的返回键。<code>&amp;without=scanning,cameraPlugin</code> 去掉这些插件。
    控制台中的 <code>shellCalls</code> 列出应用对外壳的调用。</p>`,
  '手机外壳',
)
