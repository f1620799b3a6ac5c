#include "output/Remedies.h"

#include <unordered_set>

#include "core/text/SharedTexts.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "output/OnPrint.h"
#include "output/PictureLines.h"
#include "output/StrayWeeding.h"

namespace Text {
constexpr TextId kOutside{31210}, kStrayWeeding{31211}, kLeaveOut{31212}, kWeeding{31213}, kOnPrint{31214},
    kOnlyPrint{31215}, kPictureLines{31234}, kOnlyDrawn{31235}, kAreasOfPieces{31247};
}

static Remedied Judge(Doubt doubt, const DoubtAnswers& answers) { return {doubt, ZR_TakesRemedy(answers, doubt)}; }

void ZR_AddBeyondReach(std::vector<Doubt>& doubts, OutputObjects crossing, OutputObjects beyond) {
  if (!crossing.empty()) doubts.push_back({"open", CZR_String(Text::kBeyondReach), {}, ZR_NameObjects(crossing)});
  if (!beyond.empty())
    doubts.push_back({"beyond", ZR_FormatText(CZR_String(Text::kOutside), beyond.size()), {}, ZR_NameObjects(beyond)});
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

static void LeaveOut(std::span<const CZR_VyrnObject* const> some, std::vector<CZR_VyrnObject*>& objects) {
  const std::unordered_set<const CZR_VyrnObject*> all(some.begin(), some.end());
  std::erase_if(objects, [&all](const CZR_VyrnObject* object) { return all.contains(object); });
}

std::vector<Remedied> ZR_LeaveOutOnPrint(const CZR_VyrnPage& page, std::vector<CZR_VyrnObject*>& objects,
                                         const DoubtAnswers& answers) {
  std::vector<Remedied> remedied;
  PictureLines lines = ZR_FindPictureLines(page, objects);
  if (!lines.own.empty()) {
    remedied.push_back(Judge({"pictures", ZR_FormatText(CZR_String(Text::kPictureLines), lines.own.size()),
                              Text::kOnlyDrawn, ZR_NameObjects(lines.own)},
                             answers));
    remedied[0].isDone ? LeaveOut(lines.own, objects) : lines.drawn.clear();
  }
  if (const std::vector areas = ZR_FindAreasOfPieces(page, objects); !areas.empty()) {
    remedied.push_back(Judge({"pieces", ZR_FormatText(CZR_String(Text::kAreasOfPieces), areas.size()), Text::kOnlyDrawn,
                              ZR_NameObjects(areas)},
                             answers));
    if (remedied.back().isDone) LeaveOut(areas, objects);
  }
  CZR_VyrnOutputPrep prepared;  // as much as is seen of it
  prepared.AddOnlyPrinted(&page);
  prepared.Process({.weld = false, .crop = false, .dash = false});
  std::vector<CZR_VyrnObject*> printed;
  prepared.CollectPaths(printed);
  const OnPrint onPrint = ZR_FindOnPrint(page, objects, printed, lines.drawn);
  if (onPrint.objects.empty()) return remedied;
  remedied.push_back(Judge({"on print", ZR_FormatText(CZR_String(Text::kOnPrint), onPrint.places.size()),
                            Text::kOnlyPrint, ZR_NameObjects(onPrint.objects)},
                           answers));
  if (remedied.back().isDone) LeaveOut(onPrint.objects, objects);
  return remedied;
}
