// What browsers, frames and Node all offer although it is not part of the language itself.
declare function structuredClone<T>(value: T): T;
declare class URL {
  constructor(address: string, base?: string);
  readonly protocol: string;
  readonly username: string;
  readonly password: string;
  readonly href: string;
}
declare function setTimeout(task: () => void, delay: number): unknown;
