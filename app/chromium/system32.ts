/**
 * Where Windows has its own programs. One that is called by its mere name is first looked for where the
 * user is, which can be among files that came with a figure.
 */
export const system32 = `${process.env.SystemRoot ?? 'C:\\Windows'}\\System32`
