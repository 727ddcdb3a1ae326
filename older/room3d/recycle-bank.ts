/*
 * Plays the scene in which the mascot turns the played cards into a new bank. One share of the
 * duration, from 0 to 1, drives everything: mascot and cards each get their place from it, so no
 * state is carried from frame to frame except the starting time. The animation is registered as
 * the room's action, and both its natural end and a cancel run through the same clean-up, which
 * also settles the promise.
 */
import { BoxGeometry, Group, MeshStandardMaterial, Vector3 } from 'three';
import { wantsMotion } from '../../app/table/calls/place';
import { clamp } from '../../shared/values';
import { pilePlaces } from './overlay';
import { addPart } from './parts';
import { slot } from './pieces';
import type { Room } from './record';
import { isSalonView, shownSalon } from './salon';

const CARDS = 9;

/** From one place to another, slow at both ends, over an arc. */
function blend(from: Vector3, to: Vector3, share: number, arc: number): Vector3 {
  const t = clamp(share, 0, 1);
  // Smoothstep: a quarter of the time covers only about 16 percent of the way, half the time
  // exactly half. The arc is highest at that midpoint and zero at both ends.
  const place = from.clone().lerp(to, t * t * (3 - 2 * t));
  place.y += Math.sin(Math.PI * t) * arc;
  return place;
}

function stack(room: Room) {
  const paper = new MeshStandardMaterial({ color: 0xe5dac0, roughness: 0.9 });
  const color = slot('back', shownSalon(room).back).color || 0x7b3141;
  const back = new MeshStandardMaterial({ color, roughness: 0.7 });
  const geometry = new BoxGeometry(0.3, 0.014, 0.43);
  const group = new Group();
  // A box takes its materials in the order right, left, top, bottom, front, back, so the third one
  // puts the card's back face up.
  for (let card = 0; card < CARDS; card++)
    addPart(group, geometry, [paper, paper, back, paper, paper, paper], [0, card * 0.015, 0]);
  return {
    group,
    release() {
      for (const part of [geometry, paper, back]) part.dispose();
    },
  };
}

/**
 * The mascot hops to the played cards, shuffles them and carries them to the bank. Answers whether it did, also when it
 * was interrupted; it never starts where nobody wants motion.
 */
export function recycleBank(room: Room, duration: number): Promise<boolean> {
  if (!room.isReady || isSalonView(room) || !room.host?.isConnected || !wantsMotion())
    return Promise.resolve(false);
  // This has to come before the mascot's place is read: cancelling puts it back, and a home taken
  // in the middle of a hop would become its resting place.
  room.action?.cancel();
  const mascot = room.furniture.children.find(({ userData }) => userData.sceneKey === 'mascot');
  if (!mascot) return Promise.resolve(false);

  const home = mascot.position.clone();
  const turn = mascot.rotation.clone();
  const { top: pile, bank } = pilePlaces(room);
  const near = pile.clone().add(new Vector3(-0.5, 0.12, 0.1));
  const drop = bank.clone().add(new Vector3(-0.4, 0.13, 0));
  const { group: cards, release } = stack(room);
  cards.visible = false;
  room.scene.add(cards);

  const mascotAt = (t: number) => {
    // Hop to the pile until 0.25, bob there until 0.68, carry the cards until 0.87, then go home.
    // The cards travel in the same stretch from 0.68 to 0.87.
    if (t < 0.25) return blend(home, near, t / 0.25, 0.45);
    if (t < 0.68) return near.clone().setY(near.y + Math.sin(45 * t) * 0.025);
    if (t < 0.87) return blend(near, drop, (t - 0.68) / 0.19, 0.14);
    return blend(drop, home, (t - 0.87) / 0.13, 0.3);
  };
  const cardsAt = (t: number) =>
    t < 0.68 ? pile.clone().setY(pile.y + (t > 0.3 ? 0.18 : 0)) : blend(pile, bank, (t - 0.68) / 0.19, 0.3);

  return new Promise((resolve) => {
    function end(): void {
      mascot!.position.copy(home);
      mascot!.rotation.copy(turn);
      cards.removeFromParent();
      release();
      room.action = undefined;
      room.requestDraw();
      resolve(true);
    }

    let started: number | undefined;
    function update(time: number): void {
      // The clock starts with the first frame that arrives, so waiting for it costs nothing of the
      // animation.
      started ??= time;
      const t = Math.min(1, (time - started) / duration);
      if (t === 1) {
        end();
        return;
      }
      mascot!.position.copy(mascotAt(t));
      // The first sine falls to zero at 0.15 and stays there, which confines the shake to the
      // take-off.
      const gesture = Math.sin(Math.PI * Math.min(1, t / 0.15)) * Math.sin(50 * t) * 0.04;
      mascot!.rotation.set(-Math.sin(Math.PI * t) * 1.1, turn.y + gesture, Math.sin(40 * t) * 0.035);
      cards.visible = t > 0.24 && t < 0.9;
      cards.position.copy(cardsAt(t));
      const isShuffled = t >= 0.4 && t < 0.68;
      cards.children.forEach((card, index) => {
        card.rotation.y = isShuffled ? Math.sin(75 * t + 0.6 * index) * 0.35 : 0;
        card.position.x = isShuffled ? Math.sin(65 * t + index) * 0.08 : 0;
      });
    }

    room.action = { update, cancel: end };
    room.requestDraw();
  });
}
