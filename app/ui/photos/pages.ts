import { isJsonObject, jsonMapOf, readJsonInt } from '../../../shared/json'
import { definePage, type FeaturePages } from '../../core/router'
import { PhotoPreviewPage } from './PhotoPreviewPage'
import { PhotoPreviewViewModel, type PreviewPhoto } from './PhotoPreviewViewModel'

const isPhoto = (value: unknown): value is PreviewPhoto =>
  isJsonObject(value) &&
  typeof value.tag === 'string' &&
  (typeof value.source === 'string' || value.source instanceof File)

export const pages: FeaturePages = {
  '/photo_preview': definePage({
    viewModel({ extra }) {
      const values = jsonMapOf(extra)
      const list = Array.isArray(values.list) ? values.list.filter(isPhoto) : []
      return new PhotoPreviewViewModel(list, readJsonInt(values, 'initIndex'))
    },
    view: PhotoPreviewPage,
  }),
}
