/**
 * What lies over what, from the page up. Dialogs and sheets share one layer: the one opened last stands last in the
 * page's body and so on top. The popovers inside them and the toasts over them stay visible.
 */
export const LAYERS = {
  backdrop: 0,
  tourDemo: 64,
  /** Over the whole frame, but under whatever comes up by itself meanwhile and needs an answer. */
  tour: 65,
  overlay: 70,
  popover: 80,
  /** Holds the whole application back until the user has done something. */
  block: 90,
  /** A call can be answered whatever else is open. */
  call: 95,
  toast: 100,
  privacyCover: 400,
} as const;
