#include "document/cut/Doubts.h"

#include "document/objects/VyrnObject.h"

constexpr const char* kRefused = " as it is";
constexpr const char* kFinished = "finished";  // in place of a doubt's name

bool ZR_TakesRemedy(const DoubtAnswers& answers, const Doubt& doubt) {
  const auto its = answers.find(doubt.name);
  return !answers.contains(kFinished) && !(its != answers.end() && its->second.ends_with(kRefused));
}

bool ZR_IsAnswered(const DoubtAnswers& answers, const Doubt& doubt) {
  const auto its = answers.find(doubt.name);
  return !ZR_TakesRemedy(answers, doubt) || (its != answers.end() && its->second == doubt.about);
}

void ZR_Answer(DoubtAnswers& answers, const Doubt& doubt, bool takesRemedy) {
  answers[doubt.name] = doubt.about + (takesRemedy ? "" : kRefused);
}

void ZR_RefuseRemedies(CutPlan& plan) { plan.asSeen = false, plan.answers[kFinished] = ""; }

CZR_String ZR_NameObjects(std::span<const CZR_VyrnObject* const> objects) { return std::to_string(objects.size()); }
