/*
 * Works out the boxes in which raster ink is sent. One function joins boxes that touch, by
 * geometry alone. The other draws the picture within a box, finds patches of ink and joins those
 * that lie side by side. Both return their boxes in a fixed order: the first by the place of the
 * earliest box joined, the second from top to bottom.
 */
#include "engrave/Clusters.h"

#include <cmath>
#include <opencv2/imgproc.hpp>

namespace {

using Boxes = std::vector<CZR_DoubleRect>;

constexpr int kPatchGrowth = 8;             // units: ink that is nearer to other ink belongs to the same patch
constexpr double kMostPixels = 32'000'000;  // of a box that is looked into; the largest bed has half as many

Boxes FindPatches(const PenPicture& picture, const CZR_DoubleRect& box) {
  // Rounds outwards, so ink at the edges is not lost: 10.2 to 20.7 becomes 10 to 21.
  const CZR_Rect area{long(std::floor(box.left)), long(std::floor(box.top)), long(box.right) + 1, long(box.bottom) + 1};
  Bytes greys = picture.Draw({}, area, true);
  cv::Mat ink = cv::Mat(int(area.Height()), int(area.Width()), CV_8U, greys.data()) < 255;
  // Growing the ink also widens each patch beyond its true edge, which is why ZR_RefineCluster
  // cuts its results back to the box.
  cv::dilate(ink, ink, cv::Mat::ones(kPatchGrowth, kPatchGrowth, CV_8U));
  std::vector<std::vector<cv::Point>> contours;
  // The offset puts the contours back into the picture's coordinates. Ink within another patch's
  // hole gets no contour of its own, as the outer box covers it.
  cv::findContours(ink, contours, cv::RETR_EXTERNAL, cv::CHAIN_APPROX_SIMPLE, {int(area.left), int(area.top)});
  Boxes patches;
  for (const std::vector<cv::Point>& contour : contours) {
    const cv::Rect around = cv::boundingRect(contour);
    patches.push_back(CZR_Rect{around.x, around.y, around.x + around.width, around.y + around.height});
  }
  // ZR_RefineCluster stops its search at the first patch that lies too low, and so relies on this
  // order.
  std::ranges::sort(patches, {}, [](const CZR_DoubleRect& patch) { return std::pair(patch.top, patch.left); });
  return patches;
}

bool AreNeighbours(const CZR_DoubleRect& a, const CZR_DoubleRect& b, double distance) {
  // Negative when the two overlap sideways; such patches don't count as neighbours. With edges at
  // 100 and 130 the gap is 30, which is joined for a distance of 40 but not of 30.
  const double gap = std::max(b.left - a.right, a.left - b.right);
  return a.top <= b.bottom && b.top <= a.bottom && gap >= 0 && gap < distance;
}

}  // namespace

void ZR_MergeOverlapping(Boxes& boxes) {
  struct Cluster {
    CZR_DoubleRect box;
    std::size_t first;
  };
  std::vector<Cluster> clusters;
  for (const CZR_DoubleRect& box : boxes) clusters.push_back({box, clusters.size()});
  // Sweeps from left to right, until no more are joined: a box that has grown may reach one that was passed before.
  std::size_t before = 0;
  do {
    before = clusters.size();
    // With the left edges in order, a box that ends before the next one begins can't touch any
    // later one.
    std::ranges::sort(clusters, {}, [](const Cluster& each) { return each.box.left; });
    std::vector<Cluster> passed, open;  // open: a box that comes next may still touch it
    for (Cluster next : clusters) {
      std::erase_if(open, [&, left = next.box.left](const Cluster& each) {
        if (each.box.right < left) {
          passed.push_back(each);
          return true;
        }
        if (!each.box.Overlaps(next.box)) return false;
        next.box.Include(each.box);
        next.first = std::min(next.first, each.first);
        return true;
      });
      open.push_back(next);
    }
    clusters = std::move(passed);
    clusters.insert(clusters.end(), open.begin(), open.end());
  } while (clusters.size() != before);
  std::ranges::sort(clusters, {}, &Cluster::first);
  boxes.clear();
  for (const Cluster& cluster : clusters) boxes.push_back(cluster.box);
}

Boxes ZR_RefineCluster(const PenPicture& picture, const CZR_DoubleRect& box, double distance) {
  // Written as a negation so that a size that is not a number also returns the box whole.
  if (!(box.Width() * box.Height() < kMostPixels)) return {box};
  Boxes joined;
  const Boxes patches = FindPatches(picture, box);
  std::vector<bool> isTaken(patches.size());
  for (std::size_t i = 0; i < patches.size(); ++i) {
    if (isTaken[i]) continue;
    CZR_DoubleRect cluster = patches[i];
    for (std::size_t other = i + 1; other < patches.size() && patches[other].top <= cluster.bottom; ++other) {
      if (isTaken[other] || !AreNeighbours(cluster, patches[other], distance)) continue;
      cluster.Include(patches[other]);
      isTaken[other] = true;
    }
    joined.push_back(ZR_CommonBox(cluster, box));
  }
  // Fewer boxes than patches means that something was joined. With no ink, or a single patch, the
  // counts are equal and the box stays whole.
  return joined.size() < patches.size() ? joined : Boxes{box};
}
