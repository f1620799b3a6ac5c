#include "document/cut/Doubts.h"

#include "core/text/Numbers.h"
#include "document/objects/VyrnObject.h"

// Projects have these answers, to a question about folds that there was once.
constexpr const char *kFolds = "folds", *kCutThrough = " as it is";
constexpr const char *kPrintedFolds = "printed folds", *kPrintedLines = "printed lines", *kParts = "printed parts";
constexpr const char* kPrintedHoles = "printed holes";
constexpr const char *kFeed = "feed", *kOtherSide = "other side";
constexpr const char *kThickLines = "thick lines", *kInside = "inside";
constexpr const char* kLaser = "laser cuts with";
constexpr std::string_view kEdges = "edges ";
constexpr const char* kFinished = "finished";  // in place of a doubt's name

bool ZR_IsAnswered(const DoubtAnswers& answers, const Doubt& doubt) {
  const auto answer = answers.find(doubt.name);
  return answers.contains(kFinished) || (answer != answers.end() && answer->second == doubt.about);
}

void ZR_Answer(DoubtAnswers& answers, const Doubt& doubt) { answers[doubt.name] = doubt.about; }

void ZR_TakeAsFinished(CutPlan& plan) { plan.asSeen = false, plan.answers[kFinished] = ""; }

std::optional<bool> ZR_PerforatesFolds(const CutPlan& plan) {
  const auto answer = plan.answers.find(kFolds);
  if (answer != plan.answers.end()) return !answer->second.ends_with(kCutThrough);
  return plan.answers.contains(kFinished) ? std::optional(false) : std::nullopt;
}

void ZR_SetPerforatesFolds(CutPlan& plan, bool perforates) { plan.answers[kFolds] = perforates ? "" : kCutThrough; }

static void SetAnswer(CutPlan& plan, const char* name, const char* answer, bool isGiven) {
  if (isGiven)
    plan.answers[name] = answer;
  else
    plan.answers.erase(name);
}

bool ZR_CutsStripes(const CutPlan& plan) { return plan.answers.contains(kThickLines); }
void ZR_SetCutsStripes(CutPlan& plan, bool stripes) { SetAnswer(plan, kThickLines, "as they look", stripes); }

bool ZR_CutsOnlyOutside(const CutPlan& plan) { return plan.answers.contains(kInside); }
void ZR_SetCutsOnlyOutside(CutPlan& plan, bool onlyOutside) { SetAnswer(plan, kInside, "left out", onlyOutside); }

std::optional<LaserCut> ZR_GetLaserCut(const CutPlan& plan) {
  const auto answer = plan.answers.find(kLaser);
  if (answer == plan.answers.end()) return std::nullopt;
  const bool alongEdges = answer->second.starts_with(kEdges);
  return LaserCut{unsigned(ZR_StringToULong(answer->second.substr(alongEdges ? kEdges.size() : 0))), alongEdges};
}

void ZR_SetLaserCut(CutPlan& plan, const std::optional<LaserCut>& cut) {
  if (!cut) {
    plan.answers.erase(kLaser);
    return;
  }
  plan.answers[kLaser] = (cut->alongEdges ? CZR_String(kEdges) : CZR_String()) + std::to_string(cut->color);
}

bool ZR_PrintsHoles(const CutPlan& plan) { return plan.answers.contains(kPrintedHoles); }
void ZR_SetPrintsHoles(CutPlan& plan, bool prints) { SetAnswer(plan, kPrintedHoles, "print", prints); }
bool ZR_CutsPrintedFolds(const CutPlan& plan) { return plan.answers.contains(kPrintedFolds); }
void ZR_SetCutsPrintedFolds(CutPlan& plan, bool cuts) { SetAnswer(plan, kPrintedFolds, "cut", cuts); }
bool ZR_CutsPrintedLines(const CutPlan& plan) { return plan.answers.contains(kPrintedLines); }
void ZR_SetCutsPrintedLines(CutPlan& plan, bool cuts) { SetAnswer(plan, kPrintedLines, "cut", cuts); }
bool ZR_JoinsParts(const CutPlan& plan) { return plan.answers.contains(kParts); }
void ZR_SetJoinsParts(CutPlan& plan, bool joins) { SetAnswer(plan, kParts, "one piece", joins); }

FeedSide ZR_GetFeedSide(const CutPlan& plan) {
  const auto answer = plan.answers.find(kFeed);
  if (answer == plan.answers.end()) return FeedSide::ByJob;
  return answer->second == kOtherSide ? FeedSide::Other : FeedSide::AsOnMat;
}

void ZR_SetFeedSide(CutPlan& plan, FeedSide side) {
  if (side == FeedSide::ByJob) {
    plan.answers.erase(kFeed);
    return;
  }
  plan.answers[kFeed] = side == FeedSide::Other ? kOtherSide : "as on the mat";
}

CZR_String ZR_NameObjects(std::span<const CZR_VyrnObject* const> objects) { return std::to_string(objects.size()); }
