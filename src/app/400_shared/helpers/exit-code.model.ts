/** Exit codes of the process, with the names and values of the BSD header `sysexits.h`. */
export const ExitCode = { EX_SOFTWARE: 70, EX_CONFIG: 78 } as const;
