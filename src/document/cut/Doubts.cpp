#include "document/cut/Doubts.h"

#include "document/objects/VyrnObject.h"
#include "geometry/Boxes.h"

static CZR_String WithoutRemedy(const Doubt& doubt) { return doubt.about + " as it is"; }

constexpr const char* kFinished = "finished";  // in place of a doubt's name

static bool IsAnsweredBy(const DoubtAnswers& answers, const Doubt& doubt, const CZR_String& answer) {
  const auto found = answers.find(doubt.name);
  return found != answers.end() && found->second == answer;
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

CZR_String ZR_NameObjects(std::span<const CZR_VyrnObject* const> objects) {
  // So far off the places that people choose, rounding does not tell a saved project from the one that was drawn.
  constexpr double kAside = 0.0137;
  std::string text;
  for (const CZR_VyrnObject* const object : objects) {
    const CZR_DoubleRect box = ZR_MovedBox(object->GetBounds(), {kAside, kAside});
    text += ZR_FormatText("%d %.1f %.1f %.1f %.1f ", object->GetTool().value, box.left, box.top, box.right, box.bottom);
  }
  return std::to_string(std::hash<std::string>()(text));
}
