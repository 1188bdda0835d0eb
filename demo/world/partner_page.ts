import { page } from '../core/pages'

/** The app accepts only whole web addresses for pages outside it. */
export const origin = `http://127.0.0.1:${process.env.PORT ?? 5173}`

/** The address of the page that stands for every partner's (nurses, insurance, health information ...). */
export const partnerPage = (topic: string) => `${origin}/demo/partner?topic=${encodeURIComponent(topic)}`

const commands = {
  关闭页面: 'hv_close',
  去就医指南: 'hv_to_medicalGuide',
  要求登录: `hv_login_${partnerPage('保险')}`,
  打开健康资讯: 'hv_healthInfo_detail_1',
}

page(
  '/demo/partner',
  () =>
    `<p id="topic"></p><p>这个页面代替合作方的网页。按钮向嵌入它的应用发送指令：</p>
    ${Object.entries(commands)
      .map(
        ([text, command]) =>
          `<p><button onclick="parent.postMessage('${command}', '*')">${text}</button></p>`,
      )
      .join('')}
    <script>
      topic.textContent = '主题：' + (new URLSearchParams(location.search).get('topic') ?? '')
    </script>`,
  '合作方网页',
)
