/*
 * Defines the icons of the report header. Each class supplies a selector and a drawing, while the
 * template and the remaining behavior come from the shared icon base. Some drawings go through
 * byType and the others are wrapped in a signal, so in both cases the class has a field named
 * drawing that the shared code can rely on. A new icon needs a drawing in the drawings module and
 * a class of the same shape.
 */
import { Component, signal } from '@angular/core';
import { IconBaseDirective, iconTemplate } from '@ui-kit/icons/icon-base.directive';
import * as drawings from './drawings.model';

@Component({ selector: 'app-icon-audiofile', template: iconTemplate })
export class IconAudiofileComponent extends IconBaseDirective {
  /**
   * Passed under the key "linear", the one type that this icon has a drawing for.
   */
  protected readonly drawing = this.byType({ linear: drawings.audioFile });
}

@Component({ selector: 'app-icon-breakdown', template: iconTemplate })
export class IconBreakdownComponent extends IconBaseDirective {
  /**
   * A signal around a fixed drawing. Nothing here sets it again, so the icon looks the same for
   * every type.
   */
  protected readonly drawing = signal(drawings.breakdown);
}

@Component({ selector: 'app-icon-chronometer', template: iconTemplate })
export class IconChronometerComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.chronometer);
}

/**
 * The dispositions filter uses this selector in agent mode, so the two must be renamed together.
 */
@Component({ selector: 'app-icon-happy', template: iconTemplate })
export class IconHappyComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.happy);
}

@Component({ selector: 'app-icon-list-condensed', template: iconTemplate })
export class IconListCondensedComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ linear: drawings.listCondensed });
}

@Component({ selector: 'app-icon-list-regular', template: iconTemplate })
export class IconListRegularComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ linear: drawings.listRegular });
}

/**
 * The counterpart for system mode in the dispositions filter.
 */
@Component({ selector: 'app-icon-monitor', template: iconTemplate })
export class IconMonitorComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.monitor);
}

@Component({ selector: 'app-icon-pie-chart', template: iconTemplate })
export class IconPieChartComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.pieChart);
}

/**
 * The media filter places this icon in its button through the selector.
 */
@Component({ selector: 'app-icon-quaver-two-inclined', template: iconTemplate })
export class IconQuaverTwoInclinedComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.quavers);
}

@Component({ selector: 'app-icon-sharp', template: iconTemplate })
export class IconSharpComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.sharp);
}

@Component({ selector: 'app-icon-table', template: iconTemplate })
export class IconTableComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.table);
}

@Component({ selector: 'app-icon-transaction-vertical', template: iconTemplate })
export class IconTransactionVerticalComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.transactionVertical);
}
