import { useEffect } from 'react'
import { preloadImage } from '../../../ui/ImagePreloadRegistry'
import badge from '../../../ui/pictures/plan-badge.svg'
import smilingMascot from '../../../ui/pictures/receipt-smiling.svg'
import tape from '../../../ui/pictures/tape.svg'
import { useObservable } from '../../../ui/useObservable'
import { AssistantExclusivePlanScreen } from '../plan/AssistantExclusivePlanScreen'
import { AssistantExclusivePlanViewModel } from '../plan/AssistantExclusivePlanViewModel'
import { AssistantPlanCreateScreen } from '../plan/AssistantPlanCreateScreen'
import { AssistantPlanCreateViewModel } from '../plan/AssistantPlanCreateViewModel'
import { featurePages } from '../plan/featurePages'
import { AssistantGreetScreen } from './AssistantGreetScreen'
import { AssistantGreetViewModel } from './AssistantGreetViewModel'
import type { AssistantGuideViewModel } from './AssistantGuideViewModel'
import { AssistantInfoScreen } from './AssistantInfoScreen'
import { AssistantInfoViewModel } from './AssistantInfoViewModel'
import { AssistantQaScreen } from './AssistantQaScreen'
import { AssistantQaViewModel } from './AssistantQaViewModel'

/** Of the last steps. They come during the first one, and show also when the connection is gone by then. */
const laterPictures = [...featurePages.map(({ picture }) => picture), badge, tape, smilingMascot]

export function AssistantGuideScreen({ viewModel }: { viewModel: AssistantGuideViewModel }) {
  useEffect(() => {
    for (const picture of laterPictures) void preloadImage(picture)
  }, [])
  const step = useObservable(viewModel.step)
  if (step instanceof AssistantGreetViewModel) return <AssistantGreetScreen viewModel={step} />
  if (step instanceof AssistantQaViewModel) return <AssistantQaScreen viewModel={step} />
  if (step instanceof AssistantInfoViewModel) return <AssistantInfoScreen viewModel={step} />
  if (step instanceof AssistantPlanCreateViewModel) return <AssistantPlanCreateScreen viewModel={step} />
  if (step instanceof AssistantExclusivePlanViewModel)
    return <AssistantExclusivePlanScreen viewModel={step} />
  return null
}
