#include "document/cut/Doubts.h"

#include <algorithm>
#include <cmath>

#include "core/text/Numbers.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Boxes.h"

static CZR_String WithoutRemedy(const Doubt& doubt) { return doubt.about + " as it is"; }

constexpr const char* kFinished = "finished";  // in place of a doubt's name

constexpr char kPlace = '~';  // before a number that files round

static bool IsSameWord(const CZR_String& one, const CZR_String& other) {
  constexpr double kRounding = 0.05;
  return one == other || (one.starts_with(kPlace) && other.starts_with(kPlace) &&
                          std::abs(ZR_StringToDouble(one.substr(1)) - ZR_StringToDouble(other.substr(1))) < kRounding);
}

static bool IsAnsweredBy(const DoubtAnswers& answers, const Doubt& doubt, const CZR_String& answer) {
  const auto found = answers.find(doubt.name);
  return found != answers.end() && std::ranges::equal(found->second.Split(" "), answer.Split(" "), IsSameWord);
}

bool ZR_IsAnswered(const DoubtAnswers& answers, const Doubt& doubt) {
  return IsAnsweredBy(answers, doubt, doubt.about) || !ZR_TakesRemedy(answers, doubt);
}

bool ZR_TakesRemedy(const DoubtAnswers& answers, const Doubt& doubt) {
  return !answers.contains(kFinished) && !IsAnsweredBy(answers, doubt, WithoutRemedy(doubt));
}

void ZR_Answer(DoubtAnswers& answers, const Doubt& doubt, bool takesRemedy) {
  answers[doubt.name] = takesRemedy ? doubt.about : WithoutRemedy(doubt);
}

void ZR_RefuseRemedies(DoubtAnswers& answers) { answers[kFinished] = ""; }

// Their number, and a mean of where they lie and of their tools, in which each value has a weight of its own.
CZR_String ZR_NameObjects(std::span<const CZR_VyrnObject* const> objects) {
  constexpr double kGoldenRatio = 0.618034, kToolApart = 1000;
  double mean = 0, weight = 1;
  for (const CZR_VyrnObject* const object : objects) {
    const CZR_DoubleRect box = object->GetBounds();
    for (const double value :
         {box.left, box.top, box.right, box.bottom, double(object->GetTool().value) * kToolApart}) {
      mean += value * weight / double(objects.size());
      weight = 1 + std::fmod(weight + kGoldenRatio, 1);
    }
  }
  return ZR_FormatText("%d %c%.3f", objects.size(), kPlace, mean);
}
