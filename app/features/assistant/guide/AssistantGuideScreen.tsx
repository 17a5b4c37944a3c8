import { useObservable } from '../../../ui/useObservable'
import { AssistantExclusivePlanScreen } from '../plan/AssistantExclusivePlanScreen'
import { AssistantExclusivePlanViewModel } from '../plan/AssistantExclusivePlanViewModel'
import { AssistantPlanCreateScreen } from '../plan/AssistantPlanCreateScreen'
import { AssistantPlanCreateViewModel } from '../plan/AssistantPlanCreateViewModel'
import { AssistantGreetScreen } from './AssistantGreetScreen'
import { AssistantGreetViewModel } from './AssistantGreetViewModel'
import type { AssistantGuideViewModel } from './AssistantGuideViewModel'
import { AssistantInfoScreen } from './AssistantInfoScreen'
import { AssistantInfoViewModel } from './AssistantInfoViewModel'
import { AssistantQaScreen } from './AssistantQaScreen'
import { AssistantQaViewModel } from './AssistantQaViewModel'

export function AssistantGuideScreen({ viewModel }: { viewModel: AssistantGuideViewModel }) {
  const step = useObservable(viewModel.step)
  if (step instanceof AssistantGreetViewModel) return <AssistantGreetScreen viewModel={step} />
  if (step instanceof AssistantQaViewModel) return <AssistantQaScreen viewModel={step} />
  if (step instanceof AssistantInfoViewModel) return <AssistantInfoScreen viewModel={step} />
  if (step instanceof AssistantPlanCreateViewModel) return <AssistantPlanCreateScreen viewModel={step} />
  if (step instanceof AssistantExclusivePlanViewModel)
    return <AssistantExclusivePlanScreen viewModel={step} />
  return null
}
