/** Stores whether the application is quitting. If not, closing the main window only hides it. */
export class TrayState {
  private static readonly state = { isQuit: false };

  static getValue(): Readonly<{ isQuit: boolean }> {
    return { ...this.state };
  }

  static updateIsQuit(isQuit: boolean): void {
    this.state.isQuit = isQuit;
  }
}
