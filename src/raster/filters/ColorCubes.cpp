#include "raster/filters/ColorCubes.h"

#include <algorithm>
#include <array>
#include <bit>
#include <limits>
#include <memory>
#include <numeric>

#include "core/threads/Job.h"

namespace {

struct Tally {
  std::uint64_t count = 0, red = 0, green = 0, blue = 0;

  void Add(const Tally& more) { *this = {count + more.count, red + more.red, green + more.green, blue + more.blue}; }
  ZR_RGBA Mean(std::uint64_t rounding) const {
    const auto mean = [&](std::uint64_t sum) { return static_cast<std::uint8_t>((sum + rounding) / count); };
    return {mean(red), mean(green), mean(blue), 0};
  }
};

// The bits of red, green and blue in turn, from the highest: three of them choose a child, and sorted colours lie in
// the order of the tree.
std::uint32_t PlaceOf(const std::uint8_t* pixel) {
  const auto spread = [](std::uint32_t bits) {
    bits = (bits | bits << 8) & 0xF00F;
    bits = (bits | bits << 4) & 0xC30C3;
    return (bits | bits << 2) & 0x249249;
  };
  return spread(pixel[0]) << 2 | spread(pixel[1]) << 1 | spread(pixel[2]);
}

Tally TallyOf(std::uint32_t place, std::uint64_t count) {
  const auto channel = [&](int shift) {
    std::uint64_t value = 0;
    for (int bit = 0; bit < 8; ++bit) value |= (place >> (3 * bit + shift) & 1) << bit;
    return value * count;
  };
  return {count, channel(2), channel(1), channel(0)};
}

std::vector<std::uint32_t> SortedPlaces(const CZR_Image& image) {
  std::vector<std::uint32_t> places(image.GetPixels().size() / 4), sorted(places.size());
  for (std::size_t i = 0; i < places.size(); ++i) places[i] = PlaceOf(&image.GetPixels()[4 * i]);
  for (const int shift : {0, 12}) {  // by radix
    std::vector<std::size_t> starts(4096);
    for (const std::uint32_t place : places) ++starts[place >> shift & 4095];
    std::exclusive_scan(starts.begin(), starts.end(), starts.begin(), std::size_t{0});
    for (const std::uint32_t place : places) sorted[starts[place >> shift & 4095]++] = place;
    places.swap(sorted);
  }
  return places;
}

// An octree with nodes only where colours differ. The leaves that cost least are removed first; their pixels still
// count for their parent.
class PrunedTree {
 public:
  explicit PrunedTree(const CZR_Image& image) {
    const std::vector<std::uint32_t> places = SortedPlaces(image);
    std::size_t colors = 1;
    for (std::size_t i = 1; i < places.size(); ++i) colors += places[i] != places[i - 1];
    m_nodes.reserve(2 * colors);
    m_root = Build(places);
  }

  // Gives nothing when it is cancelled.
  std::vector<Tally> Reduce(long colors, const CZR_VyrnProgress* progress) {
    while (m_leaves > colors) {
      if (progress && progress->IsCancelled()) return {};
      Prune(m_root, m_root.cost, 0);
    }
    std::vector<Tally> leaves;
    Collect(m_root, leaves);
    return leaves;
  }

 private:
  struct Node {
    Tally tally{};
    std::uint64_t cost = 0;   // of a leaf: its pixels times its parent's area; of others: the least below; 0: unknown
    std::uint32_t first = 0;  // the number of the first child
    std::uint8_t children = 0;
    std::uint8_t level = 0;  // the highest one on which its colours part, from 1; 0: it has one colour
  };

  // Builds the tree of some colours, given by PlaceOf and sorted. Levels on which all of them lie in one cube get no
  // node: the highest bit in which the first and the last colour differ tells the node's level, of three bits each.
  Node Build(std::span<const std::uint32_t> places) {
    Node node{.level = static_cast<std::uint8_t>((std::bit_width(places.front() ^ places.back()) + 2) / 3)};
    if (node.level == 0) {
      ++m_leaves;
      return {.tally = TallyOf(places.front(), places.size())};
    }
    const int shift = 3 * (node.level - 1);
    std::array<std::uint32_t, 9> starts{};  // where each child's colours begin, and the end
    while (starts[node.children] < places.size()) {
      const std::uint32_t first = places[starts[node.children]];
      const std::uint32_t nextCube = ((first >> shift) + 1) << shift;  // the first place beyond the child's cube
      starts[++node.children] = static_cast<std::uint32_t>(std::ranges::lower_bound(places, nextCube) - places.begin());
    }
    node.first = static_cast<std::uint32_t>(m_nodes.size());
    m_nodes.resize(node.first + node.children);
    for (unsigned i = 0; i < node.children; ++i) {
      const Node child = Build(places.subspan(starts[i], starts[i + 1] - starts[i]));
      node.tally.Add(child.tally);
      m_nodes[node.first + i] = child;
    }
    return node;
  }

  // Removes the leaves below a node that cost no more than the limit. False: the node itself is such a leaf. Above the
  // root, the parent's level is 0.
  bool Prune(Node& node, std::uint64_t limit, int parentLevel) {
    // Without the leaf, its pixels get the parent's mean, which may be as far away as that one's cube is wide. The cost
    // is the square of that way for each pixel.
    const std::uint64_t costAsLeaf = node.tally.count << 2 * parentLevel;
    if (node.children == 0 && node.cost == 0) node.cost = costAsLeaf;
    if (node.cost > limit) return true;
    if (node.children == 0) {
      --m_leaves;
      return false;
    }
    Node* const children = &m_nodes[node.first];
    const int count = std::exchange(node.children, 0);
    for (int i = 0; i < count; ++i) {
      if (!Prune(children[i], limit, node.level)) continue;
      node.cost = node.children == 0 ? children[i].cost : std::min(node.cost, children[i].cost);
      children[node.children++] = children[i];
    }
    // A single child with children takes the node's place. With a single leaf, or nothing, the node becomes a leaf,
    // which Reduce may remove in its next round: one round takes only what was a leaf before it.
    if (node.children == 1 && children[0].children > 0) {
      node = children[0];
    } else if (node.children <= 1) {
      m_leaves += 1 - node.children;
      node.children = 0;
      node.cost = costAsLeaf;
    }
    return true;
  }

