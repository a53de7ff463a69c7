export enum ForwardType {
  NORMAL = 0,
  /** several messages, each as its own */
  ONE_BY_ONE = 1,
  /** several messages as one chat record */
  COMPOSITE = 2,
}
