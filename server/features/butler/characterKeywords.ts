/** Of which the app draws five, when two people let chance describe their butler. */
export const characterKeywords = [
  '温柔体贴',
  '嘴硬心软',
  '爱讲冷笑话',
  '精打细算',
  '慢条斯理',
  '元气满满',
  '容易害羞',
  '爱撒娇',
  '好奇心重',
  '一吃就开心',
  '睡不醒',
  '有点小骄傲',
  '记性超好',
  '爱操心',
  '浪漫主义',
  '说话像诗人',
]
