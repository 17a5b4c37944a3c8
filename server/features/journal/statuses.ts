const names = {
  full: '鼓鼓的',
  flat: '瘪了',
  fine: '刚刚好',
  hurt: '大出血',
  lucky: '捡到宝',
  asleep: '休息中',
}

const picture = (name: string, person: 'man' | 'woman') => `/icons/journal/${name}-${person}.svg`

/** How a wallet can be, in the order of the ring: keywords of at most six characters, each drawn twice. */
export const statuses = Object.entries(names).map(([name, title], index) => ({
  id: index + 1,
  title,
  image_male: picture(name, 'man'),
  image_female: picture(name, 'woman'),
}))

export const isOffered = (image: string) =>
  statuses.some(({ image_male, image_female }) => image === image_male || image === image_female)
