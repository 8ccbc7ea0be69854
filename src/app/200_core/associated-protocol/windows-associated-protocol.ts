/*
 * Writes the registry entries for the phone schemes by running reg.exe once per key or value. The
 * application's own entries come first, then the schemes in parallel, and in both steps the keys
 * are created before their values. A failing command rejects, which skips the steps that wait for
 * it, and register() turns this into false.
 */
import { execFile } from 'node:child_process';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { app } from 'electron';
import { environment } from '../../environment';
import { phoneSchemes } from './phone-link.model';
import {
  applicationValues,
  createRegistryKeys,
  keyArguments,
  protocolValues,
  valueArguments,
} from './windows-registry.model';

const { name } = environment.application;
const keys = createRegistryKeys(name);
/**
 * The full path to reg.exe is built from this folder, so finding it doesn't depend on the PATH
 * variable.
 */
const systemFolder = join(process.env['SystemRoot'] ?? 'C:\\Windows', 'System32');
const tag = '[WindowsAssociatedProtocol]:';

/**
 * Registers the URL schemes in Windows. Only the installer runs this, because the entries are
 * permanent.
 */
export class WindowsAssociatedProtocol {
  static async register(): Promise<boolean> {
    console.log(tag, 'Set regedit location', systemFolder);
    try {
      await this.registerApp();
      await Promise.all(phoneSchemes.map((scheme) => this.registerProtocol(scheme)));
      // The result is only logged. A return value of true means that the registry commands
      // succeeded.
      const isDefaultClient = app.setAsDefaultProtocolClient('brevane');
      console.log(tag, 'Set default protocol client', isDefaultClient);
      return true;
    } catch (error) {
      console.error(tag, error);
      return false;
    }
  }

  static unregister(): boolean {
    return app.removeAsDefaultProtocolClient('brevane');
  }

  private static async registerApp(): Promise<void> {
    const { CapabilitiesKey, URLAssociationsKey, RegisteredApplicationsKey } = keys;
    const baseKeys = [CapabilitiesKey, URLAssociationsKey, RegisteredApplicationsKey];
    await this.runReg(baseKeys.map(keyArguments));
    console.log(tag, 'Regedit base keys created');
    await this.runReg(applicationValues(name).map(valueArguments));
    console.log(tag, 'Regedit base values put');
  }

  private static async registerProtocol(scheme: string): Promise<void> {
    const schemeKeys = [keys.getDefaultIconKey(scheme), keys.getShellCommandKey(scheme)];
    await this.runReg(schemeKeys.map(keyArguments));
    console.log(tag, `Regedit keys for protocol ${scheme} created`);
    // The entries point to the executable that is running now, so they depend on where it is
    // located during registration.
    await this.runReg(protocolValues(name, scheme, process.execPath).map(valueArguments));
    console.log(tag, `Regedit values for protocol ${scheme} put`);
  }

  private static async runReg(commands: string[][]): Promise<void> {
    const reg = join(systemFolder, 'reg.exe');
    // execFile starts reg.exe without a shell, so each argument is passed on as it is. The
    // commands of one call run at the same time, so entries that depend on each other need
    // separate, awaited calls. An exit code other than 0 rejects.
    await Promise.all(commands.map((command) => promisify(execFile)(reg, command)));
  }
}
