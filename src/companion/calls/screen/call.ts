/** The Call screen. It only draws the call's state; its buttons ask the engine. */
import { defineScreen } from '../../../chrome/screens';
import { $, isHidden, setHidden, setNote, setText } from '../../../core/basics/dom';
import { voiceSettings } from '../../speech/ports';
import { start } from '../dial';
import { hangUp } from '../hang-up';
import { showCall } from '../open';
import { dropUnseen, press } from '../recording';
import { type Act, call, inCall, lastedMs, type Phase, peerName, playedZoi } from '../state';
import { drawRecent } from './history';
import { duration } from './labels';
import { flash, leaveGhost, replay } from './motion';
import { fillMono, paintBack, pictureOf } from './picture';
import { liveLines } from './transcript';

const SWAP_MS = 280;
const PICKED_MS = 900;
/** In which the second tap of a double one on End would open a recent call. */
const SECOND_TAP_MS = 400;

/** The state line, and the record button's label and look. */
const ACTS: Record<Act, { state: string; label: string; look: string }> = {
  ready: { state: 'Connected', label: 'Press to record', look: '' },
  starting: { state: 'Getting ready...', label: 'Wait...', look: 'on starting' },
  listening: { state: 'Listening...', label: 'Press to send', look: 'on' },
  thinking: { state: '{name} is thinking...', label: '...', look: 'wait' },
  speaking: { state: '{name} is speaking', label: 'Interrupt', look: '' },
};

/**
 * The acts that also mark the whole screen with an "ac-" class. In the other two, ready and
 * starting, none of these classes is set.
 */
const SCREEN_ACTS: Act[] = ['listening', 'thinking', 'speaking'];

/**
 * The phase that the page's classes and blocks stand for now. It is compared with call.phase on
 * every redraw, so the change of phase is played once and not each time. The markup has to start
 * out with "ph-idle" to match, because classList.replace does nothing when the old class is
 * absent.
 */
let phaseShown: Phase = 'idle';

function stateLine(): string {
  if (call.phase === 'live') return ACTS[call.act].state.replace('{name}', peerName);
  if (call.phase === 'idle') return 'Tap to call';
  return call.ringing ? 'Ringing...' : 'Calling...';
}

function drawState(): void {
  const { label, look } = ACTS[call.act];
  // Compared before the text is set: afterwards the two would be equal and the change would never
  // flash.
  if ($('cl-state').textContent !== stateLine()) flash($('cl-state'), 'cl-swap', SWAP_MS);
  setText($('cl-state'), stateLine());
  setText($('cl-ptt-label'), label);
  // The class is written whole, which drops the look of the act before. While openingDue is set
  // press() starts no recording, so the button looks like waiting whatever the act.
  $('cl-ptt').className = `cl-round cl-ptt ${call.openingDue ? 'wait' : look}`;
  for (const act of SCREEN_ACTS) $('scr-call').classList.toggle(`ac-${act}`, call.act === act);
}

function drawHero(): void {
  const played = call.owner ?? playedZoi();
  // Outside a call the last peer stays in view until showCall clears it, and without one the
  // played Zoi is shown.
  const other = inCall() ? call.peer : call.lastPeer;
  const [name, picture] = [other?.name || played.name, pictureOf((other ?? played).id)];
  setText($('cl-name'), name);
  fillMono($('cl-mono'), name, picture);
  void paintBack($('cl-bg-photo'), picture);
}

function drawNote(): void {
  // A note that is already showing is left alone, so that redraws for other reasons do not replay
  // its entrance.
  const isNew = call.note && (isHidden($('cl-alert')) || $('cl-alert').textContent !== call.note);
  if (isNew || !call.note) setNote('cl-alert', call.note);
  if (isNew) replay($('cl-alert'), 'cl-in');
}

function holdTaps(controls: HTMLElement): void {
  controls.style.pointerEvents = 'none';
  setTimeout(() => controls.style.removeProperty('pointer-events'), SECOND_TAP_MS);
}

function enterPhase(from: Phase, to: Phase): void {
  const idle = to === 'idle';
  // This comes before the class changes and the live block is hidden, since the ghost is made from
  // that block and the old phase's class.
  const fading = idle && leaveGhost($('cl-live'), `ph-${from}`);
  $('scr-call').classList.replace(`ph-${from}`, `ph-${to}`);
  if (to === 'live') flash($('scr-call'), 'cl-picked', PICKED_MS);
  setHidden($('cl-idle'), !idle);
  setHidden($('cl-live'), idle);
  if (idle) holdTaps($('cl-idle'));
  $('cl-idle').classList.toggle('cl-late', fading);
  // Going from one phase of a call to another keeps the live block up, so only a change to or from
  // idle replays an entrance.
  if (idle || from === 'idle') replay($(idle ? 'cl-idle' : 'cl-live'), 'cl-in');
  replay($('cl-hero'), 'cl-settle');
  phaseShown = to;
}

function drawIdle(): void {
  // A call can have ended itself and left no lastPeer. The again button then passes null to start,
  // just as the start button does.
  const again = call.lastPeer !== null || call.endedItself;
  setHidden($('cl-go'), again);
  setHidden($('cl-again'), !again);
  drawRecent();
  voiceSettings.drawListen();
}

function drawTimer(): void {
  setHidden($('cl-timer'), call.phase !== 'live');
  // Whole seconds only: 61,900 ms counts as 61.
  setText($('cl-timer'), duration(Math.floor(lastedMs() / 1000)));
}

function wireButtons(): void {
  $('cl-start').addEventListener('click', () => start(null));
  $('cl-again-btn').addEventListener('click', () => start(call.lastPeer));
  // Wrapped because hangUp takes an error text first and would otherwise be handed the click
  // event.
  $('cl-end').addEventListener('click', () => hangUp());
  $('cl-ptt').addEventListener('contextmenu', (event) => event.preventDefault());
  // The press counts as the finger lands. A click would need the finger to lift, and that is lost
  // when the phone cancels the touch.
  $('cl-ptt').addEventListener('pointerdown', (event) => {
    event.preventDefault();
    press();
  });
  document.addEventListener('visibilitychange', dropUnseen);
}

export function installCallScreen(): void {
  const drawTranscript = liveLines($('cl-lines'));
  wireButtons();
  defineScreen({
    name: 'call',
    needs: ['profile', 'ai'],
    onShow: showCall,
    // No microphone may stay open where its End button is out of sight.
    onLeft: () => hangUp(),
    redraw() {
      // The phase goes first, so that the right block is showing before its contents are drawn.
      if (call.phase !== phaseShown) enterPhase(phaseShown, call.phase);
      if (!inCall()) drawIdle();
      drawState();
      drawHero();
      drawNote();
      drawTimer();
      drawTranscript(call.lines);
    },
  });
}
