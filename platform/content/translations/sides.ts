/** Names of paired structures with their side: "Fémur izquierdo", "Lobe gauche du foie". */
import type { Language } from "./names.ts";

/** For the left and the right: masculine and feminine, then both in the plural. */
type Forms = readonly [left: string, right: string];

interface Grammar {
  forms: Forms;
  /** Feminine nouns, by their first letters or their ending. */
  feminine: RegExp;
  plural: RegExp;
  /** What the side stands before: "of the liver", but not "of Achilles". */
  complement: RegExp;
}

/** Adjectives of size that may stand before the noun. */
const SIZE = /^(?:gran|grande|grand|petit|piccolo|long|court|moyen|medio) /i;

const GRAMMARS: Partial<Record<Language, Grammar>> = {
  es: {
    forms: ["izquierdo izquierda izquierdos izquierdas", "derecho derecha derechos derechas"],
    feminine: /(?:(?<!iliopso)as?|ción|raíz|falanges?)$/i,
    plural: /(?<!^(?:b[ií]cep|tr[ií]cep|deltoide|iliopsoa|escafoide|cuboide|iri|pelvi))s$/i,
    complement: /(?=[:,]| del? (?:l[ao]s? )?\p{Ll})/u,
  },
  fr: {
    forms: ["gauche gauche gauches gauches", "droit droite droits droites"],
    feminine:
      /^(?:artère|bronche|capsule|clavicule|corde|côte|éminence|fibula|glande|oreille|oreillette|parotide|phalange|pupille|racine|rotule|scapula|trompe|ulna|veine|vésicule)s?$/i,
    plural:
      /^(?:artères|bronches|cordes|côtes|ganglions|interosseux|ligaments|muscles|nerfs|ongles|osselets|racines|rhomboïdes|scalènes|tendons|veines)$/i,
    complement: /(?= ?[:,]| (?:du|des) | de (?:la |l['’])?\p{Ll}| d['’]\p{Ll})/u,
  },
  it: {
    forms: ["sinistro sinistra sinistri sinistre", "destro destra destri destre"],
    feminine: /(?:a|^arterie|^cartilagin[ei]|^coste|^falang[ei]|^iride|^parotide|^radic[ei]|^unghie|^vene)$/i,
    plural: /(?:i|^arterie|^coste|^unghie|^vene)$/i,
    complement: /(?=[:,]| de(?:i|gli|l|lla|lle|llo) | dell['’]| di \p{Ll}| d['’]\p{Ll})/u,
  },
  pt: {
    forms: ["esquerdo esquerda esquerdos esquerdas", "direito direita direitos direitas"],
    feminine: /(?:(?<!iliopso)as?|ção|raiz|íris|cartilage(?:m|ns)|falanges?)$/i,
    plural: /(?<!^(?:b[ií]cep|tr[ií]cep|iliopsoa|[ií]ri|tálu))s$/i,
    complement: /(?=[:,]| d[ao]s? | de \p{Ll})/u,
  },
};

/** A whole name's noun decides the ending; without rules for the language the side follows after a comma. */
export function withSide(language: Language, name: string, side: "Left" | "Right"): string {
  const grammar = GRAMMARS[language];
  if (!grammar) return `${name}, ${side === "Left" ? "צד שמאל" : "צד ימין"}`;
  const noun = name.replace(SIZE, "").split(/[ :]/)[0];
  const form = (grammar.feminine.test(noun) ? 1 : 0) + (grammar.plural.test(noun) ? 2 : 0);
  const adjective = grammar.forms[side === "Left" ? 0 : 1].split(" ")[form];
  const at = name.search(grammar.complement);
  return at < 0 ? `${name} ${adjective}` : `${name.slice(0, at)} ${adjective}${name.slice(at)}`;
}
