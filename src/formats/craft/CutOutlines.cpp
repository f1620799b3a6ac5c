#include "formats/craft/CutOutlines.h"

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "document/verbs/Arrange.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "output/PrintedPieces.h"
#include "pathops/Inputs.h"

CutDrawing::CutDrawing(const CZR_VyrnPage& page, Pieces pieces) {
  const CutPlan& plan = page.GetDocument().GetCutPlan();
  // What was welded, dashed or cropped knows where it came from only by its number, which is nothing that is saved.
  const_cast<CZR_VyrnPage&>(page).NumberObjects();
  m_prep.AddCuttableObjects(&page);
  m_prep.Process({.area = ZR_GetOrientedUsableArea(page.GetDocument().GetMat()),
                  .smoothWelded = true,
                  .cropsLater = true,
                  .joinLetters = plan.asSeen});
  m_prep.CollectPaths(m_objects);
  if (plan.isPrinted) ZR_KeepPrinted(page, m_objects, m_made, plan.outerIsSheet);
  TellBeyondReach();
  Tell(ZR_LeaveOutStrayWeeding(m_objects, m_made, plan.answers));
  AlikeCuts alike([](const CZR_VyrnObject& object) { return std::to_string(object.GetTool().value); });
  m_result.emplace(CutFilm{.objects = m_objects,
                           .numberOf = [&](const CZR_VyrnObject& object) { return alike.NumberOf(object); },
                           .isLetter = [&](const CZR_VyrnObject& object) { return m_prep.IsLetter(object); },
                           .reach = ZR_ScaledBox(ZR_GetOrientedUsableArea(page.GetDocument().GetMat()), kUnitsPerInch),
                           .asSeen = plan.asSeen,
                           .canBeMoved = pieces == Pieces::Movable});
  m_objects = m_result->GetObjects();
}

void CutDrawing::Tell(const std::optional<Remedied>& found) {
  if (found) m_doubts.push_back(found->doubt);
}

void CutDrawing::TellBeyondReach() {
  const auto hasNothing = [](CZR_VyrnObject* object) { return ZR_GetCutOutlines({&object, 1}).empty(); };
  std::vector<CZR_VyrnObject*> crossing = m_objects;
  std::erase_if(crossing, [&](CZR_VyrnObject* object) { return !m_prep.IsCropped(object) || hasNothing(object); });
  if (!crossing.empty()) m_doubts.push_back(ZR_DoubtOpenAtEdge(crossing));
}

bool ZR_HasAnythingToCut(const CZR_VyrnPage& page) {
  CZR_VyrnOutputPrep prep;
  prep.AddCuttableObjects(&page);
  prep.Process({.area = ZR_GetOrientedUsableArea(page.GetDocument().GetMat()), .weld = false, .dash = false});
  std::vector<CZR_VyrnObject*> objects;
  prep.CollectPaths(objects);
  return !ZR_GetCutOutlines(objects).empty();
}

// Many programs put all of a drawing into one group. What lies on something else belongs to it, though.
static bool IsWrapper(const CZR_VyrnObject& object) {
  constexpr std::size_t kMostSheets = 100;  // the largest ones; there may be very many members
  if (object.GetKind() != ObjectKind::Group || object.GetClipMode().value != ClipMode::None) return false;
  ObjectList members = ZR_GetMembers(object);
  const auto sheetsEnd = members.begin() + std::ptrdiff_t(std::min(kMostSheets, members.size()));
  std::ranges::partial_sort(members, sheetsEnd, std::greater(), [](const CZR_VyrnObject* member) {
    return member->GetBounds().Width() * member->GetBounds().Height();
  });
  return std::none_of(members.begin(), sheetsEnd, [&](const CZR_VyrnObject* sheet) {
    return std::ranges::any_of(members, [sheet](const CZR_VyrnObject* member) {
      return member != sheet && sheet->GetBounds().Contains(member->GetBounds());
    });
  });
}

static void AddPieces(const CZR_VyrnObject& folder, ObjectList& pieces) {
  const ObjectList members = ZR_GetMembers(folder);
  const bool isAlone = members.size() == 1 && !folder.IsRoot();
  for (CZR_VyrnObject* const member : members) {
    if (member->GetKind() == ObjectKind::Folder || (isAlone && IsWrapper(*member))) {
      AddPieces(*member, pieces);
    } else {
      pieces.push_back(member);
    }
  }
}

ObjectList ZR_ListPieces(const CZR_VyrnObject& root) {
  ObjectList pieces;
  AddPieces(root, pieces);
  return pieces;
}

std::vector<CutOutline> ZR_GetCutOutlines(std::span<CZR_VyrnObject* const> objects) {
  std::vector<CutOutline> outlines;
  for (const CZR_VyrnObject* object : objects) {
    if (!ZR_IsInReach(object->GetRenderPathList(RenderFlags::All))) continue;
    std::vector<CutPath> paths;
    ZR_CollectCutPaths(*object, paths);
    for (const CutPath& each : paths) {
      if (each.path->GetPointCount() > 1 || each.path->pierce) outlines.push_back({*object, *each.path});
    }
  }
  return outlines;
}

CZR_DoubleRect ZR_BoundsOf(std::span<const CutOutline> outlines) {
  return ZR_UniteBoxes(outlines, [](const CutOutline& outline) { return outline.path.GetCurveBounds(); });
}
