#include "document/cut/Doubts.h"

#include <algorithm>
#include <cmath>

#include "core/text/Numbers.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Boxes.h"

static CZR_String WithoutRemedy(const Doubt& doubt) { return doubt.about + " as it is"; }

constexpr const char* kFinished = "finished";  // in place of a doubt's name

static CZR_String NameAnswer(const Doubt& doubt, std::size_t place) {
  return place == 0 ? CZR_String(doubt.name) : ZR_FormatText("%s, before %d", doubt.name, place);
}

constexpr char kPlace = '~';  // before a number that files round

static bool IsSameWord(const CZR_String& one, const CZR_String& other) {
  constexpr double kRounding = 0.05;
  return one == other || (one.starts_with(kPlace) && other.starts_with(kPlace) &&
                          std::abs(ZR_StringToDouble(one.substr(1)) - ZR_StringToDouble(other.substr(1))) < kRounding);
}

// Pages and selections are cut in turn: a question keeps the answers for several drawings, the last one first.
static std::vector<CZR_String> ListAnswers(const DoubtAnswers& answers, const Doubt& doubt) {
  std::vector<CZR_String> all;
  for (;;) {
    const auto found = answers.find(NameAnswer(doubt, all.size()));
    if (found == answers.end()) return all;
    all.push_back(found->second);
  }
}

static bool IsSame(const CZR_String& one, const CZR_String& other) {
  return std::ranges::equal(one.Split(" "), other.Split(" "), IsSameWord);
}

static bool IsAnsweredBy(const DoubtAnswers& answers, const Doubt& doubt, const CZR_String& answer) {
  return std::ranges::any_of(ListAnswers(answers, doubt), [&](const CZR_String& each) { return IsSame(each, answer); });
}

bool ZR_IsAnswered(const DoubtAnswers& answers, const Doubt& doubt) {
  return IsAnsweredBy(answers, doubt, doubt.about) || !ZR_TakesRemedy(answers, doubt);
}

bool ZR_TakesRemedy(const DoubtAnswers& answers, const Doubt& doubt) {
  return !answers.contains(kFinished) && !IsAnsweredBy(answers, doubt, WithoutRemedy(doubt));
}

void ZR_Answer(DoubtAnswers& answers, const Doubt& doubt, bool takesRemedy) {
  constexpr std::size_t kMostAnswers = 12;
  const CZR_String answer = takesRemedy ? doubt.about : WithoutRemedy(doubt);
  if (IsAnsweredBy(answers, doubt, answer)) return;
  std::vector<CZR_String> all = ListAnswers(answers, doubt);
  for (std::size_t i = 0; i < all.size(); ++i) answers.erase(NameAnswer(doubt, i));
  std::erase_if(all, [&](const auto& each) { return IsSame(each, takesRemedy ? WithoutRemedy(doubt) : doubt.about); });
  all.insert(all.begin(), answer);
  all.resize(std::min(all.size(), kMostAnswers));
  for (std::size_t i = 0; i < all.size(); ++i) answers[NameAnswer(doubt, i)] = all[i];
}

void ZR_RefuseRemedies(CutPlan& plan) { plan.asSeen = false, plan.answers[kFinished] = ""; }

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
