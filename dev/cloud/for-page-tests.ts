import { type TestProject } from 'vitest/node';
import { startCloud } from './index.ts';

declare module 'vitest' {
  interface ProvidedContext {
    cloudAddress: string;
  }
}

/** Gives the page's tests in the browser a cloud, whose address they `inject`. */
export default async function setUp({ provide }: TestProject): Promise<() => Promise<void>> {
  const cloud = await startCloud();
  provide('cloudAddress', cloud.address);
  return () => cloud.stop();
}