  void Collect(const Node& node, std::vector<Tally>& leaves) const {
    if (node.children == 0) leaves.push_back(node.tally);
    for (unsigned i = 0; i < node.children; ++i) Collect(m_nodes[node.first + i], leaves);
  }

  std::vector<Node> m_nodes;
  long m_leaves = 0;
  Node m_root;
};

// What it costs to show both in their common mean: the sum of the squares by which their pixels move.
double CostOfJoining(const Tally& a, const Tally& b) {
  const auto square = [&](std::uint64_t Tally::*sum) {
    const double away = double(a.*sum) / double(a.count) - double(b.*sum) / double(b.count);
    return away * away;
  };
  const double weight = double(a.count) * double(b.count) / double(a.count + b.count);
  return weight * (square(&Tally::red) + square(&Tally::green) + square(&Tally::blue));
}

// Joins two colors at a time, always those that cost least.
void JoinLikeColors(std::vector<Tally>& colors, std::size_t most) {
  while (colors.size() > most) {
    std::size_t kept = 0, joined = 1;
    double least = std::numeric_limits<double>::infinity();
    for (std::size_t i = 0; i < colors.size(); ++i) {
      for (std::size_t k = i + 1; k < colors.size(); ++k) {
        const double cost = CostOfJoining(colors[i], colors[k]);
        if (cost < least) {
          least = cost;
          kept = i;
          joined = k;
        }
      }
    }
    colors[kept].Add(colors[joined]);
    colors.erase(colors.begin() + std::ptrdiff_t(joined));
  }
}

// An octree of seven levels, to which pixels are added one by one. When there are too many nodes, rare leaves are
// merged into a sibling or into their parent.
class MergedTree {
 public:
  void Insert(const std::uint8_t* pixel) {
    constexpr long kMostNodes = 65536;
    const std::uint32_t place = PlaceOf(pixel);
    const Tally one{1, pixel[0], pixel[1], pixel[2]};
    Node* node = &m_root;
    for (int bit = 7; node->tally.Add(one), !node->isLeaf; --bit) {
      std::unique_ptr<Node>& child = node->children[place >> 3 * bit & 7];
      if (!child) {
        child = std::make_unique<Node>(Node{.isLeaf = bit == 1});
        ++m_nodes;
        m_leaves += child->isLeaf;
      }
      node = child.get();
    }
    for (std::uint64_t limit = 1; m_nodes > kMostNodes; ++limit) Merge(m_root, limit);
  }

  std::vector<ZR_RGBA> Reduce(long colors) {
    for (std::uint64_t limit = 1; m_leaves > colors; ++limit) Merge(m_root, limit);
    std::vector<ZR_RGBA> palette;
    Collect(m_root, palette);
    if (palette.empty()) palette.push_back(m_root.tally.Mean(m_root.tally.count / 2));
    return palette;
  }

 private:
  struct Node {
    bool isLeaf = false;
    Tally tally{};
    std::array<std::unique_ptr<Node>, 8> children{};

    Node* FirstChild() const {
      const auto found = std::ranges::find_if(children, [](const auto& child) { return child != nullptr; });
      return found == children.end() ? nullptr : found->get();
    }
  };

  void Merge(Node& node, std::uint64_t limit) {
    bool onlyLeaves = true;
    for (const auto& child : node.children) {
      if (child && !child->isLeaf) Merge(*child, limit);
      onlyLeaves &= !child || child->isLeaf;
    }
    node.isLeaf = onlyLeaves && node.tally.count <= limit;
    m_leaves += node.isLeaf;
    for (auto& child : node.children) {
      if (!child || !child->isLeaf || (!node.isLeaf && child->tally.count > limit)) continue;
      const Tally gone = std::exchange(child, nullptr)->tally;
      --m_nodes;
      --m_leaves;
      for (Node* heir = node.FirstChild(); heir; heir = heir->FirstChild()) heir->tally.Add(gone);
    }
  }

  static void Collect(const Node& node, std::vector<ZR_RGBA>& palette) {
    if (node.isLeaf) palette.push_back(node.tally.Mean(node.tally.count / 2));
    for (const auto& child : node.children)
      if (child) Collect(*child, palette);
  }

  Node m_root;
  long m_nodes = 1, m_leaves = 0;
};

}  // namespace

std::vector<ZR_RGBA> ZR_PruneToPalette(const CZR_Image& image, long colors, const CZR_VyrnProgress* progress) {
  // The cubes part colours at fixed places: one flat colour may lie in two of them, and push out a rarer one.
  constexpr long kMostCubes = 256, kCubesOfColor = 8;
  std::vector<Tally> found = PrunedTree(image).Reduce(std::min(colors * kCubesOfColor, kMostCubes), progress);
  JoinLikeColors(found, std::size_t(colors));
  std::vector<ZR_RGBA> palette;
  for (const Tally& color : found) palette.push_back(color.Mean(0));
  return palette;
}

std::vector<ZR_RGBA> ZR_MergeToPalette(const CZR_Image& image, long colors) {
  MergedTree tree;
  for (std::size_t i = 0; i < image.GetPixels().size(); i += 4) tree.Insert(&image.GetPixels()[i]);
  return tree.Reduce(colors);
}
