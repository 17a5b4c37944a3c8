// Runs in a browser page: draws one moment of a story on a canvas.
const sceneTime = 2.2
const [phoneWidth, phoneHeight] = [180, 352]
const colors = {
  paper: '#fffbeb',
  frame: '#5b4636',
  screen: '#f6f6f8',
  yellow: '#fbde73',
  text: '#333333',
  faint: '#999999',
  kept: '#68bf4d',
  alarm: '#e26955',
  blue: '#5ea1f6',
}
const family = '"Noto Sans CJK SC", sans-serif'
const canvas = document.createElement('canvas')
const pen = canvas.getContext('2d')

const clamp = (value) => Math.min(1, Math.max(0, value))
const ease = (value) => 1 - (1 - clamp(value)) ** 3

function box(x, y, width, height, radius, color) {
  pen.fillStyle = color
  pen.beginPath()
  pen.roundRect(x, y, width, height, radius)
  pen.fill()
}

function disc(x, y, radius, color) {
  pen.fillStyle = color
  pen.beginPath()
  pen.arc(x, y, radius, 0, 7)
  pen.fill()
}

function write(text, x, y, size, { color = colors.text, align = 'left', weight = 400 } = {}) {
  pen.fillStyle = color
  pen.font = `${weight} ${size}px ${family}`
  pen.textAlign = align
  pen.fillText(text, x, y)
}

/** Where the scene's finger goes. */
const rowAt = (index) => 72 + index * 46

function drawList({ title, rows, tap, control }, done) {
  write(title, phoneWidth / 2, 44, 13, { align: 'center', weight: 500 })
  for (const [index, row] of rows.entries()) {
    const y = rowAt(index)
    const isTapped = index === tap && done
    box(10, y, phoneWidth - 20, 38, 8, isTapped && !control ? colors.yellow : '#fff')
    write(row, 22, y + 23, 11)
    if (control === 'switch') {
      box(132, y + 11, 28, 16, 8, isTapped ? colors.kept : '#dddddd')
      disc(isTapped ? 152 : 140, y + 19, 6, '#fff')
    } else if (control === 'choice') disc(152, y + 19, 5, isTapped ? colors.kept : '#dddddd')
    else write('›', 152, y + 24, 14, { color: colors.faint })
  }
}

function drawPayment({ paid }) {
  disc(phoneWidth / 2, 100, 22, colors.kept)
  pen.strokeStyle = '#fff'
  pen.lineWidth = 4
  pen.lineCap = 'round'
  pen.beginPath()
  pen.moveTo(81, 100)
  pen.lineTo(88, 107)
  pen.lineTo(100, 93)
  pen.stroke()
  write('支付成功', phoneWidth / 2, 148, 13, { align: 'center', weight: 500 })
  write(`¥${paid}`, phoneWidth / 2, 182, 24, { align: 'center', weight: 500 })
  write('幸福面馆', phoneWidth / 2, 206, 10, { align: 'center', color: colors.faint })
}

function drawBills(time) {
  write('账单', phoneWidth / 2, 44, 13, { align: 'center', weight: 500 })
  for (const [index, name] of ['早餐', '地铁', '超市', '退款'].entries()) {
    const y = rowAt(index)
    box(10, y, phoneWidth - 20, 38, 8, '#fff')
    disc(28, y + 19, 8, [colors.yellow, colors.blue, colors.kept, '#ee7782'][index])
    write(name, 44, y + 23, 11)
    write(index === 3 ? '+35.80' : `-${index * 6 + 8}.00`, 160, y + 23, 11, { align: 'right' })
  }
  // The light of a screenshot.
  const light = clamp(1 - Math.abs(time - 1.2) * 5)
  box(0, 0, phoneWidth, phoneHeight, 0, `rgb(255 255 255 / ${light})`)
  if (time > 1.3)
    write('已截图', phoneWidth / 2, 300, 12, { align: 'center', color: colors.alarm, weight: 500 })
}

function drawEditor(time) {
  const rise = (1 - ease(time * 2)) * 200
  drawPayment({ paid: '28.50' })
  box(0, 0, phoneWidth, phoneHeight, 0, `rgb(0 0 0 / ${ease(time * 2) * 0.3})`)
  pen.save()
  pen.translate(0, rise)
  box(0, 130, phoneWidth, 260, 16, '#fff')
  write('啾朵口袋', phoneWidth / 2, 156, 12, { align: 'center', weight: 500 })
  disc(32, 190, 12, colors.yellow)
  write('餐饮', 52, 194, 12)
  write('-¥28.50', 164, 194, 14, { align: 'right', weight: 500, color: colors.blue })
  write('备注：幸福面馆', 20, 226, 10, { color: colors.faint })
  box(20, 256, phoneWidth - 40, 34, 17, colors.yellow)
  write(time > 1.5 ? '已保存' : '保存', phoneWidth / 2, 278, 12, { align: 'center', weight: 500 })
  pen.restore()
}

