// The package contains no types. These are the functions that `tools/icons.ts` uses.
declare module 'pathkit-wasm' {
  export type Path = {
    transform(...matrix: number[]): void;
    stroke(options: { width: number; cap: unknown; join: unknown }): void;
    op(other: Path, operation: unknown): void;
    /** Each inner array is one command: its kind, such as `MOVE_VERB`, and then its coordinates. */
    toCmds(): number[][];
    delete(): void;
  };
  export type PathKit = {
    NewPath(): Path;
    FromSVGString(data: string): Path;
    StrokeCap: { ROUND: unknown };
    StrokeJoin: { ROUND: unknown };
    PathOp: { UNION: unknown; DIFFERENCE: unknown };
    MOVE_VERB: number;
    LINE_VERB: number;
    QUAD_VERB: number;
    CONIC_VERB: number;
    CUBIC_VERB: number;
    CLOSE_VERB: number;
  };
  export default function load(options: { wasmBinary: Uint8Array }): Promise<PathKit>;
}
