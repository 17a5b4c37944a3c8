import { anyDay, toldIn } from './moments'
import { centre, hasAmount, heightOf, middle, type Word } from './screenWords'

/** What has become of it, where nobody has written what it was for. */
const state =
  /^(已(被接收|收款|被?领取|被?退还|过期)|请收款|待\S{0,2}(收款|确认)|转账给\S+|[你对]\S{0,2}发起\S{0,3}转账)$/
const received = '已收款'

/** "￥300.00" above "已被接收", or above what it was for, and below that "微信转账": what two people have sent each other. */
export function transfersIn(all: Word[]): string[][] {
  const words = all.toSorted((one, other) => one.top - other.top)
  // At the top stands with whom.
  const whom = words.find(({ text }) => /\p{L}{2}/u.test(text))?.text ?? ''
  // On a page about one of them a label stands before it.
  const isOne = words.some(({ text }) => text === '转账说明')
  // In a list its amount stands beside it.
  const isInList = (mark: Word) =>
    words.some((word) => hasAmount(word.text) && Math.abs(middle(word) - middle(mark)) < heightOf(mark) / 2)
  const marks = words.filter((word) => word.text === '微信转账' && !isOne && !isInList(word))
  const leftmost = Math.min(...marks.map(({ left }) => left))
  const moments = words.filter(({ text }) => {
    const { day, time, rest } = toldIn(text, anyDay)
    return time && !rest && (day || /^\d/.test(text))
  })
  const haveSides = marks.some((mark) => mark.left - leftmost > heightOf(mark))
  const transfers = marks.flatMap((mark) => {
    const isAbove = (word: Word) =>
      word.left > mark.left && word.bottom <= mark.top + 2 && mark.top - word.bottom < heightOf(mark) * 5
    const above = words.filter(isAbove).sort((one, other) => middle(other) - middle(one))
    const amount = above.find(({ text }) => hasAmount(text))
    if (!amount) return []
    const note = above.find((word) => middle(word) > amount.bottom && centre(word) > amount.left)?.text ?? ''
    const when = moments
      .filter(({ bottom }) => bottom < amount.top)
      .sort((one, other) => other.top - one.top)[0]
    const isOwn = mark.left - leftmost > heightOf(mark)
    return [{ amount: amount.text.replace(/^[-+]?[¥￥]?/, '¥'), note, when: when?.text ?? '', isOwn }]
  })
  return transfers
    .filter(
      ({ amount, note, isOwn }, place) =>
        note !== received ||
        !transfers
          .slice(0, place)
          .some((one) => one.amount === amount && one.note !== received && one.isOwn !== isOwn),
    )
    .map(({ amount, note, when, isOwn }) => {
      const sign = !haveSides ? '' : isOwn === (note !== received) ? '-' : '+'
      return [
        /^\d{1,2}[:：]/.test(when) ? `今天 ${when}` : when,
        `${state.test(note) ? whom : note} ${sign}${amount}`,
        ...(/退还|过期/.test(note) ? ['已退还'] : []),
        '微信转账',
      ].filter(Boolean)
    })
}