function drawFinger(x, y, time) {
  const way = ease((time - 0.4) * 1.6)
  const [atX, atY] = [x + (1 - way) * 40, y + (1 - way) * 90]
  const press = clamp(1 - Math.abs(time - 1.25) * 4)
  pen.globalAlpha = clamp((time - 0.3) * 4) * clamp((1.7 - time) * 5)
  disc(atX, atY, 13 + press * 7, 'rgb(226 105 85 / 25%)')
  disc(atX, atY, 9 - press * 2, 'rgb(226 105 85 / 85%)')
  pen.globalAlpha = 1
}

/** How the app is called after a payment; around the phone, whose corner is at 0. */
function drawCall(kind, time) {
  const beat = (start) => clamp(1 - Math.abs(time - start) * 5)
  const beats = beat(1.2) + beat(1.6)
  if (kind === 'backTap') {
    for (const size of [16, 28, 40]) {
      pen.strokeStyle = `rgb(226 105 85 / ${beats * 0.9})`
      pen.lineWidth = 3
      pen.beginPath()
      pen.arc(phoneWidth / 2, 262, size, 0, 7)
      pen.stroke()
    }
    write('轻点背面两下', phoneWidth / 2, 322, 11, { align: 'center', color: colors.alarm, weight: 500 })
  } else if (kind === 'dot') {
    box(134, 240, 34, 34, 10, 'rgb(51 51 51 / 60%)')
    disc(151, 257, 10 - beats * 3, '#fff')
    write('点两下小白点', phoneWidth / 2, 322, 11, { align: 'center', color: colors.alarm, weight: 500 })
  } else if (kind === 'sideButton') {
    box(-9 + beats * 4, 76, 7, 30, 3, colors.alarm)
    write('按下侧边按钮', phoneWidth / 2, 322, 11, { align: 'center', color: colors.alarm, weight: 500 })
  } else {
    for (let bar = 0; bar < 9; bar += 1) {
      const height = 6 + 22 * Math.abs(Math.sin(time * 5 + bar)) * clamp(time * 2)
      box(50 + bar * 9, 262 - height / 2, 5, height, 2.5, [colors.blue, '#ee7782', colors.kept][bar % 3])
    }
    write('“啾朵口袋自动记账”', phoneWidth / 2, 322, 11, {
      align: 'center',
      color: colors.alarm,
      weight: 500,
    })
  }
}

function drawScene(scene, time) {
  if ('rows' in scene) {
    drawList(scene, time > 1.3)
    drawFinger(scene.control ? 146 : 100, rowAt(scene.tap) + 19, time)
  } else if ('paid' in scene) drawPayment(scene)
  else if ('bills' in scene) drawBills(time)
  else {
    drawEditor(time)
    drawFinger(90, 273, time)
  }
}

/** The frames of a whole story as pictures, one after another. */
window.drawFrame = ({ width, height, scenes }, time) => {
  const index = Math.min(scenes.length - 1, Math.floor(time / sceneTime))
  const inScene = time - index * sceneTime
  canvas.width = width
  canvas.height = height
  pen.fillStyle = colors.paper
  pen.fillRect(0, 0, width, height)
  const scale = Math.min((height * 0.92) / phoneHeight, (width * 0.9) / phoneWidth)
  const scene = scenes[index]
  if (scene.caption) write(scene.caption, width * 0.25, height * 0.53, 36, { align: 'center', weight: 500 })
  const middle = width * (scene.caption ? 0.78 : 0.5)
  pen.translate(middle - (phoneWidth * scale) / 2, (height - phoneHeight * scale) / 2)
  pen.scale(scale, scale)
  box(-5, -5, phoneWidth + 10, phoneHeight + 10, 24, colors.frame)
  pen.save()
  pen.beginPath()
  pen.roundRect(0, 0, phoneWidth, phoneHeight, 19)
  pen.clip()
  box(0, 0, phoneWidth, phoneHeight, 0, colors.screen)
  // A list slides over the one before; all else is simply there.
  const slide = 'rows' in scene && index > 0 ? 1 - ease(inScene * 4) : 0
  if (slide > 0) drawScene(scenes[index - 1], sceneTime)
  pen.translate(slide * phoneWidth, 0)
  if (slide > 0) box(0, 0, phoneWidth, phoneHeight, 0, colors.screen)
  drawScene(scene, inScene)
  pen.restore()
  if (scene.then) drawCall(scene.then, inScene)
  return canvas.toDataURL('image/jpeg', 0.95).split(',')[1]
}

window.lengthOf = ({ scenes }) => scenes.length * sceneTime
