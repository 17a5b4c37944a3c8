import { html } from 'hono/html'
import { sitePage } from './sitePage'

/** What a button asks of the app. A page that the app shows without a title bar needs its own way back. */
const ask = (type: string) => `MxJsChannel.postMessage('${JSON.stringify({ type })}')`

/**
 * Where the QR code of a shared picture leads. Two more pages stand in it, which links name behind "#": the server can't
 * tell them apart.
 */
export const welcomePage = (appAddress: string) =>
  sitePage(
    '啾朵口袋',
    html`
      <section id="/home">
        <h1>安利活动</h1>
        <div class="card">
          <h3>现在没有进行中的活动</h3>
          <p>有新活动时，首页铃铛里的“活动”会通知你。</p>
        </div>
        <div class="card">
          <h3>想让小管家早点破壳？</h3>
          <p>在破壳页点“做任务 快速破壳”，看视频和记账都能缩短等待的时间。</p>
        </div>
        <button type="button" onclick="${ask('exit')}">返回</button>
      </section>
      <section id="/task_points">
        <h1>积分兑换</h1>
        <div class="card">
          <h3>现在还没有可以兑换的奖品</h3>
          <p>积分会一直为你留着，不会过期。</p>
        </div>
        <div class="card">
          <h3>怎么获得积分？</h3>
          <p>完成小助手的“今日任务”，回到小助手页面时，积分会自动到账。</p>
        </div>
        <a class="card" href="/tumo_app/index.html?mxredirect=/points_help">积分任务帮助</a>
        <button type="button" class="card" onclick="${ask('toPointDetailPage')}">积分明细</button>
        <button type="button" onclick="${ask('exit')}">返回</button>
      </section>
      <section class="first">
        <header>
          <img src="/favicon.ico" alt="" width="64" height="64" />
          <div>
            <h1>啾朵口袋</h1>
            <p class="address">两个人，一本账</p>
          </div>
        </header>
        <img class="app" src="/app.webp" alt="啾朵口袋的首页和记账页" width="840" height="872" />
        <div class="card">
          <h3>一起记账</h3>
          <p>一方记下一笔，另一方马上就能看到。这个月还能花多少，两个人都清楚。</p>
        </div>
        <div class="card">
          <h3>一起攒钱</h3>
          <p>写下共同的心愿，定好计划，一点一点攒出来。</p>
        </div>
        <div class="card">
          <h3>一起养小管家</h3>
          <p>像聊天一样说一句“午饭25”，它就帮你们记好了。</p>
        </div>
        <a class="card" href="${appAddress}">打开啾朵口袋</a>
      </section>
    `,
  )
