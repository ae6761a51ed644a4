// @ts-check
import { checkNode } from './setup.mjs';

// A step of its own before the other scripts: an old Node can't even read those, and would say only "SyntaxError".

checkNode();
