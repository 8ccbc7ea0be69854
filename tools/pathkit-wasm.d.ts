// The package ships no types; these are the parts that the icons' tool uses.
declare module 'pathkit-wasm' {
  export type Path = {
    transform(...matrix: number[]): void;
    stroke(options: { width: number; cap: unknown; join: unknown }): void;
    op(other: Path, operation: unknown): void;
    /** Each command is a verb with its numbers. */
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
