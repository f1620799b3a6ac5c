#include "cutting/dialogs/JobFit.h"

#include <cmath>

#include "cutting/dialogs/CutSession.h"
#include "document/FeedSide.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/Doubts.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"

namespace {

constexpr double kRounding = 0.5;  // inches: cutters take a little more than they are sold for

// The bounds, in units, of what is cut at a time: a job, or a tile of one.
std::vector<CZR_DoubleRect> ListSheets(const CutSession& session) {
  const CZR_VyrnTilingData& tiling = session.document.GetCurrentPage()->tiling;
  std::vector<CZR_DoubleRect> sheets;
  for (const CZR_VyrnCutJob& job : session.jobs.GetJobs()) {
    const CZR_DoubleRect all = session.jobs.GetPlacedBox(job, session.cutter);
    if (!session.jobs.plan.inTiles) sheets.push_back(all);
    for (const CZR_VyrnTilingData_Tile& tile : tiling.tiles) {
      const CZR_DoubleRect area = tiling.GetCutRect(tile);
      if (session.jobs.plan.inTiles && tile.active && area.Overlaps(all)) sheets.push_back(ZR_Intersect(all, area));
    }
  }
  return sheets;
}

// How many inches the cutter must reach across this mat: to the job's far end, or its width if it is cut at the edge.
double FindReach(const CutSession& session, const DocumentMat& mat) {
  const ModelTraits& traits = session.cutter.GetTraits();
  const bool isUpright = mat.GetOrientation() == DocumentMat::Vertical;
  const Point origin = mat.GetCutterOriginOnMat(traits.originCorner);
  const double edge = isUpright ? origin.x : origin.y;
  const bool isOnMat =
      session.jobs.GetCutMode(session.cutter) == CutMode::Wysiwyg && !session.jobs.plan.inTiles && !traits.feedsRoll;
  double reach = 0;
  for (const CZR_DoubleRect& sheet : ListSheets(session)) {
    const auto [left, top, right, bottom] = ZR_ScaledBox(sheet, 1 / kUnitsPerInch);
    const auto [first, last] = isUpright ? std::pair(left, right) : std::pair(top, bottom);
    reach = std::max(reach, isOnMat ? std::max(std::abs(first - edge), std::abs(last - edge)) : last - first);
  }
  const CopyGrid copies = session.jobs.GetCopies();
  return copies.isOn ? std::max(reach, isUpright ? copies.GetSize().x : copies.GetSize().y) : reach;
}

DocumentMat GetProjectsMat(const CutSession& session) {
  const DocumentMat& mat = session.document.GetMat();
  return session.edit.IsFedByOtherSide() ? ZR_FedByOtherSide(mat) : mat;
}

// Inches; 0: not known. Hardly any film is wider than two feet: the width of a wider mat is the film's length.
double FindWidest(const CutSession& session, const DocumentMat& mat) {
  constexpr double kWidestFilm = 24;
  const ModelTraits& traits = session.cutter.GetTraits();
  if (traits.widestMat > 0 || !traits.feedsRoll) return traits.widestMat;
  const auto [along, across] = mat.GetMatSize();
  return across > kWidestFilm + kRounding ? std::min(along, kWidestFilm) : kWidestFilm;
}

// True: mat and job both go in by their long side. Then the job may be wider than the film, if the user has typed a
// roll's length as the mat's width, or than the cutter: those for film of two feet cut 23 inches. Also true if the user
// has turned the mat, who may turn it back.
bool MayBeTooWide(const CutSession& session, const DocumentMat& mat) {
  constexpr double kSurelyCut = 23;
  const CopyGrid copies = session.jobs.GetCopies();
  Point size = copies.isOn ? copies.GetSize() : copies.design;
  if (mat.GetOrientation() == DocumentMat::Horizontal) std::swap(size.x, size.y);
  const auto [along, across] = mat.GetMatSize();
  const bool isNarrow = size.x <= std::min(along, kSurelyCut);
  return size.x > size.y && across > along && (!isNarrow || ZR_GetFeedSide(session.jobs.plan) == FeedSide::Other);
}

// True: the job is too wide as the mat lies, and fits if that is turned. Tiles and prints are never turned.
bool FitsOnlyTurned(const CutSession& session, const DocumentMat& mat) {
  const double widest = FindWidest(session, mat), most = widest + kRounding;
  if (widest == 0 || session.jobs.plan.inTiles || session.jobs.plan.isPrinted) return false;
  const auto [along, across] = mat.GetMatSize();
  return across >= most && across > along && FindReach(session, mat) >= most &&
         FindReach(session, ZR_FedByOtherSide(mat)) < most;
}

}  // namespace

bool ZR_CanTurn(const CutSession& session) {
  if (session.cutter.GetBrand().IsLaser() || session.jobs.GetPrinted()) return false;
  const DocumentMat mat = GetProjectsMat(session);
  return MayBeTooWide(session, mat) || FitsOnlyTurned(session, mat);
}

bool ZR_GoesInByOtherSide(const CutSession& session) {
  const FeedSide side = ZR_GetFeedSide(session.jobs.plan);
  return side != FeedSide::AsOnMat && ZR_CanTurn(session) &&
         (side == FeedSide::Other || FitsOnlyTurned(session, GetProjectsMat(session)));
}

// Such as a job for a ribbon, on a mat that is as wide as the ribbon is long.
std::optional<TooWide> ZR_FindTooWide(const CutSession& session) {
  const double widest = session.cutter.GetTraits().widestMat, most = widest + kRounding;
  const DocumentMat& mat = session.document.GetMat();
  if (widest == 0 || mat.GetMatSize().y < most) return std::nullopt;
  const double reach = FindReach(session, mat);
  return reach < most ? std::nullopt : std::optional(TooWide{reach, widest, mat.GetMatSize().x < most});
}

// Such as for a ScanNCut, which gets the whole drawing, and shows what is too large beside its mat.
std::optional<TooLarge> ZR_FindTooLarge(const CutSession& session) {
  constexpr double kRounding = 0.01;
  const Point most = session.cutter.GetTraits().largestMat;
  if (most == Point{}) return std::nullopt;
  for (const CZR_DoubleRect& sheet : ListSheets(session)) {
    const auto [across, along] = std::minmax({sheet.Width() / kUnitsPerInch, sheet.Height() / kUnitsPerInch});
    if (across >= most.x + kRounding || along >= most.y + kRounding) return TooLarge{{across, along}, most};
  }
  return std::nullopt;
}

bool ZR_CopiesFit(const CutSession& session) {
  const CopyGrid copies = session.jobs.GetCopies();
  const Point over = copies.GetSize() - copies.media;
  return !copies.isOn || session.jobs.plan.inTiles || std::max(over.x, over.y) <= 2 * CopyGrid::kRounding;
}
