/** The service plans, the plan of the current space and the progress of a payment. */
export class PaymentStore {}
