/** Runs the checks that are named on the command line, or all of them. */
import { LAYERS } from '../layers';
import { computedLengths } from './computed-lengths';
import { unknownIds } from './element-ids';
import { wrongImports } from './imports';
import { readSources, type Sources } from './sources';
import { plainWaits } from './time-marks';

const CHECKS: Record<string, (sources: Sources) => string[]> = {
  // Wrapped because wrongImports needs the table as well as the sources.
  layers: (sources) => wrongImports(sources, LAYERS),
  ids: unknownIds,
  waits: plainWaits,
  lengths: computedLengths,
};

const asked = process.argv.slice(2);
const sources = readSources('src');
/**
 * An unknown name becomes a fault itself, so a misspelt check fails the run instead of passing
 * unnoticed.
 */
const faults = (asked.length > 0 ? asked : Object.keys(CHECKS)).flatMap(
  (name) => CHECKS[name]?.(sources) ?? [`There is no check called ${name}.`],
);

if (faults.length > 0) {
  console.error(`${faults.join('\n\n')}\n\n${faults.length} to mend.`);
  // Setting the code, rather than calling `process.exit()`, lets the messages finish printing
  // first.
  process.exitCode = 1;
}
