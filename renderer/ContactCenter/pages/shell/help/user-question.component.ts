/*
 * Connects the help menu to three services: the support chat, the dialogs and the updater. The
 * template reads the brand, the configuration and the update flag, and its actions call the
 * protected methods, which only delegate.
 */
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MatDialog } from '@angular/material/dialog';
import { MatMenu, MatMenuContent, MatMenuItem, MatMenuTrigger } from '@angular/material/menu';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { rendererEnvironment } from '@core/environment/environment';
import { HubspotChatController } from '@core/support-chat/hubspot-chat.controller';
import { VersionUpdateQuery } from '@core/version-update/version-update.query';
import { VersionUpdateService } from '@core/version-update/version-update.service';
import { IconWarningComponent } from '@ui-kit/icons/icons.component';
import { PopupBodyDirective } from '@ui-kit/popup/popup-body.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/** The help button. Its menu links to support and offers to install an update if one is ready. */
@Component({
  selector: 'app-user-question',
  imports: [
    IconWarningComponent,
    MatMenu,
    MatMenuContent,
    MatMenuItem,
    MatMenuTrigger,
    PopupBodyDirective,
    TooltipDirective,
  ],
  templateUrl: './user-question.component.html',
  styleUrl: './user-question.component.scss',
})
export class UserQuestionComponent {
  private readonly dialog = inject(MatDialog);
  private readonly hubspotChatController = inject(HubspotChatController);
  private readonly versionUpdateService = inject(VersionUpdateService);

  protected readonly brand = rendererEnvironment.brand;
  /**
   * Exposes the whole configuration state, not a single field, so the template also sees
   * intermediate states such as `loading`.
   */
  protected readonly document = inject(ConfigStateQuery).selectSignal((config) =>
    config.getValue(),
  );
  /**
   * Without an initial value, the signal is `undefined` until the observable emits. The template
   * therefore has to treat `undefined` like "no update".
   */
  protected readonly hasNewRelease = toSignal(inject(VersionUpdateQuery).hasNewRelease$);

  protected chatWithUs(): void {
    this.hubspotChatController.command('open');
  }

  /**
   * Imports the dialog on demand, which lets the bundler keep its code out of the initial load.
   * The module is cached after the first import, so later calls open the dialog without loading it
   * again.
   */
  protected async openAboutUs(): Promise<void> {
    const { AboutUsComponent } = await import('./about-us.component');
    this.dialog.open(AboutUsComponent, { ariaLabel: `About ${this.brand}` });
  }

  protected updatePlatform(): void {
    this.versionUpdateService.updatePlatform();
  }
}
