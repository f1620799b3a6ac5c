#include "geometry/SharedLines.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "core/threads/Parallel.h"
#include "core/threads/Stopping.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/Course.h"
#include "geometry/Lines.h"

namespace {

constexpr double kLeast = 8;     // units, 2 mm: a shorter common stretch stays, or the line would only get more ends
constexpr double kBeside = 0.4;  // units, 0.1 mm: lines that part no farther, and meet again, run together
constexpr double kTouch = 0.6;   // of the way beside another line: circles that touch have less in common

// Where an outline lies on another one; there it may run the other way.
struct Common {
  Way own;
  std::size_t other;
  Way others;
  bool isExact;
};

class Lines {
 public:
  Lines(std::span<const CZR_VyrnPath* const> paths, double distance)
      : m_near(distance), m_outlines(paths.size()), m_ranks(paths.size()) {
    ReadThoseBesideOthers(paths);
    std::vector<CZR_DoubleRect> boxes;
    for (std::size_t i = 0; i < paths.size(); ++i) {
      for (const Chord& chord : m_outlines[i].GetChords()) {
        m_chords.emplace_back(i, &chord);
        boxes.push_back(ZR_BoxBetween(chord.from, chord.to));
      }
    }
    m_tree.emplace(boxes);
    m_ranked.resize(paths.size());
    std::iota(m_ranked.begin(), m_ranked.end(), std::size_t(0));
    std::ranges::stable_sort(m_ranked, std::greater(), [this](std::size_t i) {
      return std::pair(m_outlines[i].IsClosed(), m_outlines[i].GetLength());
    });
    for (std::size_t i = 0; i < m_ranked.size(); ++i) m_ranks[m_ranked[i]] = i;
  }

  std::vector<std::optional<OwnParts>> FindOwnParts() const {
    std::vector<std::vector<Common>> common(m_outlines.size());
    ZR_RunInParallel(m_outlines.size(), [&](std::size_t i) {
      ZR_StopIfAsked();
      common[i] = FindCommon(i);
    });
    std::vector<std::vector<Way>> gone(m_outlines.size());
    std::vector<std::optional<OwnParts>> parts(m_outlines.size());
    for (const std::size_t i : m_ranked) {
      if (gone[i] = FindGone(i, common[i], gone); !gone[i].empty()) parts[i] = GetRest(m_outlines[i], gone[i]);
    }
    return parts;
  }

 private:
  // An outline that lies apart has no line in common with others.
  void ReadThoseBesideOthers(std::span<const CZR_VyrnPath* const> paths) {
    std::vector<std::size_t> numbers;
    std::vector<CZR_DoubleRect> boxes;
    for (std::size_t i = 0; i < paths.size(); ++i) {
      if (paths[i]->pierce || !ZR_IsFinite(paths[i]->GetCurveBounds())) continue;
      numbers.push_back(i);
      boxes.push_back(ZR_Inset(paths[i]->GetCurveBounds(), -m_beside));
    }
    const BoxTree tree(boxes);
    ZR_RunInParallel(numbers.size(), [&](std::size_t i) {
      if (tree.FindOverlapping(boxes[i]).size() > 1) m_outlines[numbers[i]] = Course(*paths[numbers[i]], m_near / 4);
    });
  }

  std::vector<Common> FindCommon(std::size_t number) const {
    std::vector<Common> found;
    for (const Chord& chord : m_outlines[number].GetChords()) {
      for (const std::size_t k : m_tree->FindOverlapping(ZR_Inset(ZR_BoxBetween(chord.from, chord.to), -m_beside))) {
        const auto [other, its] = m_chords[k];
        if (m_ranks[other] >= m_ranks[number]) continue;
        for (const bool isExact : {true, false}) {
          if (const std::optional<Common> common = Compare(chord, other, *its, isExact)) found.push_back(*common);
        }
      }
    }
    return found;
  }

  // Finds the part of the first chord that is near to the other one.
  std::optional<Common> Compare(const Chord& chord, std::size_t number, const Chord& other, bool isExact) const {
    // Who crosses another line does not run along it, nor who leaves it at 45 degrees, as the pieces of a tangram do.
    constexpr double kAlike = 0.71;  // of the cosine
    const Point own = chord.to - chord.from, along = (other.to - other.from) * (1 / other.way.Length());
    if (std::abs(ZR_Dot(own, along)) < kAlike * chord.way.Length()) return std::nullopt;
    const double near = isExact ? m_near : m_beside;
    double from = 0, to = 1;
    const auto keepBetween = [&](double atStart, double atEnd, double least, double most) {
      const double change = atEnd - atStart;
      if (change == 0) {
        if (atStart < least || atStart > most) to = -1;
        return;
      }
      const auto [first, last] = std::minmax({(least - atStart) / change, (most - atStart) / change});
      from = std::max(from, first);
      to = std::min(to, last);
    };
    const Point start = chord.from - other.from, end = chord.to - other.from;
    const double alongStart = ZR_Dot(along, start), alongEnd = ZR_Dot(along, end);
    keepBetween(ZR_Cross(along, start), ZR_Cross(along, end), -near, near);
    keepBetween(alongStart, alongEnd, 0, other.way.Length());
    if (to <= from) return std::nullopt;
    const auto place = [&](double t) { return other.way.from + std::lerp(alongStart, alongEnd, t); };
    return Common{{chord.way.from + from * chord.way.Length(), chord.way.from + to * chord.way.Length()},
                  number,
                  {place(from), place(to)},
                  isExact};
  }

