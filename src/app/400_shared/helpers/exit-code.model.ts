/** Two of the BSD `sysexits.h`. */
export const ExitCode = { EX_SOFTWARE: 70, EX_CONFIG: 78 } as const;
