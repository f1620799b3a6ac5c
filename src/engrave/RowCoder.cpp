/*
 * Turns the rows of a raster pass into compressed bytes, and groups similar rows into clusters.
 * Encode and SplitIntoClusters both go through Read, which gives greys, or powers for grey and
 * stamp marking. Its result lies in one shared buffer and holds only until the next Read.
 */
#include "engrave/RowCoder.h"

#include <cstring>

namespace {

constexpr std::size_t kLongestRun = 128;

// Where the burnt part of the row begins, and where it ends (exclusive). Both are the same if all is blank.
std::pair<long, long> FindBurnt(std::span<const std::uint8_t> row, std::uint8_t blank) {
  // Whole blocks of blanks go first, then single bytes. In a row of 100 that is burnt from 40 to
  // 49, the start moves to 32 and 40, the end to 68 and 50.
  constexpr long kStep = 32;
  std::array<std::uint8_t, kStep> blanks;
  blanks.fill(blank);
  const std::uint8_t *from = row.data(), *to = from + row.size();
  while (to - from >= kStep && std::memcmp(from, blanks.data(), kStep) == 0) from += kStep;
  while (from != to && *from == blank) ++from;
  while (to - from >= kStep && std::memcmp(to - kStep, blanks.data(), kStep) == 0) to -= kStep;
  while (from != to && to[-1] == blank) --to;
  return {from - row.data(), to - row.data()};
}

}  // namespace

// A count leads a byte that is repeated; 0, 3 and a count lead bytes that differ; 0, 0 ends the row.
std::string ZR_CompressRow(std::span<const std::uint8_t> row) {
  if (row.empty()) return {};
  std::string packed;
  while (!row.empty()) {
    // A lone last byte counts as a run of one. Differing bytes run on through the first of an
    // equal pair: A B C C gives 0 3 3 A B C, then 1 C, then 0 0.
    const bool repeats = row.size() == 1 || row[0] == row[1];
    const std::size_t most = std::min(row.size(), kLongestRun);
    std::size_t count = 1;
    while (count < most && (row[count] == row[count - 1]) == repeats) ++count;
    if (!repeats) packed += {0, 3};
    packed += char(count);
    packed.append(reinterpret_cast<const char*>(row.data()), repeats ? 1 : count);
    row = row.subspan(count);
  }
  return packed += {0, 0};
}

RowCoder::RowCoder(CZR_VyrnEngraveRasterPass& pass, const CZR_Rect& area, const CZR_VyrnEngravePreset& preset)
    : m_pass(pass),
      m_area(area),
      m_preset(preset),
      m_hasPowers(preset.markMode == MarkMode::Grey || preset.markMode == MarkMode::Stamp),
      m_row(std::size_t(area.Width())) {
  if (preset.markMode == MarkMode::Stamp) m_stamp.emplace(pass, area, preset);
  // The table rounds down before the share applies, and again after it: grey 128 gives 99, and 49
  // at half power.
  const double share = preset.pens[preset.pens.kDefaultPen].power / 100;
  // Black gets 199, which is full power.
  for (int grey = 0; grey < 256; ++grey) m_powerOfGrey[grey] = std::uint8_t((255 - grey) * 200 / 256 * share);
}

std::span<std::uint8_t> RowCoder::Read(long y, long left, long right) {
  const auto part = std::span(m_row).subspan(std::size_t(left - m_area.left), std::size_t(right - left));
  if (m_stamp) {
    // A stamp's row is fetched whole, and does not go through the power table.
    m_stamp->ReadRow(y, m_row);
    return part;
  }
  m_pass.ReadRow(y, left, part);
  if (m_hasPowers) std::ranges::transform(part, part.begin(), [this](int grey) { return m_powerOfGrey[grey]; });
  return part;
}

std::string RowCoder::Encode(long y, long left, long right) {
  const std::span<const std::uint8_t> row = Read(y, left, right);
  // Rounds up to eight pixels: 13 of them take 2 bytes as bits or 16 as powers, and the rest stays
  // 0.
  m_padded.assign((row.size() + 7) / 8 * (m_hasPowers ? 8 : 1), 0);
  if (m_hasPowers)
    std::ranges::copy(row, m_padded.begin());
  else
    ZR_PackDarkBits(row, m_padded.data());
  return ZR_CompressRow(m_padded);
}

// Rows are compared with the first one of their cluster, not with the one before, so small steps
// cannot add up: with a tolerance of 10, left edges at 100, 104 and 108 stay together, but 112
// opens a new cluster. When cancelled, it returns what it has so far.
std::vector<CZR_Rect> RowCoder::SplitIntoClusters(long tolerance, const CZR_VyrnProgress& progress) {
  std::vector<CZR_Rect> clusters;
  const std::uint8_t blank = m_hasPowers ? 0 : 255;  // no power, or white
  CZR_Rect opening;  // the first row of the cluster that is open; without a width, none is
  for (long i = 0; i < m_area.Height() && !progress.IsCancelled(); ++i) {
    const long y = m_preset.bottomUp ? m_area.bottom - 1 - i : m_area.top + i;
    const auto [from, to] = FindBurnt(Read(y, m_area.left, m_area.right), blank);
    const CZR_Rect row{m_area.left + from, y, m_area.left + to, y + 1};
    if (from == to) {
      opening = {};
    } else if (opening.Width() > 0 && std::abs(row.left - opening.left) <= tolerance &&
               std::abs(row.right - opening.right) <= tolerance) {
      CZR_Rect& open = clusters.back();
      open = {std::min(open.left, row.left), std::min(open.top, y), std::max(open.right, row.right),
              std::max(open.bottom, y + 1)};
    } else {
      opening = clusters.emplace_back(row);
    }
  }
  return clusters;
}
