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
  Stretch own;
  std::size_t other;
  Stretch others;  // the same stretch on the other outline; from > to: that one runs the other way
  bool isExact;    // no farther apart than the caller's distance; else only than kBeside
};

// The outlines are ranked, and each loses what it has in common with one of a higher rank that still has it.
class Lines {
 public:
  Lines(std::span<const CZR_VyrnPath* const> paths, double distance)
      : m_near(distance), m_outlines(paths.size()), m_ranks(paths.size()) {
    ReadThoseBesideOthers(paths);
    std::vector<CZR_DoubleRect> boxes;
    for (std::size_t i = 0; i < paths.size(); ++i) {
      for (const Chord& chord : m_outlines[i].GetChords()) {
        m_chords.push_back({i, &chord});
        boxes.push_back(ZR_BoxBetween(chord.from, chord.to));
      }
    }
    m_tree.emplace(boxes);
    // Closed outlines keep their lines before open ones, and long ones before short ones.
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
    std::vector<std::vector<Stretch>> removed(m_outlines.size());
    std::vector<std::optional<OwnParts>> parts(m_outlines.size());
    for (const std::size_t i : m_ranked) {
      removed[i] = FindRemoved(i, common[i], removed);
      if (!removed[i].empty()) parts[i] = GetRest(m_outlines[i], removed[i]);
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
        const auto [other, otherChord] = m_chords[k];
        if (m_ranks[other] >= m_ranks[number]) continue;
        for (const bool isExact : {true, false}) {
          if (const std::optional<Common> common = Compare(chord, other, *otherChord, isExact))
            found.push_back(*common);
        }
      }
    }
    return found;
  }

  // Finds the part of a chord that runs along a chord of the outline with that number.
  std::optional<Common> Compare(const Chord& chord, std::size_t number, const Chord& other, bool isExact) const {
    // A line that crosses another does not run along it, nor one that leaves it at 45 degrees, as in a tangram.
    constexpr double kAlike = 0.71;  // the cosine of almost 45 degrees
    const Point own = chord.to - chord.from, along = (other.to - other.from) * (1 / other.way.Length());
    if (std::abs(ZR_Dot(own, along)) < kAlike * chord.way.Length()) return std::nullopt;
    const double near = isExact ? m_near : m_beside;
    double from = 0, to = 1;  // the part of the chord
    // Narrows that part to where a value lies between two limits. The value changes evenly from the chord's start to
    // its end.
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
    const auto placeOnOther = [&](double t) { return other.way.from + std::lerp(alongStart, alongEnd, t); };
    return Common{{chord.way.from + from * chord.way.Length(), chord.way.from + to * chord.way.Length()},
                  number,
                  {placeOnOther(from), placeOnOther(to)},
                  isExact};
  }

  // Gives the stretches that an outline loses, by what it has in common with others. What these have lost themselves
  // does not count. A stretch may part a little from the other line, but begins and ends exactly on it: otherwise a gap
  // would open there.
  std::vector<Stretch> FindRemoved(std::size_t number, const std::vector<Common>& all,
                                   const std::vector<std::vector<Stretch>>& removed) const {
    std::vector<Stretch> exact, beside;
    for (const Common& common : all) {
      const double otherLength = m_outlines[common.other].GetLength();
      AddWhatOtherHas(common, removed[common.other], otherLength, common.isExact ? exact : beside);
    }
    const Course& outline = m_outlines[number];
    exact = Unite(std::move(exact), outline);
    beside = Unite(std::move(beside), outline);
    std::vector<Stretch> found;
    for (const Stretch& near : beside) {
      const auto first = std::ranges::lower_bound(exact, near.from, {}, &Stretch::to);
      const auto last = std::ranges::upper_bound(exact, near.to, {}, &Stretch::from);
      if (first >= last) continue;
      const Stretch common{std::max(first->from, near.from), std::min(std::prev(last)->to, near.to)};
      if (common.Length() > kTouch * near.Length()) found.push_back(common);
    }
    const bool isAll = found.size() == 1 && found[0].Length() == outline.GetLength();
    if (isAll) return found;  // also of an outline that is shorter than kLeast
    // On a closed outline, the last stretch goes on with the first.
    if (outline.IsClosed() && found.size() > 1 && found.front().from == 0 && found.back().to == outline.GetLength()) {
      found.back().to += found.front().to;
      found.erase(found.begin());
    }
    std::erase_if(found, [](const Stretch& stretch) { return stretch.Length() < kLeast; });
    return found;
  }

  // Joins stretches that overlap or nearly meet; one that nearly reaches an end of the outline goes up to it.
  std::vector<Stretch> Unite(std::vector<Stretch> stretches, const Course& outline) const {
    const double gap = 2 * m_near;
    std::ranges::sort(stretches, {}, &Stretch::from);
    std::vector<Stretch> united;
    for (const Stretch& stretch : stretches) {
      if (united.empty() || stretch.from > united.back().to + gap) {
        united.push_back(stretch);
      } else {
        united.back().to = std::max(united.back().to, stretch.to);
      }
    }
    if (!united.empty() && united.front().from < gap) united.front().from = 0;
    if (!united.empty() && united.back().to > outline.GetLength() - gap) united.back().to = outline.GetLength();
    return united;
  }

  // Adds those parts of `common` on which the other outline still has its line, as places on the own one.
  // `removedFromOther` is sorted, and `otherLength` is that outline's.
  static void AddWhatOtherHas(const Common& common, const std::vector<Stretch>& removedFromOther, double otherLength,
                              std::vector<Stretch>& stretches) {
    const auto [from, to] = std::minmax(common.others.from, common.others.to);
    const auto add = [&](double first, double last) {  // places on the other outline
      if (last <= first) return;
      const double whole = common.others.to - common.others.from;
      const auto placeOnOwn = [&](double place) {
        return common.own.from + (place - common.others.from) / whole * common.own.Length();
      };
      const auto [begin, end] = std::minmax({placeOnOwn(first), placeOnOwn(last)});
      stretches.push_back({begin, end});
    };
    double at = from;
    // The last stretch may run on over the start of a closed outline.
    if (!removedFromOther.empty() && removedFromOther.back().to > otherLength)
      at = std::max(at, removedFromOther.back().to - otherLength);
    for (const Stretch& removed : removedFromOther) {
      add(at, std::min(removed.from, to));
      at = std::max(at, removed.to);
    }
    add(at, to);
  }

  OwnParts GetRest(const Course& outline, const std::vector<Stretch>& removed) const {
    OwnParts parts;
    const auto add = [&](double from, double to) {
      if (to - from <= 2 * m_near) return;
      OutlineSegments part = outline.GetPart({from, to});  // empty: beside a length of miles, it is nothing
      if (!part.empty()) parts.push_back(std::move(part));
    };
    for (std::size_t i = 1; i < removed.size(); ++i) add(removed[i - 1].to, removed[i].from);
    if (outline.IsClosed()) {
      add(removed.back().to, removed.front().from + outline.GetLength());
    } else {
      add(0, removed.front().from);
      add(removed.back().to, outline.GetLength());
    }
    return parts;
  }

  const double m_near, m_beside = std::max(m_near, kBeside);
  std::vector<Course> m_outlines;
  std::vector<std::size_t> m_ranked;  // the outlines by rank, the highest first
  std::vector<std::size_t> m_ranks;   // of each outline; 0 is the highest
  struct ChordOfOutline {
    std::size_t outline;
    const Chord* chord;
  };
  std::vector<ChordOfOutline> m_chords;  // as the tree numbers them
  std::optional<BoxTree> m_tree;
};

}  // namespace

std::vector<std::optional<OwnParts>> ZR_FindOwnParts(std::span<const CZR_VyrnPath* const> paths, double distance) {
  return Lines(paths, distance).FindOwnParts();
}
