/*
 * Supplies the content of a demo page as a constant array of component classes, which
 * `DemoPageComponent` receives as an input. That component keeps the order of the array and, if
 * the URL names a section, filters it by selector. A new section therefore needs an import and an
 * entry here, and its selector must have the form `app-<name>-demo` to be found:
 * `?section=date-pickers` looks for `app-date-pickers-demo`. A name without a match leaves no
 * sections.
 */
import { Component } from '@angular/core';
import { DemoPageComponent } from './demo-page.component';
import { AnimationsDemoComponent } from './sections/animations-demo.component';
import { BusinessNumbersDemoComponent } from './sections/business-numbers-demo.component';
import { ButtonsDemoComponent } from './sections/buttons-demo.component';
import { CallRecordDemoComponent } from './sections/call-record-demo.component';
import { ContactPopupDemoComponent } from './sections/contact-popup-demo.component';
import { CounterDemoComponent } from './sections/counter-demo.component';
import { DatePickersDemoComponent } from './sections/date-pickers-demo.component';
import { DropdownDemoComponent } from './sections/dropdown-demo.component';
import { IconsDemoComponent } from './sections/icons-demo.component';
import { InformationMenusDemoComponent } from './sections/information-menus-demo.component';
import { InlineContentSliderDemoComponent } from './sections/inline-content-slider-demo.component';
import { InputDemoComponent } from './sections/input-demo.component';
import { LabelsDemoComponent } from './sections/labels-demo.component';
import { LoadersDemoComponent } from './sections/loaders-demo.component';
import { OnboardingDemoComponent } from './sections/onboarding-demo.component';
import { ModalDemoComponent } from './sections/modal-demo.component';
import { PageNotificationsDemoComponent } from './sections/page-notifications-demo.component';
import { ScrollDemoComponent } from './sections/scroll-demo.component';
import { ToastNotificationsDemoComponent } from './sections/toast-notifications-demo.component';
import { TypoDemoComponent } from './sections/typo-demo.component';
import { UsersDemoComponent } from './sections/users-demo.component';
import { WidgetDemoComponent } from './sections/widget-demo.component';

/** The sections of the first demo page. `KitDemoComponent` shows the other components. */
const sections = [
  WidgetDemoComponent,
  TypoDemoComponent,
  ButtonsDemoComponent,
  InputDemoComponent,
  OnboardingDemoComponent,
  DropdownDemoComponent,
  InformationMenusDemoComponent,
  IconsDemoComponent,
  UsersDemoComponent,
  AnimationsDemoComponent,
  ToastNotificationsDemoComponent,
  PageNotificationsDemoComponent,
  DatePickersDemoComponent,
  LabelsDemoComponent,
  ContactPopupDemoComponent,
  CounterDemoComponent,
  InlineContentSliderDemoComponent,
  CallRecordDemoComponent,
  ModalDemoComponent,
  ScrollDemoComponent,
  BusinessNumbersDemoComponent,
  LoadersDemoComponent,
];

/**
 * The sections are passed as classes and don't appear as tags in this template, so `imports` needs
 * only the page layout.
 */
@Component({
  selector: 'app-components-demo',
  imports: [DemoPageComponent],
  template: `<app-demo-page heading="Components Demo" [sections]="sections" />`,
})
export class ComponentsDemoComponent {
  /**
   * A template can read members of its class but not constants of the module, hence this field. It
   * refers to the one shared array, so the input keeps the same reference.
   */
  protected readonly sections = sections;
}
