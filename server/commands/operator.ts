import { openDataFolder } from '../core/dataFolder'
import { ServerKeys } from '../core/keys'
import { settings } from '../core/settings'
import { operatorCredential } from '../features/operator/promotionRoutes'

/** Prints what the app asks operators for. */
openDataFolder(settings.dataFolder)
console.log(operatorCredential(ServerKeys.open(settings.dataFolder)))
