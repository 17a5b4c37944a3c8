import { openHostPage } from '../hostPage'
import { paymentApps } from './billLists'
import { PaymentAppPage } from './PaymentAppPage'

export type PaymentAppName = keyof typeof paymentApps

export function openPaymentApp(app: PaymentAppName): void {
  void openHostPage(<PaymentAppPage app={paymentApps[app]} />)
}
