import { map, merge, type Observable } from 'rxjs';
import type { Interaction } from './interaction.model';
import {
  filterInteractionByTab,
  type InteractionsFilterContext,
  type InteractionsTab,
} from './interactions-tab.model';
import type { InteractionsStore } from './interactions.store';
import { LeavingRows } from './leaving-rows';

type Context = Omit<InteractionsFilterContext, 'activeClientsPhones'>;

/**
 * Decides which clients and colleagues a tab shows. The recent tabs also show everyone who is on a
 * call with the user. On the Unanswered tab, answered clients stay visible for a few seconds.
 */
export class TabList {
  private readonly store: Pick<InteractionsStore, 'findConnected'>;
  private readonly tab: InteractionsTab;
  private readonly context: Context;
  private readonly leavingRows = new LeavingRows();
  private connectedNumbers: readonly string[] = [];
  private isOnTab: (interaction: Interaction) => boolean;

  constructor(
    store: Pick<InteractionsStore, 'findConnected'>,
    tab: InteractionsTab,
    context: Context,
  ) {
    this.store = store;
    this.tab = tab;
    this.context = context;
    this.isOnTab = filterInteractionByTab(tab, context);
  }

  /** Emits the ids of interactions that the tab may now have to show or hide. */
  selectAffectedIds(
    connectedNumbers$: Observable<readonly string[]>,
  ): Observable<{ ids: readonly string[] }> {
    const rowsAffectedByCalls$ = connectedNumbers$.pipe(
      map((numbers) => this.updateConnectedNumbers(numbers)),
    );
    return merge(rowsAffectedByCalls$, this.leavingRows.expiredRows$);
  }

  /**
   * Returns whether the tab should show the interaction. `wasShown` is true if the interaction is
   * already in the list. On the Unanswered tab, answered interactions stay for a few seconds.
   */
  shouldShow(interaction: Interaction, wasShown: boolean): boolean {
    if (this.isOnTab(interaction)) {
      this.leavingRows.forget(interaction.id);
      return true;
    }
    const wasJustAnswered = this.tab === 'Unanswered' && wasShown;
    return wasJustAnswered && this.leavingRows.keepTemporarily(interaction.id);
  }

  /**
   * Call this when the list becomes visible. From then on, answered clients stay in the list for a
   * few seconds.
   */
  markVisible(): void {
    this.leavingRows.markVisible();
  }

  /**
   * Call this when calls start or end. Returns the ids of the people on the previous and current
   * calls, because the tab may now have to show or hide these people.
   */
  private updateConnectedNumbers(numbers: readonly string[]): { ids: readonly string[] } {
    const previousNumbers = this.connectedNumbers;
    const affectedInteractions = this.store.findConnected([...previousNumbers, ...numbers]);
    this.connectedNumbers = numbers;
    this.isOnTab = filterInteractionByTab(this.tab, {
      ...this.context,
      activeClientsPhones: numbers,
    });
    return { ids: affectedInteractions.map(({ id }) => id) };
  }
}
