#include "cutting/jobs/CutPieces.h"

#include <set>
#include <unordered_set>

#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "output/LinesOnOthers.h"
#include "pathops/CutLook.h"

namespace {

constexpr double kStep = kOneLine / 2;

// Lengthens a line by a tenth of a millimetre at both ends. If only so little holds two pieces together, it tears.
void RunOn(Sweep::Path::Polyline& line) {
  if (line.size() < 2) return;
  const auto beyond = [](Point end, Point before) {
    const double length = ZR_Distance(before, end);
    return length > 0 ? end + (end - before) * (kOneLine / length) : end;
  };
  const Point first = beyond(line[0], line[1]), last = beyond(line.back(), line[line.size() - 2]);
  line.front() = first;
  line.back() = last;
}

// Finds the colors on both sides of the lines of a sheet.
class SeenColors {
 public:
  static constexpr unsigned kWhite = 0xFFFFFFFF;

  void Add(const CZR_VyrnObject& object, std::span<const Sweep::Path::Polyline> outlines) {
    const std::optional<unsigned> color = ZR_GetOnlyColor(object);
    if (!color || outlines.empty()) return;
    const CZR_DoubleRect& box = object.GetRenderPathList(RenderFlags::All).GetCurveBounds();
    m_areas.push_back({{outlines.begin(), outlines.end()}, box, object.GetTreeOrder(), *color});
    m_hasWhite = m_hasWhite || color == kWhite;
  }

  // Whether a face is a white gap between two parts of one color, and so no piece: for example a white ring on a red
  // fire engine, with a red tyre in it. The tyre is a piece.
  bool IsGap(const Sweep::Face& face) {
    if (!m_hasWhite || face.openings.empty()) return false;
    if (!m_tree) m_tree.emplace(ListBoxes());
    if (FindBeside(face.outline, true) != std::set{kWhite}) return false;
    const std::set<unsigned> around = FindBeside(face.outline, false);
    return std::ranges::any_of(face.openings, [&](const Sweep::Path::Polyline& opening) {
      return std::ranges::any_of(FindBeside(opening, true),
                                 [&](unsigned color) { return color != kWhite && around.contains(color); });
    });
  }

 private:
  struct Area {
    std::vector<Sweep::Path::Polyline> outlines{};
    CZR_DoubleRect box{};
    std::int64_t order = 0;
    unsigned color = 0;

    bool Contains(Point at) const {
      return box.Contains(at) &&
             std::ranges::count_if(outlines, [at](const auto& each) { return ZR_PolygonContains(each, at); }) % 2 != 0;
    }
  };

  std::vector<CZR_DoubleRect> ListBoxes() const {
    std::vector<CZR_DoubleRect> boxes;
    std::ranges::transform(m_areas, std::back_inserter(boxes), &Area::box);
    return boxes;
  }

  std::optional<unsigned> FindAt(Point at) const {
    const Area* seen = nullptr;
    for (const std::size_t i : m_tree->FindOverlapping(ZR_BoxAround(at, 0))) {
      const Area& area = m_areas[i];
      if ((!seen || area.order > seen->order) && area.Contains(at)) seen = &area;
    }
    return seen ? std::optional(seen->color) : std::nullopt;
  }

  std::set<unsigned> FindBeside(const Sweep::Path::Polyline& ring, bool isInside) const {
    constexpr double kBeside = 2 * kOneLine;
    constexpr std::size_t kPlaces = 48;
    std::set<unsigned> colors;
    for (std::size_t i = 1; i < ring.size(); i += 1 + ring.size() / kPlaces) {
      const Point way = ring[i] - ring[i - 1], middle = (ring[i] + ring[i - 1]) * 0.5;
      const double length = ZR_Distance(ring[i], ring[i - 1]);
      if (length == 0) continue;
      const Point aside = Point{-way.y, way.x} * (kBeside / length);
      const Point at = ZR_PolygonContains(ring, middle + aside) == isInside ? middle + aside : middle - aside;
      if (const auto color = FindAt(at)) colors.insert(*color);
    }
    return colors;
  }

