import { definePage } from '../core/router'
import { RootViewModel } from './RootViewModel'
import { StartPicture } from './StartPicture'

export const rootPage = definePage({ viewModel: () => new RootViewModel(), view: StartPicture })
