import { type TestProject } from 'vitest/node';
import { startCloud } from './index.ts';

declare module 'vitest' {
  interface ProvidedContext {
    cloudAddress: string;
  }
}

/** Starts a cloud for the page's tests in the browser, which `inject` its address. */
export default async function setUp({ provide }: TestProject): Promise<() => Promise<void>> {
  const cloud = await startCloud();
  provide('cloudAddress', cloud.address);
  return () => cloud.stop();
}