  std::vector<Area> m_areas{};
  std::optional<BoxTree> m_tree{};  // the areas' boxes
  bool m_hasWhite = false;
};

// Removes gaps from the faces. Faces within a gap then count as lying in nothing.
void LeaveOutGaps(std::vector<Sweep::Face>& faces, SeenColors& colors) {
  std::vector<Sweep::Face> gaps;
  std::erase_if(faces, [&](const Sweep::Face& face) {
    const bool isGap = face.depth == 0 && colors.IsGap(face);
    if (isGap) gaps.push_back(face);
    return isGap;
  });
  for (const Sweep::Face& gap : gaps) {
    for (Sweep::Face& face : faces) {
      if (face.depth > 0 && ZR_PolygonContains(gap.outline, face.outline)) --face.depth;
    }
  }
}

// The lines that go through the material. The tool of the largest outline cuts the edges.
class Sheet {
 public:
  // Adds the lines of an object that this tool cuts.
  void Add(const CZR_VyrnObject& object, const CZR_String& tool) {
    const std::size_t first = m_edges.size();
    for (const CutPath& each : ZR_ListCutPaths(std::array{&object})) {
      if (each.path->pierce) continue;
      Sweep::Path path;
      path.Add(*each.path);
      path.Convert(kStep);
      const bool isClosed = each.path->IsClosed();
      for (Sweep::Path::Polyline line : path.GetPolylines()) {
        if (!isClosed) RunOn(line);
        (isClosed ? m_edges : m_open[tool]).push_back(std::move(line));
      }
      const CZR_DoubleRect& box = each.path->GetCurveBounds();
      if (!isClosed || box.Width() * box.Height() <= m_largest) continue;
      m_largest = box.Width() * box.Height();
      m_tool = tool;
    }
    m_colors.Add(object, std::span(m_edges).subspan(first));
  }

  std::vector<Sweep::Face> FindFaces() {
    for (auto& [tool, lines] : m_open) {
      if (m_largest < 0 || tool == m_tool) std::ranges::move(lines, std::back_inserter(m_edges));
    }
    std::vector<Sweep::Face> faces = Sweep::FindFaces(m_edges, kStep);
    LeaveOutGaps(faces, m_colors);
    return faces;
  }

 private:
  SeenColors m_colors{};
  std::vector<Sweep::Path::Polyline> m_edges{};
  std::map<CZR_String, std::vector<Sweep::Path::Polyline>> m_open{};  // open lines, by their tools
  CZR_String m_tool{};
  double m_largest = -1;
};

bool GoesThrough(const CZR_VyrnObject& object) {
  const CutDrawType type = ZR_GetPlainCut(object.GetCutDrawType().value);
  return object.GetKind() != ObjectKind::Dash && !ZR_IsWeeding(object) &&
         (type == CutDrawType::Cut || type == CutDrawType::Draw);  // a blade that takes all lines cuts both
}

// Gives pieces that are near each other different colors, as long as there are enough. Each gets the color that the
// fewest pieces near it have; of several, the next one after that of the last piece.
void ColorPieces(std::span<CutPiece> pieces) {
  std::vector<CZR_DoubleRect> boxes;
  std::ranges::transform(pieces, std::back_inserter(boxes), &CutPiece::box);
  const BoxTree tree(boxes);
  std::vector<bool> isColored(pieces.size());
  for (std::size_t i = 0, last = 0; i < pieces.size(); ++i) {
    std::array<std::size_t, CutPiece::kColors> near{};  // how many pieces near this one have each color
    const double reach = std::min(boxes[i].Width(), boxes[i].Height()) / 2;
    for (const std::size_t other : tree.FindOverlapping(ZR_Inset(boxes[i], -reach))) {
      if (isColored[other]) ++near[pieces[other].color];
    }
    std::size_t best = (last + 1) % near.size();
    for (std::size_t k = 2; k <= near.size(); ++k) {
      if (const std::size_t color = (last + k) % near.size(); near[color] < near[best]) best = color;
    }
    pieces[i].color = last = best;
    isColored[i] = pieces[i].kind != CutPiece::Hole;  // holes are shown white
  }
}

std::vector<CutPiece> PiecesOf(Sheet& sheet) {
  std::vector<CutPiece> pieces;
  for (Sweep::Face& face : sheet.FindFaces()) {
    const CutPiece::Kind inside = face.depth % 2 == 1 ? CutPiece::Hole : CutPiece::LooseMiddle;
    const CutPiece::Kind kind = face.depth == 0 ? CutPiece::Piece : inside;
    const CZR_DoubleRect box = ZR_UniteBoxes(face.outline, [](Point at) { return ZR_BoxAround(at, 0); });
    pieces.push_back({std::move(face), box, kind});
  }
  ColorPieces(pieces);
  return pieces;
}

// The sheets that the jobs are cut from. Several jobs may share one.
class Sheets {
 public:
  Sheet& Need(const CZR_VyrnCutJob& job) {
    const auto same = std::ranges::find_if(m_sheets, [&job](const auto& each) { return each.first->SharesSheet(job); });
    return same == m_sheets.end() ? m_sheets.emplace_back(&job, Sheet()).second : same->second;
  }

