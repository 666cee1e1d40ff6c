/*
 * Replaces the state object at each update, then tells the listeners, so a comparison by reference
 * notices the change.
 */
import { createListeners } from '../../../core/events/createListeners.ts';

/** State that React can subscribe to with `useSyncExternalStore`. */
export class Observable<State extends object> {
  /**
   * Must stay above `subscribe`, whose initializer reads it.
   */
  private readonly listeners = createListeners();

  constructor(protected state: State) {}

  readonly getState = (): State => this.state;

  readonly subscribe = this.listeners.subscribe;

  protected update(changes: Partial<State>): void {
    this.state = { ...this.state, ...changes };
    this.listeners.tell();
  }
}
