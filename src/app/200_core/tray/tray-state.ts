/**
 * Stores whether the application is quitting. Otherwise, the close box only hides the main window.
 */
export class TrayState {
  private static readonly state = { isQuit: false };

  static getValue(): Readonly<{ isQuit: boolean }> {
    return { ...this.state };
  }

  static updateIsQuit(isQuit: boolean): void {
    this.state.isQuit = isQuit;
  }
}
