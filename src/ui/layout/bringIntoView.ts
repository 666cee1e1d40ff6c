/** As the `ref` of a message that appears below what a phone shows. */
export function bringIntoView(element: HTMLElement | null): void {
  element?.scrollIntoView({ block: 'nearest' });
}
