/** The brain's knowledge test tool. Only `knowsAsk` asks the AI; no chat is written and no bar moves. */
import type { BuildRequest } from '../../../core/brain/developer';
import type { Commands } from '../commands/table';
import { knowsTool } from '../prompt-tool/tool';

export const knowledgeCommands: Commands = {
  knowsPlant: (record: object) => knowsTool().plant(record),
  knowsPrompt: (record: BuildRequest) => knowsTool().prompt(record),
  knowsAsk: (record: BuildRequest) => knowsTool().ask(record),
  knowsDecide: (record: object) => knowsTool().decide(record),
  knowsHop: (record: object) => knowsTool().hop(record),
  knowsAge: (record: object) => knowsTool().age(record),
  knowsBelief: (record: object) => knowsTool().belief(record),
  knowsCaps: () => knowsTool().caps(),
  knowsRun: (record: object) => knowsTool().run(record),
  knowsDrop: () => knowsTool().drop(),
};
