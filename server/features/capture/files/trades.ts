/* Things that somebody has bought, and sold again: what was bought has come, but its price has gone. */

/** Above the column that tells which of the two it was. */
export const trades = '买卖'

const isBought = /^(买[入进]?|购[入买进]?|入手?|收|进货?)$/
export const wasSold = /^(卖[出掉]?|出[手货掉]?|售出?)$/
/** "入手/出手", and not "收/支", which tell of money. */
const isOfTrade = /手|货|买|卖|购|售/
/** Beside "收" and "出". */
const isThing = /^(东西|物品|宝贝|货品?|型号|款式?|器材|设备|装备|[鞋包表]|镜头|相机)$|^(?!单).?价[格钱]?$/

export function withTrades(head: string[], listed: string[][]): string[] {
  const areThings = head.some((cell) => isThing.test(cell))
  const place = head.findIndex((cell, place) => {
    const told = [...new Set(listed.flatMap((row) => row[place] || []))]
    return (
      told.some((text) => wasSold.test(text)) &&
      told.every((text) => wasSold.test(text) || isBought.test(text)) &&
      (areThings || [cell, ...told].some((text) => isOfTrade.test(text)))
    )
  })
  return place < 0 ? head : head.with(place, trades)
}
