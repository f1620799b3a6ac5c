#include "canvas/mat/Makers.h"

#include <algorithm>
#include <array>

namespace {

constexpr std::uint32_t Packed(std::uint32_t red, std::uint32_t green, std::uint32_t blue) {
  return ZR_PackRgb(red, green, blue);
}
constexpr std::uint32_t Grey(std::uint32_t level) { return Packed(level, level, level); }
constexpr std::uint32_t kGridGrey = Grey(230), kLineGrey = Grey(180);

struct Look {
  std::uint32_t mat, gridMinor, gridMajor, ticks, label, numbers, arrow, origin;
  MatMarks marks;
};

constexpr MatMarks kHalfInch{.originSize = 48, .originCorner = 2};
constexpr MatMarks kCorner{};
constexpr MatMarks kFirstCorner{.arrowInPreview = false, .originCorner = 0};
constexpr MatMarks kCuttersCorner{.arrowInPreview = false};
constexpr MatMarks kTwoArrows{.arrow = MatMarks::TwoSmall, .originSize = 12, .originCorner = 1};
constexpr MatMarks kWedges{.arrow = MatMarks::Block, .originSize = 10, .isWedge = true};
constexpr MatMarks kOneArrow{.arrow = MatMarks::Small, .originSize = 0};
constexpr MatMarks kTwoWide{.arrow = MatMarks::TwoWide, .originSize = 25, .originCorner = 0};

constexpr std::uint32_t kBlue = Packed(114, 162, 197), kPale = Packed(195, 218, 234), kSky = Packed(122, 193, 248);
constexpr std::uint32_t kRed = Packed(120, 0, 0), kRust = Packed(179, 51, 16), kInk = Grey(30);
constexpr std::uint32_t kTeal = Packed(153, 207, 219), kNavy = Packed(64, 104, 163);

// clang-format off
//                        mat                 minor lines major lines ticks      name       numbers    arrow      origin     marks
constexpr Look kPlain    {kPale,              kPale,      kBlue,      kPale,     kBlue,     kBlue,     kBlue,     kBlue,     kHalfInch};
constexpr Look kNamed    {Grey(100),          0,          0,          kInk,      kInk,      0,         kInk,      0,         kCuttersCorner};  // lines: see the settings
constexpr Look kKoala    {Packed(191, 211, 221), kGridGrey,  kLineGrey,  kGridGrey, kLineGrey, kLineGrey, kLineGrey, kLineGrey, kHalfInch};
constexpr Look kMyDigiDi {Grey(240),          kGridGrey,  kLineGrey,  kGridGrey, kLineGrey, kLineGrey, kLineGrey, kLineGrey, kHalfInch};
constexpr Look kGazelle  {Packed(205, 66, 97),   kGridGrey,  kLineGrey,  kRed,      0xFFFFFF,  kRed,      0xFFFFFF,  kRed,      kCorner};
constexpr Look kBlackCat {Packed(232, 71, 16),   kGridGrey,  kLineGrey,  kRed,      kRust,     kRed,      kRust,     kRed,      kCorner};
constexpr Look kBullet   {Packed(27, 148, 198),  kGridGrey,  kLineGrey,  0,         0,         0,         0,         0,         kCorner};
constexpr Look kNalbrook {Grey(100),          Grey(240),  Grey(220),  kInk,      kInk,      0,         kInk,      0,         kCorner};
constexpr Look kSkyBlue  {kSky,               kGridGrey,  kLineGrey,  0,         0,         0,         kInk,      0,         kCorner};
constexpr Look kVevor    {Packed(241, 100, 34),  Grey(240),  Grey(220),  kInk,      kInk,      0,         kInk,      0,         kFirstCorner};
constexpr Look kLoklik   {Packed(110, 206, 231), Grey(240),  Grey(220),  kInk,      kInk,      0,         kInk,      0,         kFirstCorner};
constexpr Look kPazzles  {kGridGrey,          kTeal,      kLineGrey,  kTeal,     kTeal,     kTeal,     kTeal,     kTeal,     kTwoArrows};
constexpr Look kSilhouette{Grey(220),         kGridGrey,  kLineGrey,  Grey(80),  Grey(80),  Grey(80),  Grey(80),  Grey(80),  kWedges};
constexpr Look kCraftRobo{kPale,              kGridGrey,  kLineGrey,  Grey(120), kLineGrey, kLineGrey, kLineGrey, kLineGrey, kWedges};
constexpr Look kSkyCut   {Packed(84, 196, 207),  kGridGrey,  kLineGrey,  0xFFFFFF,  0xFFFFFF,  0xFFFFFF,  0xFFFFFF,  0,         kOneArrow};
constexpr Look kEclips   {Packed(158, 187, 231), Grey(225),  Grey(164),  kNavy,     kNavy,     0,         kNavy,     kNavy,     kTwoWide};
// clang-format on

struct Maker {
  const char* name = "";
  const Look* look = &kNamed;
  bool isCompanys = false;            // it has the name of the cutter's company
  std::optional<int> originCorner{};  // of a plain one; none: that of the cutter
  bool hasArrow = true;               // likewise
};

// Documents keep the place in this list.
constexpr auto kMakers = std::to_array<Maker>({
    {"", &kPlain},  // 0
    {"AM.CO.ZA"},
    {"ANAgraph Express"},
    {"APD"},
    {"ArtSign"},
    {"Arthur"},
    {"ASC365"},
    {"Bascocut"},
    {"BDF"},
    {"Black Cat", &kBlackCat},
    {"Blacksail"},  // 10
    {"Bridge"},
    {"Brother", &kSkyBlue},
    {"Calortrans"},
    {"Copam"},
    {"Cotek"},
    {"CutOK"},
    {"", &kPlain},
    {"Cricut", &kSkyBlue},
    {"CraftROBO", &kCraftRobo},
    {"Croc-Cut"},  // 20
    {"CUYI"},
    {"DGI"},
    {"Dika"},
    {"Dragon"},
    {"EasySign"},
    {"eCraft", &kPlain},
    {"Brulo"},
    {"FlyCut"},
    {"Focusbinding"},
    {"Madrel", &kKoala},  // 30
    {"Galaxy"},
    {"Gazelle", &kGazelle},
    {.isCompanys = true},
    {"Graphtec/CraftROBO"},
    {.name = "KOV", .hasArrow = false},
    {.name = "KOV Laser", .originCorner = 0},
    {"KOV Desk", &kSkyBlue},
    {"KOV DreyII"},
    {"KOV DreyII-CR"},
    {"Gerber"},  // 40
    {"Gercutter"},
    {"Goldcut"},
    {"Gota de Tinta"},
    {"HefeiKaxing"},
    {"Helo"},
    {"HighLight"},
    {"Trelwick"},
    {"Ioline"},
    {"Janome"},
    {"Jinka"},  // 50
    {"KASA"},
    {"Katana"},
    {"KingCut"},
    {"KNK"},
    {"KOALA", &kKoala},
    {"LIYU"},
    {"LOKLIK", &kLoklik},
    {"Marsh"},
    {"", &kPlain},
    {"MOMO"},  // 60
    {"Moriah"},
    {"MUSE"},
    {"Mutoh"},
    {"MyCut"},
    {"MyDigiDi", &kMyDigiDi},
    {"OmniSign Plus"},
    {"Pazzles", &kPazzles},
    {"Pazzles Vue", &kPazzles},
    {"Creation PCut"},
    {"PixMax"},  // 70
    {"Polaris"},
    {"PowerCut"},
    {"Spangletcut"},
    {},
    {"ProCut Creation"},
    {"Rabbit"},
    {"Ramtin"},
    {"Redsail"},
    {"Refine"},
    {"Rheinstern"},  // 80
    {"ROHS"},
    {"Roland"},
    {"Saga"},
    {"Secabo"},
    {"SignKey"},
    {"SignMax"},
    {"SignWarehouse"},
    {"Silhouette", &kSilhouette},
    {"Silhouette", &kSilhouette},
    {"Silhouette", &kSilhouette},  // 90
    {"Silhouette", &kSilhouette},
    {"Silhouette", &kSilhouette},
    {"Sizzix eclips", &kEclips},
    {"Sizzix eclips 2", &kEclips},
    {"Silver Bullet", &kBullet},
    {"SkyCut", &kSkyCut},
    {"SSK"},
    {"STM Robotics"},
    {"Summa"},
    {"Wessmar"},  // 100
    {"UKCutter"},
    {"Nalbrook", &kNalbrook},
    {"VEVOR"},
    {"VEVOR SMART1", &kVevor},
    {"VicSign"},
    {"VinylExpress"},
    {"VinylExpress Panther"},
    {"VinylExpress Rogue"},
    {"Vinyl Systems"},
});
static_assert(kMakers.size() == 110);

// By the cutter, not by the document. Another maker's has no name here.
CZR_String NameOfSilhouette(const CutterFrame& cutter) {
  return cutter.name.starts_with("silhouette") ? "Silhouette " + cutter.modelName : CZR_String();
}

std::uint32_t GreyOfPercent(long percent) {
  return Grey(static_cast<std::uint32_t>(std::clamp(percent, 0L, 100L) * 255 / 100));
}

}  // namespace

