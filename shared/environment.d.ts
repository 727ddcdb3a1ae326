// What browsers, frames and Node all offer although it is not part of the language itself.
declare function structuredClone<T>(value: T): T;
