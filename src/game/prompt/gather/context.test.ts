/*
 * Builds the reply context of a staged chat and checks the record that comes out. The cases mostly
 * go the same way: set the game's answers and the contact entry, put in stub brain services, then
 * let Felix answer Mina through felixContext. The stubs return fixed or echoed values, so an
 * expected string shows which input reached which field. Scene, services and contact must be in
 * place before the context is built, since the gathering steps read them as they run.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { chatOf, felix, felixContext, mina, setScene, statsOf } from '../../../../tests/support/dm-scene';
import { FELIX, MINA, withBrain } from '../../../../tests/support/node';
import type { Tier } from '../../../core/brain/voice';
import { session } from '../../../core/session';
import { buildContext } from './context';

/**
 * Changes the first contact in place, so several calls in one test add up. Without a contact the
 * fields land on a throwaway object and no fact comes of them.
 */
const describeFelix = (more: object) => Object.assign(session.contacts[0] ?? {}, more);

// Vitest runs a function returned from beforeEach as a cleanup, so void drops what setScene
// returns.
beforeEach(() => void setScene());
afterEach(() => vi.useRealTimers());

describe('the burst', () => {
  it.each([
    [
      'passes over what never arrived',
      [felix('hi'), mina('a'), mina('lost', { rc: 'blocked' }), mina('b')],
      'a b',
    ],
    ['passes over notes and thoughts', [mina('a'), felix('hm', { k: 'thought' }), mina('b')], 'a b'],
    [
      "ends at the Zoi's own text, arrived or not",
      [mina('a'), felix('no', { rc: 'blocked' }), mina('b')],
      'b',
    ],
  ])('%s', async (_, msgs, said) => {
    // Echoes the burst it is handed, which makes the burst readable from the context. In the third
    // row the blocked "no" still cuts the burst and leaves "b"; dropping unarrived texts before
    // the cut would give "a b".
    withBrain({ HalcyraChat: { selfFacts: (_id, burst) => burst } });
    expect((await felixContext(chatOf(msgs))).selfFacts).toBe(said);
  });
});

describe('the facts', () => {
  it('keeps what changes apart from what stays', async () => {
    // Both values test the rounding: 41.5 becomes 42, and -0.5 becomes a negative zero, which
    // prints as 0.
    setScene(statsOf({ Friendship: 41.5, Romance: -0.5 }));
    describeFelix({
      relationship_label: 'Friend',
      job_name: 'Barista',
      job_rank_name: 'Lead',
      is_married: true,
    });
    // The site must turn up in neither list, because the contact entry may be hours old.
    describeFelix({ current_site: 'Corner Cafe' });
    // Seven days is the last that still counts as news; the next test has 8 and expects no
    // birthday line.
    withBrain({ HalcyraChat: { birthday: () => ({ days: 7, stage: 'Adult' }) } });
    // In a reply the weather is told only when the burst calls for it, hence the question about
    // rain. The "hi" of the next test gets the time and season alone.
    const ctx = await felixContext(chatOf([mina('is it going to rain?')]));
    expect(ctx.facts).toEqual([
      'Relationship to Mina Park: Friend',
      'Job: Barista (Lead)',
      'You are married.',
      "Mina Park's last birthday was 7 days ago (they grew into the Adult life stage).",
    ]);
    expect(ctx.factsNow).toEqual([
      'How you feel about Mina Park (relationship stats): Friendship 42, Romance 0',
      'It is 19:05 on Tuesday, weather outside: Clear, Spring.',
    ]);
  });

  it('prefers the live readout to the contact entry, and says the time once', async () => {
    describeFelix({ job_name: 'Barista', current_site: 'Corner Cafe' });
    // A filled "who" keeps the contact entry's job out of the facts. The world time line must
    // vanish from the live text, as factsNow already states the time.
    const live = { who: 'You are a chef.', now: 'World time: 19:05\nCooking' };
    withBrain({
      HalcyraChat: { context: (_id, done) => done(live), birthday: () => ({ days: 8, stage: 'Adult' }) },
    });
    expect(await felixContext(chatOf([mina('hi')]))).toMatchObject({
      facts: [],
      factsNow: ['It is 19:05 on Tuesday, Spring.'],
      live: 'You are a chef.\n\nCooking',
      liveNow: 'Cooking',
    });
  });

  // Sour is tested before faded romance, so a sour Sweetheart at 0 gets the sour note. Best Friend
  // at 0 stays plain when close, since romance counts only for a partner label.
  it.each<[string, number, Tier, string]>([
    ['Sweetheart', 0, 'friend', ' (in name only: no romance is left)'],
    ['Sweetheart', 0, 'sour', ' (in name only: things have gone sour between you)'],
    ['Best Friend', 0, 'sour', ' (in name only: things have gone sour between you)'],
    ['Best Friend', 0, 'close', ''],
    ['Sweetheart', 1, 'romance', ''],
  ])('%s at romance %d and tier %s', async (label, Romance, tier, note) => {
    setScene(statsOf({ Romance }));
    describeFelix({ game_label: label, relationship_label: '' });
    withBrain({ HalcyraVoice: { closeness: () => tier } });
    expect((await felixContext(chatOf([]))).facts).toEqual([`Relationship to Mina Park: ${label}${note}`]);
  });
});

