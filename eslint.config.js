import angular from "angular-eslint";
import importX from "eslint-plugin-import-x";
import { createTypeScriptImportResolver } from "eslint-import-resolver-typescript";
import tseslint from "typescript-eslint";
import { layers } from "./tools/lint-layers.mjs";

/** The only imports that may point to a higher tier. */
const upwardImports = [
  // Types only: labels and questions are payloads of events that every tier fires.
  { from: "app/core/events/application-event-payloads", to: "app/story/" },
  // Closing a story clears the selected model.
  { from: "app/stage/cleanup.service", to: "app/bookmarks/bookmarks.actions" },
  // A module is saved with the view mode of the selected model.
  { from: "app/story/modules/module-saver.service", to: "app/bookmarks/bookmarks.selectors" },
  // Signing out ends the saving of a module.
  { from: "app/story/modules/modules.state", to: "app/auth/until-signed-out" },
  // A team's settings name its widget page.
  { from: "app/teams/organizations.state", to: "app/publish/embed/publish.actions" },
];

export default tseslint.config(
  { ignores: ["dist/", ".angular/", ".data/", ".cache/", "node_modules/", "vitest.config.ts"] },
  {
    files: ["**/*.ts"],
    extends: [tseslint.configs.recommended, tseslint.configs.stylistic],
    plugins: { "import-x": importX, local: { rules: { layers } } },
    languageOptions: {
      parserOptions: { project: ["tsconfig.json", "platform/tsconfig.json"], tsconfigRootDir: import.meta.dirname },
    },
    settings: {
      "import-x/extensions": [".ts"],
      "import-x/parsers": { "@typescript-eslint/parser": [".ts"] },
      "import-x/resolver-next": [
        createTypeScriptImportResolver({ project: "tsconfig.json", noWarnOnMultipleProjects: true }),
      ],
    },
    rules: {
      "local/layers": ["error", upwardImports],
      "import-x/no-cycle": ["error", { ignoreExternal: true, allowUnsafeDynamicCyclicDependency: true }],
      "@typescript-eslint/no-floating-promises": [
        "error",
        {
          allowForKnownSafeCalls: [
            { from: "package", package: "node:test", name: ["test", "it", "describe", "suite"] },
          ],
        },
      ],
      "@typescript-eslint/no-misused-promises": "error",
      "@typescript-eslint/consistent-type-imports": [
        "error",
        { fixStyle: "inline-type-imports", disallowTypeAnnotations: false },
      ],
      "@typescript-eslint/no-unused-vars": [
        "error",
        { argsIgnorePattern: "^_", varsIgnorePattern: "^_", ignoreRestSiblings: true },
      ],
      "@typescript-eslint/no-non-null-assertion": "off",
      "@typescript-eslint/no-empty-function": "off",
      "@typescript-eslint/no-inferrable-types": "off",
      "@typescript-eslint/class-literal-property-style": "off",
      "@typescript-eslint/no-extraneous-class": "off",
      "no-console": ["error", { allow: ["warn", "error", "info"] }],
      eqeqeq: ["error", "smart"],
    },
  },
  {
    files: ["app/**/*.ts"],
    extends: [angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    rules: {
      "@angular-eslint/component-selector": ["error", { type: "element", prefix: "app", style: "kebab-case" }],
      "@typescript-eslint/no-restricted-imports": [
        "error",
        {
          patterns: [
            {
              group: ["@app/*/index", "@engine/*", "!@engine/assets", "!@engine/extras"],
              message:
                'Import the file itself; the engine has three doors, "@engine", "@engine/assets" and "@engine/extras".',
            },
            {
              group: ["@engine", "@engine/assets", "@engine/extras"],
              allowTypeImports: true,
              message: "The engine's code loads with the first model: import types, or use await import().",
            },
          ],
        },
      ],
    },
  },
  {
    // Files that load with the viewer and never before it.
    files: ["app/engine/assets/**/*.ts", "app/stage/host/**/*.ts", "app/viewer/panels/**/*.ts"],
    rules: {
      "@typescript-eslint/no-restricted-imports": [
        "error",
        {
          patterns: [
            {
              group: ["@engine/extras"],
              allowTypeImports: true,
              message: "The first picture needs none of this code: import types, or use await import().",
            },
          ],
        },
      ],
    },
  },
  {
    files: ["app/**/*.spec.ts", "debug/**/*.ts"],
    rules: { "@typescript-eslint/no-restricted-imports": "off" },
  },
  {
    // Content blocks are recursive: a label list shows labels, whose content is again a list of blocks.
    files: [
      "app/story/blocks/{content-blocks,content-block-view,labels-block-view}.component.ts",
      "app/story/labels/view/label-item.component.ts",
    ],
    rules: { "import-x/no-cycle": "off" },
  },
  {
    // Until the browser has compiled a loop, `for … of` makes an object at every step; frames leave no garbage.
    files: ["engine/render/*.ts", "engine/render/{gpu,uniforms}/*.ts"],
    rules: { "@typescript-eslint/prefer-for-of": "off" },
  },
  {
    // Actions of one feature form a group: `ViewActions.SetAutoplay`.
    files: ["app/**/*.actions.ts"],
    rules: { "@typescript-eslint/no-namespace": "off" },
  },
  {
    files: ["app/**/*.html"],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
    rules: {
      "@angular-eslint/template/elements-content": [
        "error",
        { allowList: ["app-icon-button", "app-pillbox-button", "app-tree-tool"] },
      ],
    },
  },
  { files: ["platform/**/*.ts", "tools/**/*.ts", "debug/**/*.ts", "tests/**/*.ts"], rules: { "no-console": "off" } },
);
