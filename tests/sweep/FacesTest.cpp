/*
 * Checks how FindFaces splits the plane along polylines, by the number of faces it returns at each
 * nesting depth. Box and Disc supply closed rings for the table of named cases, and Count reduces
 * the faces of one case to three numbers, which are compared with the expected ones.
 */
#include "sweep/Faces.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

namespace {

using Lines = std::vector<Sweep::Path::Polyline>;

Sweep::Path::Polyline Box(double left, double top, double right, double bottom) {
  return {{left, top}, {right, top}, {right, bottom}, {left, bottom}, {left, top}};
}

Sweep::Path::Polyline Disc(Point middle, double radius) {
  Sweep::Path::Polyline line;
  for (int i = 0; i <= 64; ++i) {
    // The modulus sends the last step back to angle 0, so the ring ends on exactly the point where
    // it began.
    const double angle = i % 64 * std::numbers::pi / 32;
    line.push_back(middle + Point{std::cos(angle), std::sin(angle)} * radius);
  }
  return line;
}

// How many lie in no other, in one, and in two.
std::array<std::size_t, 3> Count(const Lines& lines) {
  std::array<std::size_t, 3> counts{};
  // A depth of 3 or more makes at() throw, which fails the test.
  for (const Sweep::Face& face : Sweep::FindFaces(lines, 0.2)) ++counts.at(face.depth);
  return counts;
}

TEST(Faces, AreWhatLinesDivideThePlaneInto) {
  using Counts = std::array<std::size_t, 3>;
  // In the plate, the disc of radius 9 inside the hole of radius 20 has two rings round it, hence
  // the 1 at depth 2. Of the folds, x = 20 and x = 70 make three strips and the line at y = 20
  // divides the middle one; the line at y = 70 stops 5 short and divides nothing, so four remain.
  const struct {
    const char* name;
    Lines lines;
    Counts counts;
  } cases[] = {
      {"nothing", {}, {}},
      {"a plate with two holes, and a middle in one",
       {Box(0, 0, 90, 90), Disc({20, 20}, 9), Disc({60, 60}, 20), Disc({60, 60}, 9)},
       {1, 2, 1}},
      {"a hole that touches the edge at one point",
       {Box(0, 0, 90, 90), {{0, 45}, {20, 25}, {40, 45}, {20, 65}, {0, 45}}},
       {1, 1, 0}},
      {"boxes side by side, whose line runs the same way or back",
       {Box(0, 0, 30, 30), Box(30, 0, 60, 30), {{30, 60}, {30, 30}, {60, 30}, {60, 60}, {30, 60}}},
       {3, 0, 0}},
      {"a three by three puzzle",
       {Box(0, 0, 90, 90), {{30, 0}, {30, 90}}, {{60, 0}, {60, 90}}, {{0, 30}, {90, 30}}, {{0, 60}, {90, 60}}},
       {9, 0, 0}},
      {"four folds, one of them too short",
       {Box(0, 0, 90, 90), {{20, 0}, {20, 90}}, {{70, 0}, {70, 90}}, {{20, 20}, {70, 20}}, {{20, 70}, {65, 70}}},
       {4, 0, 0}},
      {"single lines that meet",
       {{{0, 0}, {50, 0}}, {{50, 0}, {25, 50}}, {{25, 50}, {0, 0}}, {{25, 50}, {25, 80}}},
       {1, 0, 0}},
      {"an outline that crosses itself", {{{0, 0}, {50, 50}, {50, 0}, {0, 50}, {0, 0}}}, {2, 0, 0}},
      {"lines nearer than any blade", {Box(0, 0, 90, 90), Box(0.05, 0.05, 89.95, 90)}, {1, 0, 0}},
  };
  for (const auto& [name, lines, counts] : cases) EXPECT_EQ(Count(lines), counts) << name;
}

}  // namespace
