import { expect, it, vi } from "vitest";
import { midiToHz } from "../../audio/synth/notes";
import { BeatMusicPlanner, beatHitNote, stepAt, type BeatMusicState } from "../beat/music/backingTrack";
import { GameSound } from "./gameSound";

const rate = 24_000;

async function render(
  seconds: number,
  frame: (sound: GameSound, atS: number) => void,
  frameS = 1 / 60,
): Promise<Float32Array> {
  const context = new OfflineAudioContext(1, seconds * rate, rate);
  const sound = new GameSound(
    () => context,
    () => 0.5,
  );
  sound.setVolume(1);
  sound.setLive(true);
  frame(sound, 0);
  for (let i = 1; i * frameS < seconds; i++)
    void context.suspend(i * frameS).then(() => {
      frame(sound, i * frameS);
      return context.resume();
    });
  return (await context.startRendering()).getChannelData(0);
}

const peakOf = (data: Float32Array) => data.reduce((most, x) => Math.max(most, Math.abs(x)), 0);

it("lets effects be heard from its first moment on, and clips nothing when seven meet", async () => {
  const data = await render(2, (sound, atS) => {
    if (atS !== 0) return;
    for (let i = 0; i < 2; i++) {
      sound.thud(0.8);
      sound.power();
      sound.combo(10);
    }
    sound.levelUp();
  });
  expect(peakOf(data)).toBeGreaterThan(0.5);
  expect(peakOf(data)).toBeLessThan(1);
});

it("sleeps some time after a game, and loses no sound as it wakes", async () => {
  const context = new AudioContext();
  await context.suspend();
  vi.useFakeTimers();
  const [suspend, resume, tone] = [
    vi.spyOn(context, "suspend"),
    vi.spyOn(context, "resume"),
    vi.spyOn(OscillatorNode.prototype, "start"),
  ];
  const sound = new GameSound(() => context);
  sound.setLive(true);
  sound.beep(false);
  expect([resume.mock.calls.length, tone.mock.calls.length > 0]).toEqual([1, true]);
  sound.setLive(false);
  vi.advanceTimersByTime(3000);
  sound.setLive(true);
  vi.advanceTimersByTime(9000);
  expect(suspend).not.toHaveBeenCalled();
  sound.setLive(false);
  vi.advanceTimersByTime(9000);
  expect(suspend).toHaveBeenCalledOnce();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it.each([
  { pace: "usual", framesMs: [1000 / 59.94] },
  { pace: "slow", framesMs: [250] },
  { pace: "uneven", framesMs: [17, 17, 100, 17, 17, 300, 120] },
])("keeps the drum on its beat however late frames come: $pace pace", ({ framesMs }) => {
  const state: BeatMusicState = { t: 0, p: { bpm: 100, duration: 165 }, feverT: 0, combo: 0, sections: [{ t0: 0 }] };
  const beats: number[] = [];
  const planner = new BeatMusicPlanner({
    isLive: true,
    get now() {
      return clock;
    },
    kick: (at: number) => beats.push(clock + at),
    snare() {},
    hat() {},
    bass() {},
    pad() {},
    lead() {},
  } as unknown as GameSound);
  let clock = 5;
  for (let i = 0, playedS = 0; playedS < 20; i++) {
    const frameS = framesMs[i % framesMs.length] / 1000;
    playedS += frameS;
    clock = 5 + playedS + (i % 7 === 0 ? 0.006 : 0);
    state.t = Math.floor(playedS * 120) / 120;
    planner.plan(state, playedS - state.t, frameS);
  }
  const beatS = 60 / 100;
  const gaps = beats.slice(1).map((at, i) => at - beats[i]);
  expect(gaps.length).toBeGreaterThan(25);
  expect(Math.max(...gaps.map((gap) => Math.abs(gap - beatS)))).toBeLessThan(0.003);
});

/** How strong a tone is in a piece of sound. */
function strengthOf(hz: number, data: Float32Array): number {
  let [re, im] = [0, 0];
  for (const [i, x] of data.entries()) {
    re += x * Math.cos((2 * Math.PI * hz * i) / rate);
    im += x * Math.sin((2 * Math.PI * hz * i) / rate);
  }
  return Math.hypot(re, im);
}

it.each([0, 1, 2, 3])("lets a hit on lane %i be heard over the band at its fullest", async (lane) => {
  // The hit falls on the beat, where most instruments play at once.
  const [fromS, hitFrame] = [30, 36];
  const hitS = hitFrame / 60;
  const note = beatHitNote(lane, stepAt(fromS + hitS + 0.001, 100));
  const play = async (isHit: boolean) => {
    let music: BeatMusicPlanner | undefined;
    const data = await render(1, (sound, atS) => {
      music ??= new BeatMusicPlanner(sound);
      music.plan({
        t: fromS + atS,
        p: { bpm: 100, duration: 165 },
        feverT: 5,
        combo: 20,
        sections: [{ t0: 0 }, { t0: 20 }],
      });
      if (isHit && Math.round(60 * atS) === hitFrame) sound.pling(note);
    });
    return strengthOf(midiToHz(note), data.subarray(hitS * rate, (hitS + 0.15) * rate));
  };
  const [music, both] = await Promise.all([play(false), play(true)]);
  expect(both).toBeGreaterThan(10 * music);
});
