import { NgComponentOutlet } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  type ElementRef,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { MatMenu, MatMenuContent, MatMenuTrigger } from '@angular/material/menu';
import { PopupBodyDirective } from '@ui-kit/popup/popup-body.directive';
import type {
  ChartBoardData,
  ChartVariant,
  PieChartData,
  StackedChartData,
} from './chart-data.model';
import { ChartTooltipComponent } from './chart-tooltip.component';
import { loadingBars } from './loading-bars.model';
import { PieChartComponent } from './pie-chart.component';
import { StackedBoardComponent } from './stacked-board.component';

/**
 * Shows charts side by side. `focusEntity` highlights a bar and `focusProperty` a series, for
 * example while the user hovers over the name of the series in a legend.
 */
@Component({
  selector: 'app-chart-board',
  imports: [
    ChartTooltipComponent,
    MatMenu,
    MatMenuContent,
    MatMenuTrigger,
    NgComponentOutlet,
    PieChartComponent,
    PopupBodyDirective,
    StackedBoardComponent,
  ],
  templateUrl: './chart-board.component.html',
  styleUrl: './chart-board.component.scss',
  host: {
    '[class.widget-view]': '!disableWidgetView()',
    // Listens on the whole board, because each bar consists of several segments and a label.
    '(mouseover)': 'updateHoveredBar($event)',
    '(mouseleave)': 'endBarHover()',
    '(click)': 'openInfo($event)',
  },
})
export class ChartBoardComponent {
  readonly variant = input.required<ChartVariant>();
  readonly data = input<ChartBoardData | null>();
  readonly loading = input(false, { transform: booleanAttribute });
  readonly focusEntity = input<string | null>();
  /** The key of the series to highlight. Takes precedence over `focusEntity`. */
  readonly focusProperty = input<string | null>();
  readonly disableWidgetView = input(false, { transform: booleanAttribute });
  readonly entityTooltip = input<string | null>();

  readonly entityHover = output<{ target: string; value: boolean }>();
  readonly entityClick = output<string>();

  private readonly infoTrigger = viewChild(MatMenuTrigger);
  private readonly infoAnchor = viewChild<ElementRef<HTMLElement>>('anchor');

  protected readonly hoveredBar = signal<{ key: string; x: number; y: number } | null>(null);
  private lastClickedBar?: HTMLElement | SVGElement;
  /** The key of the bar whose details popup is open. */
  protected readonly infoBarKey = signal<string | null>(null);

  protected readonly rings = computed(() => this.data() as ChartBoardData<PieChartData> | null);
  protected readonly bars = computed(() => this.data() as ChartBoardData<StackedChartData> | null);
  protected readonly loadingBars = loadingBars;
  protected readonly noSlices: PieChartData = new Map();
  protected readonly focus = computed(() =>
    this.focusProperty()
      ? { property: this.focusProperty() }
      : { entity: this.infoBarKey() ?? this.focusEntity() ?? this.hoveredBar()?.key },
  );

  protected updateHoveredBar(event: MouseEvent): void {
    const bar = findBar(event.target);
    const barKey = bar?.dataset['entity'];
    if (barKey === this.hoveredBar()?.key) return;
    this.endBarHover();
    if (!bar || barKey === undefined) return;
    const { left, width, top } = bar.getBoundingClientRect();
    this.hoveredBar.set({ key: barKey, x: left + width / 2, y: top });
    this.entityHover.emit({ target: barKey, value: true });
  }

  protected endBarHover(): void {
    const barKey = this.hoveredBar()?.key;
    if (barKey === undefined) return;
    this.hoveredBar.set(null);
    this.entityHover.emit({ target: barKey, value: false });
  }

  protected openInfo(event: MouseEvent): void {
    const bar = findBar(event.target);
    const barKey = bar?.dataset['entity'];
    if (!bar || barKey === undefined) return;
    this.endBarHover();
    this.entityClick.emit(barKey);
    const popupAnchor = this.infoAnchor()?.nativeElement;
    if (!popupAnchor) return;
    const { x, y } = getPopupPosition(event, bar);
    popupAnchor.style.left = `${x}px`;
    popupAnchor.style.top = `${y}px`;
    this.lastClickedBar = bar;
    this.infoBarKey.set(barKey);
    this.infoTrigger()?.openMenu();
  }

  /**
   * Ends the highlight of the bar after its details popup has closed. If the user opened the popup
   * with the bar's label, the label is focused again.
   */
  protected returnFromInfo(): void {
    this.infoBarKey.set(null);
    if (this.lastClickedBar instanceof HTMLButtonElement) this.lastClickedBar.focus();
  }
}

/** The popup opens at the pointer, or below the bar's label if the user pressed a key. */
function getPopupPosition(click: MouseEvent, bar: Element): { x: number; y: number } {
  const isKeyboardClick = click.detail === 0;
  if (!isKeyboardClick) return { x: click.clientX, y: click.clientY };
  const { left, bottom } = bar.getBoundingClientRect();
  return { x: left, y: bottom };
}

const findBar = (target: EventTarget | null) =>
  target instanceof Element ? target.closest<HTMLElement | SVGElement>('[data-entity]') : null;
