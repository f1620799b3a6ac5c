/*
 * Turns a cutter into the colours and marks with which its mat is drawn. The brand's look picks a
 * row of a constant table, and ZR_GetMatStyle copies that row into a new style. It then replaces
 * or adds what the row doesn't settle: the origin's corner from the cutter, the grid's greys from
 * the settings, and some extras for one look. Nothing is kept between calls, so a changed cutter
 * or setting shows only in a newly made style.
 */
#include "canvas/mat/Makers.h"

#include <algorithm>

#include "cutting/models/VyrnCutter.h"

namespace {

constexpr std::uint32_t Packed(std::uint32_t red, std::uint32_t green, std::uint32_t blue) {
  return ZR_PackRgb(red, green, blue);
}
constexpr std::uint32_t Grey(std::uint32_t level) { return Packed(level, level, level); }
constexpr std::uint32_t kGridGrey = Grey(230), kLineGrey = Grey(180);

// The rows below are filled by position. The colours all have the same type, so changing the order
// of these fields without the columns would still compile and swap colours.
struct Look {
  MatLook look;
  std::uint32_t mat, gridMinor, gridMajor, ticks, label, numbers, arrow, origin;
  MatMarks marks;
};

// What isn't named here keeps the default of MatMarks. Sizes are points at zoom 1: 48 gives an
// origin triangle with sides of 96 points at zoom 2.
constexpr MatMarks kHalfInch{.originSize = 48}, kSmall{}, kNotInPreview{.arrowInPreview = false};
constexpr MatMarks kNoArrow{.arrow = MatMarks::None};
constexpr MatMarks kTwoArrows{.arrow = MatMarks::TwoSmall, .originSize = 12};
// With isWedge the size is measured outwards from the cutting area: 10 puts a wedge's other two
// points 10 and 5 points from the corner.
constexpr MatMarks kWedges{.arrow = MatMarks::Block, .originSize = 10, .isWedge = true};
constexpr MatMarks kTwoWide{.arrow = MatMarks::TwoWide, .originSize = 25};

constexpr std::uint32_t kBlue = Packed(114, 162, 197), kPale = Packed(195, 218, 234), kSky = Packed(122, 193, 248);
constexpr std::uint32_t kRed = Packed(120, 0, 0), kRust = Packed(179, 51, 16), kInk = Grey(30);
constexpr std::uint32_t kTeal = Packed(153, 207, 219), kNavy = Packed(64, 104, 163);

// clang-format off
constexpr Look kLooks[] = {
//                      mat                    minor lines major lines ticks      name       numbers    arrow      origin     marks
  {MatLook::Plain,      kPale,                 kPale,      kBlue,      kPale,     kBlue,     kBlue,     kBlue,     kBlue,     kHalfInch},
  {MatLook::Grey,       Grey(100),             0,          0,          kInk,      kInk,      0,         kInk,      0,         kNotInPreview},
  {MatLook::GreyWithoutArrow, Grey(100),       0,          0,          kInk,      kInk,      0,         kInk,      0,         kNoArrow},
  {MatLook::Koala,      Packed(191, 211, 221), kGridGrey,  kLineGrey,  kGridGrey, kLineGrey, kLineGrey, kLineGrey, kLineGrey, kHalfInch},
  {MatLook::MyDigiDi,   Grey(240),             kGridGrey,  kLineGrey,  kGridGrey, kLineGrey, kLineGrey, kLineGrey, kLineGrey, kHalfInch},
  {MatLook::Gazelle,    Packed(205, 66, 97),   kGridGrey,  kLineGrey,  kRed,      0xFFFFFF,  kRed,      0xFFFFFF,  kRed,      kSmall},
  {MatLook::BlackCat,   Packed(232, 71, 16),   kGridGrey,  kLineGrey,  kRed,      kRust,     kRed,      kRust,     kRed,      kSmall},
  {MatLook::SilverBullet, Packed(27, 148, 198), kGridGrey, kLineGrey,  0,         0,         0,         0,         0,         kSmall},
  {MatLook::Nalbrook,   Grey(100),             Grey(240),  Grey(220),  kInk,      kInk,      0,         kInk,      0,         kSmall},
  {MatLook::SkyBlue,    kSky,                  kGridGrey,  kLineGrey,  0,         0,         0,         kInk,      0,         kSmall},
  {MatLook::Pazzles,    kGridGrey,             kTeal,      kLineGrey,  kTeal,     kTeal,     kTeal,     kTeal,     kTeal,     kTwoArrows},
  {MatLook::Silhouette, Grey(220),             kGridGrey,  kLineGrey,  Grey(80),  Grey(80),  Grey(80),  Grey(80),  Grey(80),  kWedges},
  {MatLook::Eclips,     Packed(158, 187, 231), Grey(225),  Grey(164),  kNavy,     kNavy,     0,         kNavy,     kNavy,     kTwoWide},
};
// clang-format on

std::uint32_t GreyOfPercent(long percent) {
  // 0 is black and 100 white; the division rounds down, so 50 gives 127. Clamping comes before the
  // cast, as a negative number would otherwise wrap to a huge one.
  return Grey(static_cast<std::uint32_t>(std::clamp(percent, 0L, 100L) * 255 / 100));
}

// A name given for the brand's mat wins. Without one, only the Silhouette look tells models apart;
// other mats bear the company's name.
CZR_String NameOf(const CZR_VyrnCutter& cutter) {
  const CutterMat& mat = cutter.GetBrand().mat;
  if (mat.name) return mat.name;
  return mat.look == MatLook::Silhouette ? "Silhouette " + cutter.GetModelName() : cutter.GetCompanyName();
}

}  // namespace

// Rows are found by their look, not by position, so their order is free. Without a cutter the
// style is the plain one, with an empty name.
CZR_VyrnMatStyle ZR_GetMatStyle(const CZR_VyrnCutter* cutter, long minorGrey, long majorGrey) {
  const MatLook mat = cutter ? cutter->GetBrand().mat.look : MatLook::Plain;
  const Look* const row = std::ranges::find(kLooks, mat, &Look::look);
  if (row == std::end(kLooks)) return {};  // a mat without a row was forgotten: the test of all models finds it
  const Look& look = *row;
  CZR_VyrnMatStyle style{.name = cutter ? NameOf(*cutter) : CZR_String(),
                         .mat = look.mat,
                         .gridMinor = look.gridMinor,
                         .gridMajor = look.gridMajor,
                         .ticks = look.ticks,
                         .label = look.label,
                         .numbers = look.numbers,
                         .arrow = look.arrow,
                         .origin = look.origin,
                         .marks = look.marks};
  // The corner differs by cutter, not by look, so no row sets it; without a cutter the default of
  // MatMarks stays.
  if (cutter) style.marks.originCorner = cutter->GetTraits().originCorner;
  // The 0 in these two rows' grid columns is only a placeholder, replaced here. Other looks ignore
  // both percentages.
  if (mat == MatLook::Grey || mat == MatLook::GreyWithoutArrow) {
    style.gridMinor = GreyOfPercent(minorGrey);
    style.gridMajor = GreyOfPercent(majorGrey);
  }
  if (mat == MatLook::Eclips) {
    style.area = Packed(242, 245, 241);
    style.cornerRadius = 45;
    style.labelInset = {15, 4};
    style.showsMaterial = style.fullInPreview = true;
  }
  return style;
}
