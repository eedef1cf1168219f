/*
 * Checks which heading and sources flag follow from a model's source info, type and dates, with
 * one table row per case.
 */
import { ExportType } from "@app/core/environment/environment.types";
import type { SourceInfo } from "@app/story/open/story.records";
import { describe, expect, it } from "vitest";
import { describeSource } from "./source-information";

describe("source information", () => {
  const reviewed: SourceInfo = { reviewed: { enabled: true, authors: "", url: "" }, audit: { enabled: true } };
  const collaborated: SourceInfo = { collaborated: { enabled: true, authors: "A. Lab", url: "" } };
  const created = { create_date_time: "2026-01-05T10:00:00Z" };
  // Formatted the same way as in the tested code, so the expected text fits the locale and time
  // zone of the test run.
  const date = new Date(created.create_date_time).toLocaleDateString();

  // The first two rows differ only in type: both get the dated heading, but the review counts as a
  // source only for a module.
  it.each([
    ["reviewed platform content", reviewed, ExportType.Module, created, `Medically reviewed on ${date}`, true],
    ["a user's reviewed model", reviewed, ExportType.Bookmark, created, `Medically reviewed on ${date}`, false],
    ["a model with collaborators", collaborated, ExportType.Bookmark, created, "Source Information", true],
    ["a model without dates", reviewed, ExportType.Module, undefined, "Source Information", true],
    ["an invalid date", reviewed, ExportType.Module, { update_date_time: "soon" }, "Source Information", true],
  ])("describes %s", (_name, info, type, bookmark, heading, hasSources) => {
    expect(describeSource(info, type, bookmark)).toMatchObject({ heading, hasSources });
  });
});
