import { AssistantDailyTasks } from '../../../shared/dailyTasks'
import { isJsonObject } from '../../../shared/json'
import { getLogger } from '../../core/log'
import { appRouter } from '../../core/router'
import { appLifecycleTracker } from '../../host/AppLifecycleTracker'
import { appWidgetsChannelName, isAppWidgetAdded, widgetChoices } from '../../host/appWidgets'
import { host } from '../../host/bridge'
import { onScreenKeyboard } from '../../host/onScreenKeyboard'
import { overlayService } from '../../ui/overlay'
import { showToast } from '../../ui/toast'
import { userService } from '../account/UserService'
import { completeAssistantDailyTask } from '../assistant/dailyTasks'

/** ms. Whoever has just placed a widget sees it on the home screen before the app asks what it shall show. */
const pauseBeforeChoice = 10_000
let nextQuestion: ReturnType<typeof setTimeout> | undefined

/** What the widgets on the phone's home screen tell the app. */
export function registerWidgetChannel(): void {
  host.handle(appWidgetsChannelName, onWidgetChannelCall)
  widgetChoices().subscribe(() => clearTimeout(nextQuestion))
  appLifecycleTracker().addLifecycleListener(() => void checkAppWidgetOnResume(), false)
}

function askForContentLater(size: unknown): void {
  const ask = () => {
    // Who is signing in meanwhile isn't disturbed: a tap on the widget asks again.
    if (!userService().isLoggedIn()) return
    if (isTyping()) askForContentLater(size)
    else void appRouter().push('/mine/appwidget/me', { size })
  }
  clearTimeout(nextQuestion)
  nextQuestion = setTimeout(ask, pauseBeforeChoice)
}

/** Or has something open that waits for an answer. */
function isTyping(): boolean {
  const page = appRouter().top
  const isForm = page?.state.path === '/bill' || page?.viewModel.isHalfFilled
  return isForm || overlayService().isBelowDialog() || onScreenKeyboard().value.height > 0
}

async function onWidgetChannelCall(method: string, argument: unknown): Promise<void> {
  if (method === 'updateWidget' && isJsonObject(argument)) askForContentLater(argument.size)
  if (method !== 'addWidgetResult') return
  if (argument === true) showToast('添加成功')
  else (await import('./AppWidgetTutorialSheet')).showAppWidgetTutorial()
}

/** To have a widget is one of the assistant's tasks, each day anew. */
async function checkAppWidgetOnResume(): Promise<void> {
  if (appLifecycleTracker().state.value !== 'resumed' || !userService().isLoggedIn()) return
  const isAdded = await isAppWidgetAdded()
  getLogger('AppLog').fine(`isWidgetInstalled: ${isAdded}`)
  if (isAdded) await completeAssistantDailyTask(AssistantDailyTasks.widget)
}
