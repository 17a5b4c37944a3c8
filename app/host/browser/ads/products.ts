import cup from './cup.svg'
import pillow from './pillow.svg'
import umbrella from './umbrella.svg'

/** Nobody can buy these. */
export interface Product {
  id: string
  name: string
  line: string
  picture: string
  color: string
}

const products: readonly [Product, ...Product[]] = [
  { id: 'pillow', name: '云朵枕头', line: '躺下就飘起来', picture: pillow, color: '#cfe3ff' },
  { id: 'umbrella', name: '星光雨伞', line: '下雨天也看得见星星', picture: umbrella, color: '#ddd4fb' },
  { id: 'cup', name: '不倒翁水杯', line: '怎么碰都不会洒', picture: cup, color: '#ffe2c9' },
]
let shown = 0

/** One after the other. */
export function nextProduct(): Product {
  shown += 1
  return products[shown % products.length] ?? products[0]
}
