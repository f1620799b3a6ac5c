#include "output/Remedies.h"

#include "core/text/SharedTexts.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "output/StrayWeeding.h"

namespace Text {
constexpr TextId kStrayWeeding{31211}, kLeaveOut{31212}, kWeeding{31213};
}

static Remedied Judge(Doubt doubt, const DoubtAnswers& answers) { return {doubt, ZR_TakesRemedy(answers, doubt)}; }

Doubt ZR_DoubtOpenAtEdge(OutputObjects crossing) {
  return {"fit",
          ZR_FormatText(CZR_String(Text::kBeyondReach), CZR_String(Text::kOpenAtEdge)),
          {},
          ZR_NameObjects(crossing)};
}

std::optional<Remedied> ZR_LeaveOutStrayWeeding(std::vector<CZR_VyrnObject*>& objects, std::vector<ObjectPtr>& made,
                                                const DoubtAnswers& answers) {
  const StrayWeeding stray = ZR_FindStrayWeeding(objects);
  if (stray.lines.empty()) return std::nullopt;
  const Remedied weeding = Judge({"weeding", ZR_FormatText(CZR_String(Text::kStrayWeeding), stray.lines.size()),
                                  Text::kLeaveOut, ZR_NameObjects(stray.crossed), "mOWd"_code, Text::kWeeding},
                                 answers);
  for (CZR_VyrnObject*& object : objects) {
    if (weeding.isDone && ZR_IsWeeding(*object)) object = made.emplace_back(ZR_CutWithout(*object, stray.lines)).get();
  }
  std::erase(objects, nullptr);
  return weeding;
}