  // Only what is left of the others counts. Both ends are exactly on them, so that nothing opens there.
  std::vector<Way> FindGone(std::size_t number, const std::vector<Common>& all,
                            const std::vector<std::vector<Way>>& gone) const {
    std::vector<Way> exact, beside;
    for (const Common& common : all)
      AddLeft(common, gone[common.other], m_outlines[common.other].GetLength(), common.isExact ? exact : beside);
    const Course& outline = m_outlines[number];
    exact = Unite(std::move(exact), outline);
    beside = Unite(std::move(beside), outline);
    std::vector<Way> found;
    for (const Way& way : beside) {
      const auto first = std::ranges::lower_bound(exact, way.from, {}, &Way::to);
      const auto last = std::ranges::upper_bound(exact, way.to, {}, &Way::from);
      if (first >= last) continue;
      const Way common{std::max(first->from, way.from), std::min(std::prev(last)->to, way.to)};
      if (common.Length() > kTouch * way.Length()) found.push_back(common);
    }
    const bool isAll = found.size() == 1 && found[0].Length() == outline.GetLength();
    if (isAll) return found;
    if (outline.IsClosed() && found.size() > 1 && found.front().from == 0 && found.back().to == outline.GetLength()) {
      found.back().to += found.front().to;
      found.erase(found.begin());
    }
    std::erase_if(found, [](const Way& way) { return way.Length() < kLeast; });
    return found;
  }

  std::vector<Way> Unite(std::vector<Way> ways, const Course& outline) const {
    const double gap = 2 * m_near;
    std::ranges::sort(ways, {}, &Way::from);
    std::vector<Way> united;
    for (const Way& way : ways) {
      if (united.empty() || way.from > united.back().to + gap) {
        united.push_back(way);
      } else {
        united.back().to = std::max(united.back().to, way.to);
      }
    }
    if (!united.empty() && united.front().from < gap) united.front().from = 0;
    if (!united.empty() && united.back().to > outline.GetLength() - gap) united.back().to = outline.GetLength();
    return united;
  }

  // Adds the stretches of `common` on which the other outline is still there.
  static void AddLeft(const Common& common, const std::vector<Way>& gone, double length, std::vector<Way>& ways) {
    const auto [from, to] = std::minmax(common.others.from, common.others.to);
    const auto add = [&](double first, double last) {
      if (last <= first) return;
      const double whole = common.others.to - common.others.from;
      const auto place = [&](double at) {
        return common.own.from + (at - common.others.from) / whole * common.own.Length();
      };
      const auto [begin, end] = std::minmax({place(first), place(last)});
      ways.push_back({begin, end});
    };
    double at = from;
    // The last way may run on over the start of a closed outline.
    if (!gone.empty() && gone.back().to > length) at = std::max(at, gone.back().to - length);
    for (const Way& way : gone) {
      add(at, std::min(way.from, to));
      at = std::max(at, way.to);
    }
    add(at, to);
  }

  OwnParts GetRest(const Course& outline, const std::vector<Way>& gone) const {
    OwnParts parts;
    const auto add = [&](double from, double to) {
      if (to - from > 2 * m_near) parts.push_back(outline.GetPart({from, to}));
    };
    for (std::size_t i = 1; i < gone.size(); ++i) add(gone[i - 1].to, gone[i].from);
    if (outline.IsClosed()) {
      add(gone.back().to, gone.front().from + outline.GetLength());
    } else {
      add(0, gone.front().from);
      add(gone.back().to, outline.GetLength());
    }
    return parts;
  }

  const double m_near, m_beside = std::max(m_near, kBeside);
  std::vector<Course> m_outlines;
  std::vector<std::size_t> m_ranked, m_ranks;  // the first ones are kept
  std::vector<std::pair<std::size_t, const Chord*>> m_chords;
  std::optional<BoxTree> m_tree;
};

}  // namespace

std::vector<std::optional<OwnParts>> ZR_FindOwnParts(std::span<const CZR_VyrnPath* const> paths, double distance) {
  return Lines(paths, distance).FindOwnParts();
}
