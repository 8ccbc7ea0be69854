/*
 * Supplies the dialog's template with the environment constants, the current year and two version
 * numbers from separate stores.
 */
import { Component, inject } from '@angular/core';
import { MatDialogClose } from '@angular/material/dialog';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { rendererEnvironment } from '@core/environment/environment';
import { VersionUpdateQuery } from '@core/version-update/version-update.query';
import { ChevronComponent } from '@ui-kit/buttons/chevron.component';

/** The "About" dialog, with the product's version and maker. */
@Component({
  selector: 'app-about-us',
  imports: [ChevronComponent, MatDialogClose],
  templateUrl: './about-us.component.html',
  styleUrl: './about-us.component.scss',
})
export class AboutUsComponent {
  protected readonly environment = rendererEnvironment;
  protected readonly currentYear = new Date().getFullYear();
  /**
   * Undefined as long as the configuration has no `product`, so the template has to cope with a
   * missing value. The signal updates when the store does.
   */
  protected readonly version = inject(ConfigStateQuery).selectSignal(
    (config) => config.getValue().product?.version,
  );
  /**
   * Read from the data of the update store, not from the configuration, and undefined while that
   * store has no data.
   */
  protected readonly appVersion = inject(VersionUpdateQuery).selectSignal(
    (update) => update.getValue().data?.version,
  );
}
