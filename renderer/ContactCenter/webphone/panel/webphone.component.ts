import {
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  type OnInit,
  viewChild,
  viewChildren,
} from '@angular/core';
import { outputFromObservable, toObservable } from '@angular/core/rxjs-interop';
import { MatTooltip } from '@angular/material/tooltip';
import { isSameList } from '@core/store/read-on-change';
import { passFocusOn } from '@ui-kit/directives/pass-focus-on';
import { ModalService } from '@ui-kit/modal/modal.service';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import { WebphoneCallMethodsController } from '../controllers/webphone-call-methods.controller';
import { logFailure } from '../state/webphone-error.model';
import { WebphoneStateQuery } from '../state/webphone-state.query';
import { WebphoneErrorComponent } from './error/webphone-error.component';
import { WebphoneStartUp } from './host/webphone-start-up.service';
import {
  compareCallsActiveLast,
  maySwitchTo,
  getIdleCardVisibility,
} from './item-state/call-list.model';
import { WebphoneItemComponent } from './item/webphone-item.component';
import { WebphoneUiStateQuery } from './ui-state/webphone-ui-state.query';
import { WebphoneUiStateService } from './ui-state/webphone-ui-state.service';
import { type WebphoneItemSize, WebphoneUiStateStore } from './ui-state/webphone-ui-state.store';

const frontCardSelector = 'app-webphone-item:not(.inactive, [hidden])';

/**
 * The softphone at the side of a page, with a card for each call or an idle card if there are none.
 */
@Component({
  selector: 'app-webphone',
  imports: [MatTooltip, WebphoneErrorComponent, WebphoneItemComponent],
  providers: [WebphoneStartUp, WebphoneUiStateStore, WebphoneUiStateQuery, WebphoneUiStateService],
  templateUrl: './webphone.component.html',
  styleUrl: './webphone.component.scss',
  host: {
    '[class.webphone-large]': `state() === 'large'`,
    'data-pane': frontCardSelector,
    '(focusout)': 'moveFocusToCard($event)',
  },
})
export class WebphoneComponent implements OnInit {
  /** The initial state of the idle card. */
  readonly params = input<{ state?: WebphoneItemSize; dialpadState?: WebphoneItemSize }>({});

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly webphoneCallMethodsController = inject(WebphoneCallMethodsController);
  private readonly webphoneUiStateService = inject(WebphoneUiStateService);
  private readonly webphoneStartUp = inject(WebphoneStartUp);

  private readonly idleCard = viewChild<unknown, WebphoneItemComponent>('idleCard', {
    read: WebphoneItemComponent,
  });
  private readonly callCards = viewChildren<unknown, WebphoneItemComponent>('callCard', {
    read: WebphoneItemComponent,
  });

  protected readonly hasError = inject(WebphoneStateQuery).selectSignal(
    (webphone) => !!webphone.getValue().customError,
  );
  protected readonly activeCallid = this.webphoneCallQuery.selectSignal((calls) =>
    calls.getActiveId(),
  );
  protected readonly calls = this.webphoneCallQuery.selectSignal((calls) => {
    const activeId = calls.getActiveId();
    return calls.getAll({ sortBy: (a, b) => compareCallsActiveLast(activeId, a, b) });
  });
  protected readonly callids = computed(() => this.calls().map(({ callid }) => callid), {
    equal: isSameList,
  });
  protected readonly switchableCallid = computed(() => {
    const callid = this.callids().at(-2);
    return callid !== undefined && maySwitchTo(this.calls(), callid) ? callid : null;
  });
  protected readonly idleCardVisibility = computed(() => {
    const card = this.idleCard();
    return getIdleCardVisibility(this.calls(), {
      isLarge: card?.isLarge() ?? false,
      phoneNumber: card?.phoneNumber() ?? '',
    });
  });

  protected readonly state = computed((): WebphoneItemSize => {
    const isIdleCardLarge = this.idleCardVisibility() === 'shown' && this.idleCard()?.isLarge();
    return isIdleCardLarge || this.callCards().some((card) => card.isLarge()) ? 'large' : 'small';
  });
  /** Emits when a card expands or collapses, so that the page can make room. */
  readonly changeState = outputFromObservable(toObservable(this.state));

  constructor() {
    const { inReach } = inject(ModalService);
    const hasCalls = computed(() => this.calls().length > 0);
    effect((onCleanup) => {
      if (!hasCalls()) return;
      inReach.set(this.element);
      // Clear only this softphone, because the next page may already have stored its own.
      onCleanup(() => inReach.update((element) => (element === this.element ? null : element)));
    });
  }

  ngOnInit(): void {
    const { state, dialpadState } = this.params();
    if (state) this.webphoneUiStateService.updateDefaultState(state);
    if (dialpadState) this.webphoneUiStateService.updateDefaultDialpadState(dialpadState);
    this.webphoneStartUp.init();
  }

  /**
   * Moves focus to the card when a focused button disappears. If another button got focus instead,
   * pressing the key again could end a call.
   */
  protected moveFocusToCard(event: FocusEvent): void {
    passFocusOn(event, (softphone) => softphone.querySelector<HTMLElement>(frontCardSelector));
  }

  /** Switches to a card's call when the user clicks the card outside its buttons and fields. */
  protected switchTo(callid: string, { target }: Event): void {
    const isControl =
      target instanceof Element && !!target.closest('button:not(.switch), a, input, label, .guard');
    if (this.switchableCallid() !== callid || isControl) return;
    // If the platform refuses the switch, both calls stay as they are.
    void logFailure(this.webphoneCallMethodsController.switchCalls({ callid }));
  }
}