CZR_VyrnMatStyle ZR_GetMatStyle(int maker, const CutterFrame& cutter, long minorGrey, long majorGrey) {
  const bool isKnown = maker >= 0 && maker < std::ssize(kMakers);
  const Maker& row = kMakers[isKnown ? static_cast<std::size_t>(maker) : 0];
  const Look& look = *row.look;
  CZR_VyrnMatStyle style{.name = row.name,
                         .mat = look.mat,
                         .gridMinor = look.gridMinor,
                         .gridMajor = look.gridMajor,
                         .ticks = look.ticks,
                         .label = look.label,
                         .numbers = look.numbers,
                         .arrow = look.arrow,
                         .origin = look.origin,
                         .marks = look.marks};
  if (&look == &kNamed) {
    style.gridMinor = GreyOfPercent(minorGrey);
    style.gridMajor = GreyOfPercent(majorGrey);
    style.marks.originCorner = row.originCorner.value_or(cutter.originCorner);
    if (!row.hasArrow) style.marks.arrow = MatMarks::None;
  }
  if (row.isCompanys) style.name = cutter.company;
  if (&look == &kSilhouette && !cutter.name.empty()) style.name = NameOfSilhouette(cutter);
  if (&look == &kSkyCut) style.background = Grey(234);
  if (&look == &kEclips) {
    style.area = Packed(242, 245, 241);
    style.cornerRadius = 45;
    style.labelInset = {15, 4};
    style.showsMaterial = style.fullInPreview = true;
  }
  return style;
}
