import { Component } from '@angular/core';
import { DemoPageComponent } from './demo-page.component';
import { AllIconsDemoComponent } from './sections/all-icons-demo.component';
import { AutoScrollDemoComponent } from './sections/auto-scroll-demo.component';
import { CalendarsDemoComponent } from './sections/calendars-demo.component';
import { CampaignItemsDemoComponent } from './sections/campaign-items-demo.component';
import { ChoicesDemoComponent } from './sections/choices-demo.component';
import { CrowdsDemoComponent } from './sections/crowds-demo.component';
import { DateFieldsDemoComponent } from './sections/date-fields-demo.component';
import { EmergencyAddressDemoComponent } from './sections/emergency-address-demo.component';
import { EmployeeFilterDemoComponent } from './sections/employee-filter-demo.component';
import { EmptyResultsDemoComponent } from './sections/empty-results-demo.component';
import { FilesDemoComponent } from './sections/files-demo.component';
import { FiltersDemoComponent } from './sections/filters-demo.component';
import { FormFieldsDemoComponent } from './sections/form-fields-demo.component';
import { InformationStatesDemoComponent } from './sections/information-states-demo.component';
import { InlineInputsDemoComponent } from './sections/inline-inputs-demo.component';
import { ListItemsDemoComponent } from './sections/list-items-demo.component';
import { MenusDemoComponent } from './sections/menus-demo.component';
import { NoticesDemoComponent } from './sections/notices-demo.component';
import { PaletteDemoComponent } from './sections/palette-demo.component';
import { PeriodUnitsDemoComponent } from './sections/period-units-demo.component';
import { PeriodsDemoComponent } from './sections/periods-demo.component';
import { RecordsDemoComponent } from './sections/records-demo.component';
import { ScrollTableDemoComponent } from './sections/scroll-table-demo.component';
import { PeopleDemoComponent } from './sections/people-demo.component';
import { SearchDemoComponent } from './sections/search-demo.component';
import { SelectorsDemoComponent } from './sections/selectors-demo.component';
import { SmallButtonsDemoComponent } from './sections/small-buttons-demo.component';
import { TabsDemoComponent } from './sections/tabs-demo.component';
import { ToastsDemoComponent } from './sections/toasts-demo.component';
import { TooltipsDemoComponent } from './sections/tooltips-demo.component';

/** Components and states that `ComponentsDemoComponent` doesn't show. */
const sections = [
  AllIconsDemoComponent,
  AutoScrollDemoComponent,
  CalendarsDemoComponent,
  CampaignItemsDemoComponent,
  ChoicesDemoComponent,
  CrowdsDemoComponent,
  DateFieldsDemoComponent,
  EmergencyAddressDemoComponent,
  EmployeeFilterDemoComponent,
  EmptyResultsDemoComponent,
  FilesDemoComponent,
  FiltersDemoComponent,
  FormFieldsDemoComponent,
  InformationStatesDemoComponent,
  InlineInputsDemoComponent,
  ListItemsDemoComponent,
  MenusDemoComponent,
  NoticesDemoComponent,
  PaletteDemoComponent,
  PeriodUnitsDemoComponent,
  PeriodsDemoComponent,
  RecordsDemoComponent,
  ScrollTableDemoComponent,
  PeopleDemoComponent,
  SearchDemoComponent,
  SelectorsDemoComponent,
  SmallButtonsDemoComponent,
  TabsDemoComponent,
  ToastsDemoComponent,
  TooltipsDemoComponent,
];

@Component({
  selector: 'app-kit-demo',
  imports: [DemoPageComponent],
  template: `<app-demo-page heading="Components and their states" [sections]="sections" />`,
})
export class KitDemoComponent {
  protected readonly sections = sections;
}
