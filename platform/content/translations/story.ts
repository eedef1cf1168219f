/** The translation document of a story, matched with it by position. */
import type { SceneObject } from "../stories/document.ts";
import { nameIn } from "./names.ts";
import type { Language } from "./names.ts";
import { textIn } from "./texts.ts";

interface Block {
  markdown?: string;
}

interface Titled {
  title?: string;
  description?: string;
  contentBlocks?: Block[];
}

interface Question {
  type: string;
  questionPrompt: Block[];
  explanation: Block[];
  data: { options?: { label: string | Titled }[] };
}

export interface TranslatableStory {
  displayName: string;
  sceneGraph: SceneObject[];
  chapters: (Titled & { displayName: string; hotspots: Titled[]; quizQuestions: Question[] })[];
}

/** What has no translation keeps its English text. */
export function translation(story: TranslatableStory, language: Language): object {
  const say = (text: string): string => textIn(language, text) ?? nameIn(language, text) ?? text;
  const blocks = (list: Block[] = []): Block[] =>
    list.map(({ markdown }) => (markdown ? { markdown: say(markdown) } : {}));
  const titled = ({ title = "", description = "", contentBlocks }: Titled): Titled => ({
    title: say(title),
    description: say(description),
    contentBlocks: blocks(contentBlocks),
  });
  const objects: Record<string, string> = {};
  const collect = (object: SceneObject): void => {
    objects[object.objectId] = say(object.displayName);
    object.objects?.forEach(collect);
  };
  story.sceneGraph.forEach(collect);
  return {
    displayName: say(story.displayName),
    objects,
    chapters: story.chapters.map((chapter) => ({
      ...titled({ ...chapter, title: chapter.displayName }),
      annotations: [],
      hotspots: chapter.hotspots.map(titled),
      quizQuestions: chapter.quizQuestions.map((question) => ({
        questionPrompt: blocks(question.questionPrompt),
        explanation: blocks(question.explanation),
        data: {
          options:
            question.data.options?.map(({ label }) => ({
              label: typeof label === "string" ? say(label) : titled(label),
            })) ?? [],
        },
      })),
    })),
  };
}
