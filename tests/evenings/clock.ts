interface Alarm {
  time: number;
  order: number;
  run: () => unknown;
}

/** What Node still has to do at once: promises, and whatever they lead to. */
const settle = () => new Promise<void>((resolve) => setImmediate(resolve));

/** One time for every page and for the server. It stands still while somebody works, and then jumps to the next alarm. */
export class Clock {
  time: number;
  #alarms: Alarm[] = [];
  #orders = 0;

  constructor(start: number) {
    this.time = start;
  }

  /** Alarms of the same moment ring in the order in which they were set. */
  after(ms: number, run: () => unknown): () => void {
    const alarm = { time: this.time + Math.max(0, Math.ceil(Number(ms) || 0)), order: this.#orders++, run };
    let place = this.#alarms.length;
    while (place > 0 && this.#alarms[place - 1]!.time > alarm.time) place--;
    this.#alarms.splice(place, 0, alarm);
    return () => {
      const index = this.#alarms.indexOf(alarm);
      if (index >= 0) this.#alarms.splice(index, 1);
    };
  }

  /** Lets everything happen that happens within this time. */
  async pass(ms: number): Promise<void> {
    const end = this.time + ms;
    await settle();
    while (this.#alarms.length && this.#alarms[0]!.time <= end) {
      const alarm = this.#alarms.shift()!;
      this.time = Math.max(this.time, alarm.time);
      await alarm.run();
      await settle();
    }
    this.time = end;
  }
}
