import angular from "angular-eslint";
import importX from "eslint-plugin-import-x";
import { createTypeScriptImportResolver } from "eslint-import-resolver-typescript";
import tseslint from "typescript-eslint";

/** Which folder may not import which: the layers of docs/architecture.md. */
const zones = [
  {
    target: "./engine/scene",
    from: ["./engine/render", "./app"],
    message: "The scene knows neither renderer nor application.",
  },
  { target: "./engine/render", from: ["./app"], message: "The renderer doesn't know the application." },
  { target: "./engine", from: ["./app", "./platform"], message: "The engine stands alone." },
  { target: "./app", from: ["./platform", "./debug"], message: "The application meets the platform over HTTP only." },
];

export default tseslint.config(
  { ignores: ["dist/", ".angular/", ".data/", ".cache/", "node_modules/"] },
  {
    files: ["**/*.ts"],
    extends: [tseslint.configs.recommended, tseslint.configs.stylistic],
    plugins: { "import-x": importX },
    settings: {
      "import-x/resolver-next": [
        createTypeScriptImportResolver({ project: "tsconfig.json", noWarnOnMultipleProjects: true }),
      ],
    },
    rules: {
      "import-x/no-restricted-paths": ["error", { zones }],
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
            { group: ["@app/*/index", "@engine/*"], message: "Import the file itself; the engine has one door." },
            {
              group: ["@engine"],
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
    files: ["app/engine/host/**/*.ts", "app/viewer/panels/**/*.ts", "app/**/*.spec.ts", "debug/**/*.ts"],
    rules: { "@typescript-eslint/no-restricted-imports": "off" },
  },
  {
    // Until the browser has compiled a loop, `for … of` makes an object at every step; frames leave no garbage.
    files: ["engine/render/*.ts"],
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
      "@angular-eslint/template/elements-content": ["error", { allowList: ["app-pillbox-button", "app-tree-tool"] }],
    },
  },
  { files: ["platform/**/*.ts", "tools/**/*.ts", "debug/**/*.ts", "tests/**/*.ts"], rules: { "no-console": "off" } },
);
