// The order in which the head reaches its lines.
#include "cutting/jobs/Tour.h"

#include "geometry/PageUnits.h"

// A page that was saved and opened again has its nodes within rounding.
TEST(Tour, StaysTheSameWhereLabelsLieInRowsAndTheirPlacesAreRounded) {
  std::vector<Point> starts, rounded;
  for (int i = 0; i < 24; ++i) {
    const Point at{(16 + i % 4 * 46) * kUnitsPerInch / 25.4, (13.5 + i / 4 * 46) * kUnitsPerInch / 25.4};
    starts.push_back(at);
    rounded.push_back({std::round(at.x * 1000) / 1000, std::round(at.y * 1000) / 1000});
  }
  const TourRules rules{.mat = {794, 1123}, .band = 200};
  EXPECT_EQ(ZR_FindTour(starts, rules), ZR_FindTour(rounded, rules));
}
