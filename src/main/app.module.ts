/*
 * Connects the parts of the host at startup and translates their events into events for
 * `WindowSwitchModule`, which arranges the windows. The configuration has to load first, because
 * `WindowSwitchModule` reads the login address from it. Listeners are connected before
 * `WindowSwitchModule.init` starts to act on the window state, so that they don't miss events from
 * the first window. Command lines, links from the operating system and the launch link all end in
 * `handleAssociatedProtocol`.
 */
import { app, systemPreferences } from 'electron';
import { filter } from 'rxjs';
import { AssociatedProtocol } from '../app/200_core/associated-protocol/associated-protocol';
import { WebphoneState } from '../app/200_core/associated-protocol/webphone-state';
import { loadIpcHandlers, loadIpcWebContents } from '../app/200_core/bridge/load-ipc';
import { AuthWindowModule } from '../app/200_core/login/auth-window.module';
import { NotificationController } from '../app/200_core/notifications/notification.controller';
import { BrowserConfigModule } from '../app/200_core/page-origin/browser-config.module';
import { TrayModule } from '../app/200_core/tray/tray.module';
import { MainWindowModule } from '../app/200_core/windows/main-window.module';
import { WindowSwitchModule } from '../app/200_core/windows/window-switch.module';
import { ExitCode } from '../app/400_shared/helpers/exit-code.model';
import { ownArguments } from '../app/400_shared/helpers/own-arguments.model';

export class AppModule {
  /** `launchLink` is the link that started the application, or empty. */
  async init(launchLink: string): Promise<void> {
    // Without a configuration, the process ends before any window opens. `app.exit` doesn't end
    // this method, hence the `return`.
    try {
      await BrowserConfigModule.init();
    } catch (error) {
      console.error('[AppModule.Init]:', error);
      app.exit(ExitCode.EX_CONFIG);
      return;
    }
    // Must come before `WindowSwitchModule.init`, because it replaces the initial state from which
    // the first window is chosen.
    WindowSwitchModule.restore();
    loadIpcHandlers();
    TrayModule.init();
    this.initWindowController();
    this.initMainWindow();
    this.initAuthWindow();
    // Neither call is awaited, so a pending microphone question doesn't hold up the first window.
    if (process.platform === 'darwin') {
      void AssociatedProtocol.register();
      void this.ensureMicAccess();
    }
    WindowSwitchModule.init();
    if (launchLink !== '') this.handleAssociatedProtocol(launchLink);
  }

  private initWindowController(): void {
    const handleLastArgument = (commandLine: string[]) => {
      const lastArgument = ownArguments(commandLine, app.isPackaged).at(-1);
      this.handleAssociatedProtocol(lastArgument ?? '');
    };
    // `WindowSwitchModule.init` hasn't run yet, so no page window opens here: a change of state
    // waits in the `BehaviorSubject` until `init` subscribes.
    handleLastArgument(process.argv);
    app.on('second-instance', (_event, commandLine) => handleLastArgument(commandLine));
    app.on('open-url', (event, address) => {
      event.preventDefault();
      this.handleAssociatedProtocol(address);
    });
    // A listener replaces Electron's default of quitting when the last window closes, so
    // `trackWindowAllClosed` has to quit by itself.
    app.on('window-all-closed', () => this.trackWindowAllClosed());
    // On macOS, the user has clicked the application's icon in the Dock.
    app.on('activate', () => WindowSwitchModule.bringForward());
  }

  private initMainWindow(): void {
    MainWindowModule.created$.subscribe(loadIpcWebContents);
    MainWindowModule.authorizationNeeded$.subscribe((address) =>
      WindowSwitchModule.handle({ name: 'login-needed', address }),
    );
    MainWindowModule.loaded$
      .pipe(filter((isLoaded) => isLoaded))
      .subscribe(() => WindowSwitchModule.handle({ name: 'loaded', page: 'main' }));
    MainWindowModule.failed$.subscribe((reason) => {
      console.error('[AppModule.InitMainWindow]: The page has failed:', reason);
      WindowSwitchModule.handle({ name: 'failed', page: 'main' });
    });
    // The softphone goes away with its page, so numbers that arrive from now on wait until the
    // next page reports `init:webphone`.
    MainWindowModule.pageLeft$.subscribe(() => {
      WebphoneState.updateInitializedState(false);
      NotificationController.closeAll();
    });
  }

  private initAuthWindow(): void {
    AuthWindowModule.authData$.subscribe((login) =>
      WindowSwitchModule.handle({ name: 'logged-in', login }),
    );
    AuthWindowModule.loaded$.subscribe(() =>
      WindowSwitchModule.handle({ name: 'loaded', page: 'login' }),
    );
    AuthWindowModule.failed$.subscribe((reason) => {
      console.error('[AppModule.InitAuthWindow]: The login page has failed:', reason);
      WindowSwitchModule.handle({ name: 'failed', page: 'login' });
    });
  }

  /**
   * On macOS, applications keep running without windows, so there only the state changes, and
   * `activate` can bring the application back.
   */
  private trackWindowAllClosed(): void {
    WindowSwitchModule.handle({ name: 'closed' });
    if (process.platform !== 'darwin') app.quit();
  }

  /**
   * Shows the application. If the argument is a phone link, passes its number to the softphone.
   * Returns false, without showing the application, if a link has an unknown scheme or no number.
   */
  private handleAssociatedProtocol(argument: string): boolean {
    // A failure in the handler is only logged, and the application still comes to the front, as
    // for an argument that isn't a link.
    try {
      // A Windows path looks like a URL with a one-letter scheme.
      const isWindowsPath = /^[a-z]:/i.test(argument);
      const isLink = !isWindowsPath && URL.canParse(argument);
      if (isLink) {
        const isAccepted = AssociatedProtocol.handler(new URL(argument));
        if (!isAccepted) return false;
      }
    } catch (error) {
      console.warn('[AppModule.HandleAssociatedProtocol]:', error);
    }
    WindowSwitchModule.bringForward();
    return true;
  }

  /**
   * macOS asks the user only once: after a refusal, `askForMediaAccess` gives false without a
   * dialog.
   */
  private async ensureMicAccess(): Promise<void> {
    if (systemPreferences.getMediaAccessStatus('microphone') === 'granted') return;
    const isGranted = await systemPreferences.askForMediaAccess('microphone');
    console.log('Microphone access: ', isGranted);
  }
}
