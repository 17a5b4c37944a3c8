import { html } from 'hono/html'
import { sitePage } from './sitePage'

interface Card {
  title: string
  text: string
  /** Leads out of the app. */
  link?: { text: string; address: string }
}

/** What people ask when they are stuck, by the last part of "index.html?mxredirect=/help/…". */
const answers: Record<string, Card[]> = {
  match: [
    {
      title: '一个人输入就够了',
      text: '两个人都打开首页的“邀请搭子”。一方把自己的匹配码告诉对方，对方输入后点“立即匹配”，再点“确认匹配”。',
    },
    { title: '匹配以后', text: '你们从一本新账本开始，一方记账，另一方马上就能看到。' },
    { title: '以前的账单', text: '在“我的”→“历史数据”里选中以前的记录，点“导入数据”，就会回到现在的账本。' },
  ],
  'no-match': [
    {
      title: '提示匹配码不存在',
      text: '请对方重新复制一次匹配码。连续输错几次后，需要等10分钟再试。',
    },
    {
      title: '提示已经有搭子',
      text: '一个人同时只能有一位搭子。已经有搭子的一方，要先在“我的”→“账号管理”里解除匹配。和小啾朵一起记账不受影响，可以直接匹配。',
    },
    { title: '对方已经确认，我这里没变化', text: '在“邀请搭子”页点“刷新匹配状态”。' },
  ],
  unmatch: [
    {
      title: '共同的账本会合上',
      text: '解除匹配后，两个人共同的账单、预算、心愿和攒钱计划等都不再显示。再次匹配时，会从一本新账本开始。',
    },
    {
      title: '账单可以找回',
      text: '有了新的搭子，或者和小啾朵一起记账时，在“我的”→“历史数据”里可以把以前的账单导入现在的账本。其他共同的内容不能找回。',
    },
    { title: '小金库和资产账户还在', text: '它们属于你自己，不会因为解除匹配而改变。' },
  ],
  alone: [
    {
      title: '可以，小啾朵陪你',
      text: '还没有搭子时，小啾朵会自动陪你一起记账。没有看到它的话，打开“邀请搭子”，点最下面的“跳过匹配，我想单人使用”。',
    },
    { title: '陪伴到期了', text: '账单都还在。再绑定一次小啾朵，就能接着记。' },
  ],
  'missing-bill': [
    { title: '先看看筛选', text: '首页账单上方有“所有”“自己”“对方”“共同”，选“所有”才能看到全部。' },
    {
      title: '也许在另一个月',
      text: '点首页的“搜索账单”，输入备注或类目找一找，也可以按金额筛选。改过“每月起始日”的话，月初的账单可能算在上个月。',
    },
    {
      title: '也许被删掉了',
      text: '两个人都能修改和删除共同账本里的账单。删除后不能恢复，可以问问搭子，再重新记一笔。',
    },
  ],
  'double-bill': [
    { title: '删掉多出来的一条', text: '在首页把这条账单向左滑，点“删除”。两个人的账本会一起更新。' },
    {
      title: '为什么会这样',
      text: '常见的原因是两个人各记了一次、“定时记账”或“自动记账”已经记过，或者导入时勾选了标着“账本已有”的账单。',
    },
    {
      title: '多出来很多条',
      text: '“我的”→“账单清除”可以删除一段时间里的全部账单，之后再重新导入。清除后不能恢复，建议先导出一份。',
    },
  ],
  import: [
    {
      title: '准备账单文件',
      text: '支持微信、支付宝、鲨鱼记账、喵喵记账、随手记和啾朵口袋导出的Excel或CSV文件，每个不超过2MB。',
    },
    {
      title: '导入',
      text: '打开“我的”→“账单导入”，选好来源和文件，点“开始导入”。检查列表，取消不需要的账单，再点“导入”。',
    },
    { title: '不知道怎么导出？', text: '“账单导入”页里有“各平台导出数据教程”。' },
  ],
  export: [
    {
      title: '导出一份表格',
      text: '打开“我的”→“账单导出”，选择开始和结束时间，点“导出”，再选择保存或发送到哪里。',
    },
    { title: '以后还能用', text: '导出的文件可以用Excel打开，也可以在“账单导入”里选择“啾朵口袋”导回来。' },
  ],
  vault: [
    {
      title: '钱在你的支付宝里',
      text: '每个小金库对应一个支付宝小荷包账户。攒入和取出都要你在支付宝里确认，搭子不能动用。',
      link: { text: '打开支付宝', address: 'alipays://platformapi/startapp' },
    },
    {
      title: '确认以后没有变化',
      text: '稍等一会儿，再点小金库余额旁边的刷新。没有在支付宝里确认的操作不会生效。',
    },
  ],
  butler: [
    {
      title: '像聊天一样写下来',
      text: '打开首页的“AI记账”，写下花了什么，比如“午饭25，打车18.5元”。记好的账单会出现在聊天里，搭子也能马上看到。',
    },
    { title: '还是一颗蛋？', text: '小管家要先破壳才能聊天。两个人一起做任务，能让它快一点出来。' },
    {
      title: '小管家不说话',
      text: '点聊天右上角的齿轮，看看“AI聊天消息回复”有没有打开。关着的时候，它只记账，不回复。',
    },
  ],
  'butler-mistake': [
    { title: '改一改，或者删掉', text: '点账单卡片下面的铅笔，可以修改这笔账单；点垃圾桶，可以删除它。' },
    { title: '撤回文字，账单还在', text: '撤回聊天里的文字，不会删掉已经记好的账单。' },
  ],
  notifications: [
    {
      title: '打开通知权限',
      text: '在“我的”→“通知设置”里打开最上面的“通知权限”，再打开想收到的通知，比如“对方每次记账通知我”。',
    },
    {
      title: '正在使用时不会弹出',
      text: '啾朵口袋打开时，手机不会再弹出通知。新消息都在首页的铃铛里。',
    },
  ],
  'new-phone': [
    {
      title: '账单不会丢',
      text: '账单保存在服务器上。在新手机上用原来的手机号或账号登录，账本和搭子都会回来。',
    },
    { title: '旧手机会退出登录', text: '一个账号同时只能在一部手机上使用。' },
    { title: '换了手机号', text: '换号以前，先在“我的”→“账号管理”→“绑定手机号”里改成新号码。' },
  ],
}

/** None for a question that nobody has answered. */
export function answerPage(name: string) {
  const cards = Object.hasOwn(answers, name) && answers[name]
  if (!cards) return null
  return sitePage(
    '啾朵口袋帮助',
    cards.map(
      ({ title, text, link }) => html`
        <div class="card">
          <h3>${title}</h3>
          <p>${text}</p>
        </div>
        ${link && html`<a class="card" href="${link.address}">${link.text}</a>`}
      `,
    ),
  )
}
