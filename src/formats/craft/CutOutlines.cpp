#include "formats/craft/CutOutlines.h"

#include "core/text/SharedTexts.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "document/verbs/Arrange.h"
#include "pathops/Inputs.h"

static CutFilm FilmOf(const CutSheet& sheet, CutDrawing::Pieces pieces) {
  CutFilm film = sheet.MakeFilm();
  film.canBeMoved = pieces == CutDrawing::Pieces::Movable;
  return film;
}

CutDrawing::CutDrawing(const CZR_VyrnPage& page, Pieces pieces)
    : m_sheet(page, page.GetDocument().GetCutPlan(), {}), m_result(FilmOf(m_sheet, pieces)) {}

std::vector<Doubt> ZR_FindDrawingDoubts(const CZR_VyrnPage& page) {
  const CutSheet sheet(page, page.GetDocument().GetCutPlan(), {});
  std::vector<CZR_VyrnObject*> crossing = sheet.GetObjects();
  std::erase_if(crossing, [&sheet](const CZR_VyrnObject* object) { return !sheet.Crosses(object); });
  if (crossing.empty()) return {};
  return {
      {"fit", ZR_FormatText(CZR_String(Text::kBeyondReach), CZR_String(Text::kOpenAtEdge)), ZR_NameObjects(crossing)}};
}

bool ZR_HasAnythingToCut(const CZR_VyrnPage& page) {
  CZR_VyrnOutputPrep prep;
  prep.AddCuttableObjects(&page);
  prep.Process({.area = ZR_GetOrientedUsableArea(page.GetDocument().GetMat()), .weld = false, .dash = false});
  std::vector<CZR_VyrnObject*> objects;
  prep.CollectPaths(objects);
  return !ZR_GetCutOutlines(objects).empty();
}

// Whether a group only holds a whole drawing together, as many programs put all into one: its members are the pieces
// then. If one lies on another, as an eye on a face, they belong together, and the group is a piece.
static bool IsWrapper(const CZR_VyrnObject& object) {
  constexpr std::size_t kMostSheets = 100;  // only the largest members are looked at, as there may be very many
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

std::vector<CutPath> ZR_GetCutOutlines(std::span<CZR_VyrnObject* const> objects) {
  std::vector<CutPath> outlines;
  for (const CZR_VyrnObject* object : objects) {
    if (ZR_IsInReach(object->GetRenderPathList(RenderFlags::All))) ZR_CollectCutPaths(*object, outlines);
  }
  std::erase_if(outlines, [](const CutPath& each) { return each.path->GetPointCount() < 2 && !each.path->pierce; });
  return outlines;
}
