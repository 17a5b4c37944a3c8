const banks: [name: string, picture: string][] = [
  ['工商银行', 'industry'],
  ['农业银行', 'farming'],
  ['中国银行', 'china'],
  ['建设银行', 'building'],
  ['交通银行', 'traffic'],
  ['邮储银行', 'post'],
  ['招商银行', 'merchants'],
  ['浦发银行', 'river'],
  ['中信银行', 'citic'],
  ['民生银行', 'people'],
  ['兴业银行', 'rising'],
  ['光大银行', 'light'],
  ['平安银行', 'peace'],
  ['广发银行', 'guangfa'],
  ['其他银行', 'other'],
]

const addressOf = (picture: string, origin: string) => `${origin}/icons/asset/${picture}.svg`

/** The kinds of account that people can add. */
export const assetTypes = (origin: string) =>
  [
    { name: '现金', picture: 'cash' },
    { name: '微信钱包', picture: 'chat-wallet' },
    { name: '支付宝', picture: 'phone-wallet' },
    {
      name: '银行卡',
      picture: 'bank-card',
      child: banks.map(([name, picture]) => ({
        name,
        icon: addressOf(`bank-${picture}`, origin),
        child: [],
      })),
    },
    { name: '交通卡', picture: 'transport-card' },
    { name: '购物卡', picture: 'prepaid-card' },
    { name: '理财', picture: 'fund' },
    { name: '其他', picture: 'other' },
  ].map(({ name, picture, child = [] }) => ({ name, icon: addressOf(picture, origin), child }))