describe('being together', () => {
  // Flat07 is missing from this list, so its row falls back to "the same place".
  const sites = { sites: [{ id: 'Cafe01', l10n: 'Corner Cafe' }] };
  const withFelix = [{ entity_id: 10 }];

  it.each([
    ['among the visitors', 'Cafe01', withFelix, '', 'Corner Cafe'],
    ['at a site without a name', 'Flat07', withFelix, '', 'the same place'],
    ['not by the contact entry, which may be hours old', 'Cafe01', [], 'Corner Cafe', ''],
    ['never outdoors', 'Park_Out01', withFelix, '', ''],
    ['never on a street', 'MainSTREET', withFelix, '', ''],
  ])('%s', async (_, site_id, visitors, current_site, place) => {
    setScene({ 'world.get_loaded_sites': sites, 'site.get_visitors': { site_id, visitors } });
    describeFelix({ current_site });
    // Only Mina has current looks, and her feelings come in two forms. Together, Felix gets the
    // coat and "worn out"; apart, only the lower-cased mood.
    withBrain({
      HalcyraLooks: { parts: async (id) => (id === MINA ? { current: 'a red coat' } : {}) },
      HalcyraChat: { feelings: () => 'worn out', feelingsData: async () => ({ mood: 'Tired' }) },
    });
    const ctx = await felixContext(chatOf([]));
    expect(ctx.factsNow.includes(`<dm.together place=${place}>`)).toBe(Boolean(place));
    expect([ctx.looks, ctx.otherFeelings]).toEqual(
      place
        ? [['<dm.look.theirNow looks=a red coat>'], 'worn out']
        : [['<dm.look.cantSee>'], 'Mina Park comes across as: tired'],
    );
  });
});

