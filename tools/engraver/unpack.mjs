// Takes verovio.wasm out of the package's JavaScript, and writes names.h: readable names for the module's
// imports and exports, which the package has shortened to a letter or two.
import fs from 'node:fs';

const loader = fs.realpathSync(`${process.argv[2]}/dist/verovio-module.mjs`);
const source = fs.readFileSync(loader, 'utf8');

const instantiate = WebAssembly.instantiate;
WebAssembly.instantiate = (bytes, imports) => {
  fs.writeFileSync('verovio.wasm', bytes);
  return instantiate(bytes, imports);
};
await (await import(loader)).default();

// How wasm2c spells a name in C.
const inC = name => name.replace(/[^A-Ya-z0-9_]/g, letter => 'Z' + letter.charCodeAt(0).toString(16).toUpperCase());

const lines = [];
for (const [, name, short] of source.matchAll(/Module\["_(\w+)"\]=wasmExports\["([^"]+)"\]/g))
  lines.push(`#define export_${name} Z_verovioZ_${inC(short)}`);
const [, constructors] = source.match(/function initRuntime\(\).*?wasmExports\["([^"]+)"\]\(\)/);
lines.push(`#define export_constructors Z_verovioZ_${inC(constructors)}`);
lines.push('#define export_memory Z_verovioZ_v');
const [, imports] = source.match(/var wasmImports=\{([^}]*)\}/);
for (const [, short, name] of imports.matchAll(/([\w$]+):_*(\w+)/g))
  lines.push(`#define import_${name} Z_aZ_${inC(short)}`);
fs.writeFileSync('names.h', lines.join('\n') + '\n');
