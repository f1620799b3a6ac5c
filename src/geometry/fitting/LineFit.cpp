#include "geometry/fitting/LineFit.h"

std::vector<double> ZR_FitLine(std::span<const Point> points) {
  double sumX = 0, sumY = 0, sumXX = 0, sumXY = 0;
  for (const auto [x, y] : points) {
    sumX += x;
    sumY += y;
    sumXX += x * x;
    sumXY += x * y;
  }
  const double count = double(points.size()), divisor = count * sumXX - sumX * sumX;
  std::vector<double> fitted;
  for (const auto [x, y] : points) {
    fitted.push_back(divisor == 0 ? y : ((count * sumXY - sumX * sumY) * x + sumXX * sumY - sumX * sumXY) / divisor);
  }
  return fitted;
}
