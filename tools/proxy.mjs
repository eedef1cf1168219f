// The development server hands everything that isn't a page or a script to the local platform.
const target = process.env.PLATFORM ?? "http://127.0.0.1:4300";
// With the slash: "/tr" alone would also take a script called "tree-panel.js".
const paths = ["/ws/", "/search/", "/content/", "/cdb/", "/tr/", "/thumbs/", "/media/", "/umedia/", "/zendesk/"];

export default {
  ...Object.fromEntries(paths.map((path) => [path, { target }])),
  "/assets/ws3": { target, ws: true },
};
