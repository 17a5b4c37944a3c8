import { useState } from 'react'
import { appRouter } from '../../core/router'
import type { PickedImage } from '../../host/album'
import { pickAlbumImages, saveImageToAlbum } from '../../ui/photos/album'
import { openImageCropPage } from '../../ui/photos/openImageCropPage'
import styles from './PhotoSamples.module.css'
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
      {first && <CropSample file={first.file} />}
      {first && <PreviewSample key={images.length + first.file.name} images={images} />}
    </>
  )
}

const shapes = { 正方形: 1, '4:3': 4 / 3 } as const

function CropSample({ file }: { file: File }) {
  const [shape, setShape] = useState<keyof typeof shapes>('正方形')
  const [cut, setCut] = useState<string | null>(null)
  const run = async () => {
    const image = await openImageCropPage(file, shapes[shape])
    setCut(image ? URL.createObjectURL(image) : null)
    return image && `${image.name} ${Math.round(image.size / 1000)} kB`
  }
  return (
    <AnswerSample name="openImageCropPage" run={run}>
      <ChoiceSetting label="形状" value={shape} onChange={setShape} options={['正方形', '4:3']} />
      {cut && <img src={cut} alt="裁剪结果" width={160} />}
    </AnswerSample>
  )
}

function PreviewSample({ images }: { images: PickedImage[] }) {
  const list = images.map(({ file }, index) => ({ source: file, tag: String(index) }))
  const open = (initIndex: number) => appRouter().push('/photo_preview', { list, initIndex })
  const [thumbnails] = useState(() => images.map(({ file }) => URL.createObjectURL(file)))
  return (
    <AnswerSample name="/photo_preview" about="从最后一张开始" run={() => open(list.length - 1)}>
      <div className={styles.thumbnails}>
        {thumbnails.map((source, index) => (
          <img key={source} src={source} alt="" width={60} height={60} data-photo-tag={index} />
        ))}
      </div>
    </AnswerSample>
  )
}
