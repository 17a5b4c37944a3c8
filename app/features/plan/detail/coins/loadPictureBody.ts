import coin from '../../../../ui/pictures/coin.svg'

/** What a thing of a scene looks like, by its address. A plain coin stands in for a picture that doesn't come. */
export function loadPictureBody(address: string, whenThere: () => void): HTMLImageElement {
  const picture = new Image()
  picture.addEventListener('load', whenThere)
  picture.addEventListener(
    'error',
    () => {
      picture.src = coin
    },
    { once: true },
  )
  picture.src = address || coin
  return picture
}