  // Adds an object that this job cuts.
  void Add(const CZR_VyrnObject& object, const CZR_VyrnCutJob& job) {
    const CZR_VyrnCutterSettingsToolData& tool = job.GetToolFor(object);
    CZR_String& name = m_toolNames[&tool];
    if (name.empty()) name = CZR_VyrnCutterSettings::DescribeTool(tool);
    Need(job).Add(object, name);
  }

  std::vector<CutPiece> ListPieces(const CZR_VyrnCutJobList& jobs) {
    std::vector<CutPiece> pieces;
    for (auto& [job, sheet] : m_sheets) {
      for (CutPiece& piece : PiecesOf(sheet)) {
        piece.film = jobs.GetFilm(*job);
        pieces.push_back(std::move(piece));
      }
    }
    return pieces;
  }

 private:
  std::vector<std::pair<const CZR_VyrnCutJob*, Sheet>> m_sheets{};  // each with the first of its jobs
  std::map<const CZR_VyrnCutterSettingsToolData*, CZR_String> m_toolNames{};
};

}  // namespace

bool ZR_IsByPen(const CZR_VyrnObject& object, const CZR_VyrnCutJob& job, const CZR_VyrnCutter& cutter) {
  // Where a pen is put into one holder, the blade in the other one may cut in the same job.
  const bool isMixed = job.pen || HasAny(cutter.GetTraits().flags2, ModelFlags2::MixedJobs);
  return job.draws || job.GetToolFor(object).Draws() || (isMixed && object.GetCutDrawType().value == CutDrawType::Draw);
}

std::vector<CutPiece> ZR_FindPieces(const CZR_VyrnCutJobList& jobs, const CZR_VyrnCutter& cutter,
                                    const CZR_VyrnCutJob* only) {
  // By places in the page's order: what a job cuts of a shape is another object, but has the shape's place.
  std::map<std::int64_t, const CZR_VyrnCutJob*> jobOf;
  for (const CZR_VyrnCutJob& job : jobs.GetJobs()) {
    for (const CZR_VyrnObject* const object : job.objects) jobOf.emplace(object->GetTreeOrder(), &job);
  }
  Sheets sheets;
  for (const CZR_VyrnCutJob& job : jobs.GetJobs()) sheets.Need(job);  // as films are laid, and their pieces drawn
  const auto add = [&](const CZR_VyrnObject& object, const CZR_VyrnCutJob& job) {
    const bool isWanted = !only || only == &job;
    if (isWanted && GoesThrough(object) && !ZR_IsByPen(object, job, cutter)) sheets.Add(object, job);
  };
  std::unordered_set<std::int64_t> cropped;  // at the edge of the reach, where they stay open
  for (const CZR_VyrnObject* const object : jobs.FindCutOpen(cutter)) cropped.insert(object->GetTreeOrder());
  const auto isInParts = [&](const CZR_VyrnObject& object, const CZR_VyrnCutJob& job) {
    return job.tile || cropped.contains(object.GetTreeOrder());
  };
  // Pieces are found by whole shapes, as the jobs cut a line that two shapes share only once. Only for shapes that are
  // cut in parts, the jobs' own lines count.
  for (const CZR_VyrnObject* const object : jobs.GetShapes()) {
    const auto found = jobOf.find(object->GetTreeOrder());
    if (found != jobOf.end() && !isInParts(*object, *found->second)) add(*object, *found->second);
  }
  for (const CZR_VyrnCutJob& job : jobs.GetJobs()) {
    for (const CZR_VyrnObject* const object : job.objects) {
      if (isInParts(*object, job)) add(*object, job);
    }
  }
  return sheets.ListPieces(jobs);
}
