const accessibility = (menu) => [
  '无障碍',
  '打开手机的“设置”',
  ...menu,
  '找到“啾朵口袋”',
  '打开开关，并在提示中点“允许”',
]
const permissions = (name) => [
  name,
  '打开手机的“设置”',
  '进入“应用管理”，找到“啾朵口袋”',
  `进入“权限管理”，找到“${name}”`,
  '选择“允许”',
]
const savePower = (menu, choice) => ['省电', '打开手机的“设置”', menu, '找到“啾朵口袋”', choice]
const autoStart = (...menu) => ['自启动', ...menu, '找到“啾朵口袋”', '打开“允许自启动”的开关']

/** By maker and by the place of the permission in the app's list. */
const tutorials = {
  huawei: {
    name: '华为、荣耀',
    steps: [
      accessibility(['进入“辅助功能”，再进入“无障碍”', '进入“已安装的服务”']),
      permissions('后台弹窗'),
      savePower('进入“电池”，再进入“更多电池设置”', '打开“休眠时始终保持网络连接”'),
      autoStart('打开“手机管家”', '进入“应用启动管理”'),
    ],
  },
  xiaomi: {
    name: '小米、红米',
    steps: [
      accessibility(['进入“更多设置”，再进入“无障碍”', '进入“已下载的应用”']),
      permissions('后台弹出界面'),
      savePower('进入“应用设置”，再进入“应用管理”', '进入“省电策略”，选择“无限制”'),
      autoStart('打开“手机管家”', '进入“应用管理”，再进入“自启动管理”'),
    ],
  },
  vivo: {
    name: 'vivo、iQOO',
    steps: [
      accessibility(['进入“快捷与辅助”，再进入“无障碍”', '进入“已下载的应用”']),
      permissions('后台弹出界面'),
      savePower('进入“电池”，再进入“后台耗电管理”', '选择“允许后台高耗电”'),
      autoStart('打开“i管家”', '进入“应用管理”，再进入“自启动”'),
    ],
  },
  oppo: {
    name: 'OPPO、一加、realme',
    steps: [
      accessibility(['进入“其他设置”，再进入“无障碍”', '进入“已下载的应用”']),
      null,
      null,
      autoStart('打开“手机管家”', '进入“权限隐私”，再进入“自启动管理”'),
    ],
  },
}

// The app writes "^^^" for "&" in an address that stands inside another.
const redirect = new URLSearchParams(location.search).get('mxredirect') ?? ''
const asked = new URLSearchParams(redirect.split('?')[1]?.replaceAll('^^^', '&'))
const brand = asked.get('brand') ?? ''
const tutorial = Object.hasOwn(tutorials, brand) ? tutorials[brand] : null
const [permission, ...steps] = tutorial?.steps[Number(asked.get('type') ?? 0)] ?? []
if (permission) {
  document.getElementById('title').textContent = `打开“${permission}”权限`
  document.getElementById('phone').textContent = `适用于${tutorial.name}手机`
}
for (const step of steps) {
  const line = document.createElement('li')
  line.className = 'card'
  line.textContent = step
  document.getElementById('steps').append(line)
}
