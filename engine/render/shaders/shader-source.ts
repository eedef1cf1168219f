import type { ShaderOptions } from "./shader-options";

export enum ShaderStage {
  vert = "vert",
  frag = "frag",
}

/**
 * Returns the text that stands for a chunk, and adds what the chunk needs to the stage.
 * The index selects one of several (a light, a plane, a texture layer); the stage defaults to the resolver's own.
 */
export type ChunkResolver = (name: string, index?: number, stage?: ShaderStage) => string;

export interface ChunkRecord {
  /** Text used wherever the chunk is referenced; the reference key when absent. */
  symbol?: string;
  /** Chunks that must stand before this one in the same stage. */
  requires?: string | string[];
  extensions?: string | string[];
  /** Declarations of the global scope, whole functions included. */
  declare?: string | string[];
  /** Statements of the main function. */
  main?: string | string[];
}

export type ChunkMaker = (
  stage: ShaderStage,
  index: number | undefined,
  options: ShaderOptions,
  resolve: ChunkResolver,
) => ChunkRecord | string | undefined;

/** A text is short for a record with that one declaration. */
export type ShaderChunk = string | ChunkRecord | ChunkMaker;

export type ChunkTable = Readonly<Record<string, ShaderChunk>>;

/** Gives the closing statements of each stage's main function. */
export interface ShaderEntry {
  vert: (resolve: ChunkResolver) => string;
  frag: (resolve: ChunkResolver) => string;
}

export interface ShaderSources {
  vert: string;
  frag: string;
}

export interface StageParts {
  extensions: string[];
  declare: string[];
  main: string[];
}

interface StageBuild {
  symbols: Map<string, string>;
  parts: StageParts;
  resolve: ChunkResolver;
}

/** Writes both sources of a program from the chunks that its entry refers to, directly or through other chunks. */
export function buildShaderSources(chunks: ChunkTable, entry: ShaderEntry, options: ShaderOptions): ShaderSources {
  const stages: Record<ShaderStage, StageBuild> = {
    [ShaderStage.vert]: startStage(ShaderStage.vert),
    [ShaderStage.frag]: startStage(ShaderStage.frag),
  };

  function startStage(own: ShaderStage): StageBuild {
    return {
      symbols: new Map(),
      parts: { extensions: [], declare: [], main: [] },
      resolve: (name, index, stage = own) => resolveChunk(stage, name, index),
    };
  }

  function resolveChunk(stage: ShaderStage, name: string, index?: number): string {
    const { symbols, parts, resolve } = stages[stage];
    const key = typeof index === "number" ? `${name}[${index}]` : name;
    const known = symbols.get(key);
    if (known !== undefined) return known;
    if (!Object.hasOwn(chunks, name)) throw new Error(`Unknown reference: '${name}'`);

    const chunk = chunks[name];
    const made = (typeof chunk === "function" ? chunk(stage, index, options, resolve) : chunk) ?? {};
    const record: ChunkRecord = typeof made === "string" ? { declare: made } : made;
    const symbol = record.symbol || key;
    symbols.set(key, symbol);
    for (const required of asList(record.requires)) if (required !== name) resolve(required);
    parts.extensions.push(...asList(record.extensions));
    parts.declare.push(...asList(record.declare));
    parts.main.push(...asList(record.main));
    return symbol;
  }

  const { vert, frag } = stages;
  const vertEnd = entry.vert(vert.resolve);
  const fragEnd = entry.frag(frag.resolve);
  // Added last: the fragment side may have put varying assignments into the vertex stage.
  vert.parts.main.push(vertEnd);
  frag.parts.main.push(fragEnd);
  return { vert: assembleShaderSource(vert.parts, options), frag: assembleShaderSource(frag.parts, options) };
}

const FLOAT_PRECISION = `
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
`;

/** Writes one stage's gathered parts as a complete source text. */
export function assembleShaderSource(parts: StageParts, options: Pick<ShaderOptions, "webGlVersion">): string {
  const version = options.webGlVersion >= 2 ? "#version 300 es\n" : "";
  return [
    version + parts.extensions.join("\n").trim(),
    FLOAT_PRECISION,
    sortDeclarations(parts.declare).join("\n").trim(),
    `\nvoid main() {\n${parts.main.join("\n")}\n}\n`,
  ].join("\n");
}

const DECLARATION_ORDER = ["struct", "attribute", "in", "uniform", "varying", "out", "const"];

/** Macros, then types, then variables, then functions; equal kinds keep their order, in which each follows what it uses. */
function sortDeclarations(declarations: string[]): string[] {
  return [...declarations].sort((a, b) => declarationRank(a) - declarationRank(b));
}

function declarationRank(text: string): number {
  if (text.startsWith("#define")) return -1;
  const keyword = /^\s*(\w+)\s/.exec(text)?.[1] ?? "";
  const rank = DECLARATION_ORDER.indexOf(keyword);
  return rank < 0 ? DECLARATION_ORDER.length : rank;
}

function asList(value: string | string[] | undefined): string[] {
  if (value === undefined) return [];
  return typeof value === "string" ? [value] : value;
}
