import { outsideAddresses } from "@app/core/environment/outside-addresses";
import { environment } from "@app/core/environment/environment";
import { idWithPrefix } from "@app/core/util/ids";
import { Application } from "@app/core/environment/application";
import type { SourceInfo, SourceReference } from "./story.records";

/** The page that explains how content is reviewed. Empty until the installation has one. */
export const CONTENT_STANDARDS_URL = outsideAddresses.contentStandards;

/** The source information as a document stores it; undefined when it is empty. */
export function serializeSourceInfo(sourceInfo?: SourceInfo | null): SourceInfo | undefined {
  if (!sourceInfo) return undefined;
  const { references, reviewed, collaborated, audit } = sourceInfo;
  const stored: SourceInfo = {};
  const named = (references ?? []).filter(({ label }) => label?.trim());
  if (named.length) stored.references = named;
  if (environment.application === Application.Vond) {
    if (reviewed?.enabled) stored.reviewed = reviewed;
    if (collaborated?.enabled) stored.collaborated = collaborated;
  }
  if (audit?.enabled) stored.audit = audit;
  return Object.keys(stored).length ? stored : undefined;
}

/** The source information of a document that another one was imported into. */
export function mergeSourceInfo(first?: SourceInfo, second?: SourceInfo): SourceInfo | undefined {
  const references = [...(first?.references ?? []), ...(second?.references ?? [])];
  if (!references.length) return undefined;
  return { references, audit: { enabled: !!first?.audit?.enabled && !!second?.audit?.enabled } };
}

export function createSourceReference(): SourceReference {
  return { id: idWithPrefix("source-reference"), label: "" };
}
