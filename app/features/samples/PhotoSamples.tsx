import { useState } from 'react'
import type { PickedImage } from '../../host/album'
import { pickAlbumImages, saveImageToAlbum } from '../../ui/photos/album'
import { AnswerSample } from './Sample'
import { ChoiceSetting } from './settings'

const counts = ['1', '3', '9'] as const

export function PhotoSamples() {
  const [count, setCount] = useState<(typeof counts)[number]>('3')
  const [images, setImages] = useState<PickedImage[]>([])
  const pick = async () => {
    const picked = await pickAlbumImages({ maxCount: Number(count) })
    if (picked.length > 0) setImages(picked)
    return picked.map(({ file, width, height }) => `${file.name} ${width}×${height}`)
  }
  const [first] = images
  return (
    <>
      <AnswerSample name="pickAlbumImages" about="下面的样例都使用这里选中的照片" run={pick}>
        <ChoiceSetting label="最多" value={count} onChange={setCount} options={counts} />
      </AnswerSample>
      {first && <AnswerSample name="saveImageToAlbum" run={() => saveImageToAlbum(first.file)} />}
    </>
  )
}
