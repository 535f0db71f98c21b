/*
 * Gathers icons of the Phosphor set as SVG source and wraps one in an element on request. The raw
 * suffix makes the bundler hand over a file's text instead of its address, so the drawing becomes
 * part of the page and takes on its styles, which an img element would not allow.
 */
import back from '@phosphor-icons/core/assets/bold/caret-left-bold.svg?raw';
import close from '@phosphor-icons/core/assets/bold/x-bold.svg?raw';
import battery from '@phosphor-icons/core/assets/fill/battery-high-fill.svg?raw';
import briefcase from '@phosphor-icons/core/assets/fill/briefcase-fill.svg?raw';
import calendar from '@phosphor-icons/core/assets/fill/calendar-dots-fill.svg?raw';
import camera from '@phosphor-icons/core/assets/fill/camera-fill.svg?raw';
import signal from '@phosphor-icons/core/assets/fill/cell-signal-full-fill.svg?raw';
import cloud from '@phosphor-icons/core/assets/fill/cloud-fill.svg?raw';
import rain from '@phosphor-icons/core/assets/fill/cloud-rain-fill.svg?raw';
import cloudSun from '@phosphor-icons/core/assets/fill/cloud-sun-fill.svg?raw';
import smartphone from '@phosphor-icons/core/assets/fill/device-mobile-fill.svg?raw';
import mail from '@phosphor-icons/core/assets/fill/envelope-simple-fill.svg?raw';
import skip from '@phosphor-icons/core/assets/fill/fast-forward-fill.svg?raw';
import family from '@phosphor-icons/core/assets/fill/house-line-fill.svg?raw';
import map from '@phosphor-icons/core/assets/fill/map-pin-fill.svg?raw';
import moon from '@phosphor-icons/core/assets/fill/moon-stars-fill.svg?raw';
import music from '@phosphor-icons/core/assets/fill/music-notes-fill.svg?raw';
import news from '@phosphor-icons/core/assets/fill/newspaper-fill.svg?raw';
import pause from '@phosphor-icons/core/assets/fill/pause-fill.svg?raw';
import phone from '@phosphor-icons/core/assets/fill/phone-fill.svg?raw';
import play from '@phosphor-icons/core/assets/fill/play-fill.svg?raw';
import sliders from '@phosphor-icons/core/assets/fill/sliders-horizontal-fill.svg?raw';
import snow from '@phosphor-icons/core/assets/fill/snowflake-fill.svg?raw';
import sun from '@phosphor-icons/core/assets/fill/sun-fill.svg?raw';
import friends from '@phosphor-icons/core/assets/fill/users-three-fill.svg?raw';
import { make } from './dom';

/**
 * The keys are this page's own names for what a picture is used for, not Phosphor's: family draws
 * a house and skip a fast-forward sign. A picture can therefore be swapped in its import without
 * touching any caller. The texts are set as innerHTML, so each entry has to be SVG markup.
 */
const GLYPHS = {
  back,
  close,
  battery,
  briefcase,
  calendar,
  camera,
  cloud,
  cloudSun,
  family,
  friends,
  mail,
  map,
  moon,
  music,
  news,
  pause,
  phone,
  play,
  rain,
  signal,
  skip,
  sliders,
  smartphone,
  snow,
  sun,
};

/**
 * Taken from the keys above, so a new entry there is at once a valid name, and a misspelt one
 * fails the type check wherever it is used.
 */
export type Glyph = keyof typeof GLYPHS;

/** A small picture in the colour and size of the text around it. */
export const glyph = (name: Glyph): HTMLElement => make('i', { className: 'glyph', innerHTML: GLYPHS[name] });