describe('what a reply may do', () => {
  it.each([
    ['a reply', '', null, { canAct: true, canBlock: true, bond: true, turn: { maxTexts: 2 } }],
    ['a first text', 'missed them', null, { canAct: false, canBlock: false, bond: false, turn: null }],
    ['an unblock decision', 'deciding', {}, { canAct: false, canBlock: false, bond: true, turn: null }],
  ])('%s', async (_, initiate, unblock, expected) => {
    // The empty HalcyraTextRead is needed: without that service readByCode leaves codeRead unset
    // even for a reply.
    withBrain({ HalcyraVoice: { plan: () => ({ maxTexts: 2 }) }, HalcyraTextRead: {} });
    const ctx = await felixContext(chatOf([mina('hi')]), { initiate, unblock });
    expect(ctx).toMatchObject(expected);
    // Sections, fields and codeRead are filled for replies alone, so all three must be missing
    // once there is an event.
    expect([ctx.sections, ctx.fields, ctx.codeRead].map(Boolean)).toEqual(Array(3).fill(!initiate));
  });

  it('asks the game nothing about somebody who is no Zoi', async () => {
    const { sandbox } = setScene();
    session.ownerId = 'preview';
    const ctx = await buildContext(chatOf([], { ids: ['preview', FELIX] }), FELIX, 'preview', null, {});
    expect(sandbox.commands()).toEqual([]);
    expect([ctx.canAct, ctx.bond, ctx.romanceOpen, ctx.fields]).toEqual([false, false, undefined, undefined]);
  });

  it("reads only the Zoi's texts since the last unblock, and their leanings only when there is trouble", async () => {
    setScene(statsOf({ Friendship: -20 }));
    withBrain({
      HalcyraTextRead: { trouble: (burst) => burst.includes('idiot') },
      HalcyraGoodWord: { leanOf: async () => ({ temper: 1 }) },
    });
    // Reading starts after the unblock note, so "stop it" no longer counts as a warning and only
    // "hello again" is left.
    const before = [felix('stop it'), felix('Felix unblocked Mina', { k: 'note' }), felix('hello again')];
    const calm = await felixContext(chatOf([...before, mina('sorry')], { blockTimes: { [FELIX]: 2 } }));
    expect(calm.codeRead).toMatchObject({ mine: ['hello again'], dials: {}, friendship: -20, times: 2 });
    // toMatchObject accepts extra keys, so this stricter check is what proves that no leanings
    // were read.
    expect(calm.codeRead?.dials).toEqual({});
    expect((await felixContext(chatOf([...before, mina('idiot')]))).codeRead?.dials).toEqual({ temper: 1 });
  });
});

describe('reads that go wrong', () => {
  const fail = () => Promise.reject(new Error('no'));

  it('goes on without those that have a fall-back, and counts an unread age as young', async () => {
    withBrain({
      HalcyraChat: { isYoung: fail, kinOf: fail, sharedKnowledge: fail },
      HalcyraVoice: { block: fail, plan: fail },
      HalcyraNewsAct: { asked: fail },
    });
    const expected = { young: true, kin: '', voice: '', turn: null, askedNote: '' };
    expect(await felixContext(chatOf([mina('hi')]))).toMatchObject(expected);
  });

  it('fails with the ages, and leaves the act note for the next attempt', async () => {
    const conv = chatOf([mina('hi')], { actNote: { who: FELIX, text: 'You made the tea.' } });
    // The age class has no fall-back, so the build rejects before its last step, the one that
    // takes the note off the chat. The second build succeeds, hands the note over and deletes it.
    withBrain({ HalcyraChat: { ageClass: fail } });
    await expect(felixContext(conv)).rejects.toThrow('no');
    withBrain({ HalcyraChat: {} });
    expect((await felixContext(conv)).actNote).toBe('You made the tea.');
    expect(conv.actNote).toBeUndefined();
  });

  it('waits out a pause for a silent live read, then a minute more at most', async () => {
    vi.useFakeTimers();
    // This context never calls done, so only the time limit can end the read.
    withBrain({ HalcyraChat: { context: () => {} } });
    session.clock.paused = true;
    const built = vi.fn();
    // Not awaited, because the build cannot finish until the fake clock is moved below.
    void felixContext(chatOf([])).then(built);
    // Five paused minutes use up none of the limit; one minute after the pause ends, the build
    // goes on with an empty readout.
    await vi.advanceTimersByTimeAsync(300_000);
    expect(built).not.toHaveBeenCalled();
    session.clock.paused = false;
    await vi.advanceTimersByTimeAsync(60_000);
    expect(built).toHaveBeenCalledWith(expect.objectContaining({ live: '', asleep: false }));
  });
});
