/** Takes a raised hand down once its owner has spoken. */
export class PutHandDownAutomaticallyStore {}
