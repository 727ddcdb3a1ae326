import type { Look } from './player';

type Standing = 'there' | 'gone' | 'either';

/** Holds a value that was there before anybody chose one. */
const ALL = 'all';
/** Holds one that may be found or not. */
const PERHAPS = 'perhaps';

interface Thing {
  standing: Standing;
  /** The devices on which the player has taken it away. */
  removedOn: Set<string>;
}

/**
 * What must be found of a player's things once everything is quiet. It knows nothing of how they are kept: whatever was
 * added is there until somebody takes it away, and of each choice the last one counts. Two devices that don't know of each
 * other may both have made a last one.
 */
export class Belongings {
  #things = new Map<string, Thing>();
  /** Every value that a choice has had, and the devices on which it is the last one. */
  #choices = new Map<string, Map<unknown, Set<string>>>();

  /** What is there before the player has done anything. */
  constructor({ choices }: Pick<Look, 'choices'>) {
    for (const [name, value] of Object.entries(choices)) this.#holders(name, value).add(ALL);
  }

  copy(): Belongings {
    const other = new Belongings({ choices: {} as never });
    for (const [name, thing] of this.#things)
      other.#things.set(name, { ...thing, removedOn: new Set(thing.removedOn) });
    for (const [name, values] of this.#choices)
      for (const [value, devices] of values)
        other.#choices.set(name, (other.#choices.get(name) ?? new Map()).set(value, new Set(devices)));
    return other;
  }

  add(name: string): void {
    this.#things.set(name, { standing: 'there', removedOn: new Set() });
  }

  remove(name: string, device: string): void {
    const { removedOn } = this.#things.get(name) ?? { removedOn: new Set() };
    this.#things.set(name, { standing: 'gone', removedOn: removedOn.add(device) });
  }

  choose(name: string, before: unknown, value: unknown, device: string): void {
    const former = this.#holders(name, before);
    // What another device has chosen is given up with it, but not what both have chosen without knowing.
    if (!former.delete(device)) former.clear();
    this.#holders(name, value).add(device);
  }

  #holders(name: string, value: unknown): Set<string> {
    const values = this.#choices.get(name) ?? new Map<unknown, Set<string>>();
    this.#choices.set(name, values);
    const devices = values.get(value) ?? new Set();
    values.set(value, devices);
    return devices;
  }

  /** Nobody can tell to whom this belongs: it was done while the player was changing. */
  doubt(thing: string): void {
    this.#things.set(thing, { standing: 'either', removedOn: new Set() });
  }

  doubtChoice(name: string, value: unknown): void {
    this.#holders(name, value).add(PERHAPS);
  }

  /** "Garder mes choix de cet appareil". */
  keepOwn(mine: Look, theirs: Look, isFirstMeeting: boolean, device: string): void {
    for (const name of mine.things) {
      const thing = this.#things.get(name);
      // Another device has taken it away, and the account may not have heard of that yet.
      const isAwaited = thing?.removedOn.size && theirs.things.includes(name);
      if (isAwaited) thing.standing = 'either';
      else this.add(name);
    }
    for (const name of theirs.things) if (!mine.things.includes(name)) this.#loosen(name);
    for (const [name, value] of Object.entries(mine.choices)) {
      const other = theirs.choices[name as keyof Look['choices']];
      if (value === other) continue;
      const own = this.#holders(name, value);
      if (isFirstMeeting || own.has(device)) this.#holders(name, other).clear();
      own.add(device);
    }
  }

  /** "Utiliser la sauvegarde du compte": this device takes it as it is. */
  takeTheirs(mine: Look, theirs: Look, account: Look, device: string): void {
    for (const name of mine.things) if (!theirs.things.includes(name)) this.#loosen(name);
    for (const name of theirs.things) {
      const thing = this.#things.get(name);
      if (thing?.standing !== 'gone' || !thing.removedOn.delete(device) || thing.removedOn.size) continue;
      thing.standing = account.things.includes(name) ? 'there' : 'either';
    }
    for (const [name, value] of Object.entries(mine.choices)) {
      const other = theirs.choices[name as keyof Look['choices']];
      if (value === other) continue;
      this.#holders(name, value).delete(device);
      this.doubtChoice(name, other);
    }
  }

  /** The player signs out before they have answered: what only this device held is put away with its copy. */
  leaveOpen(mine: Look, theirs: Look): void {
    for (const name of mine.things) if (!theirs.things.includes(name)) this.#loosen(name);
    for (const name of theirs.things)
      if (!mine.things.includes(name) && this.#things.has(name)) this.doubt(name);
    for (const [name, value] of Object.entries(theirs.choices)) this.doubtChoice(name, value);
  }

  #loosen(name: string): void {
    const thing = this.#things.get(name);
    if (thing?.standing === 'there') thing.standing = 'either';
  }

  /** What is wrong with what is there. */
  faults({ things, choices }: Look): string[] {
    const all = [...this.#things];
    const lost = all.filter(([name, { standing }]) => standing === 'there' && !things.includes(name));
    const back = all.filter(([name, { standing }]) => standing === 'gone' && things.includes(name));
    const strange = things.filter((name) => !this.#things.has(name));
    const twice = things.filter((name, index) => things.indexOf(name) !== index);
    const wrong = Object.entries(choices).filter(([name, value]) => !this.#holders(name, value).size);
    return [
      ...lost.map(([name]) => `${name} is lost`),
      ...back.map(([name]) => `${name} is back, though it was taken away`),
      ...strange.map((name) => `${name} belongs to somebody else`),
      ...twice.map((name) => `${name} is there twice`),
      ...wrong.map(([name, value]) => {
        const last = [...this.#choices.get(name)!].filter(([, devices]) => devices.size);
        return `${name} is ${value}, but was last ${last.map(([value]) => value).join(' or ')}`;
      }),
    ];
  }
}
