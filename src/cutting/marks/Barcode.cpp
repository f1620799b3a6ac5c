// The number of a job, as bars of two heights with the digits above them.
#include "cutting/marks/MarkFigures.h"

namespace {

// Millimetres.
constexpr double kBar = 1.26, kPitch = 3.16, kTall = 17, kShort = 6.8, kBase = 5;
constexpr double kCaptionSize = 6.8, kCaptionGap = 2, kFromMark = 35.5;
constexpr Point kLeastSheet{300, 500};

// 1 is a tall bar.
constexpr std::string_view kDigits[] = {"11000", "00011", "00101", "00110", "01001",
                                        "01010", "01100", "10001", "10010", "10100"};

// The bars, with their bottom right corner at 0, 0.
void BuildBarcode(CZR_VyrnPathList& paths, std::string_view digits) {
  std::string bars = "1";
  for (const char digit : digits) bars += kDigits[digit - '0'];
  bars += '1';
  double left = 0;
  for (const char bar : bars) {
    paths.AddRect({left, -kBase - (bar == '1' ? kTall : kShort), left + kBar, -kBase});
    left += kPitch;
  }
  const double width = left - kPitch + kBar;
  paths.AddRect({0, -kBase, width, 0});
  paths.TransformOriginals(CZR_Matrix::Affine(kUnitsPerMm, 0, 0, kUnitsPerMm, -width * kUnitsPerMm, 0));
}

void BuildCaption(CZR_VyrnPathList& paths, std::string_view digits) {
  const CZR_DoubleRect box = ZR_BuildLetters(paths, digits, kCaptionSize / 25.4);
  paths.TransformOriginals(
      CZR_Matrix::Translation(-box.right, -box.bottom - (kBase + kTall + kCaptionGap) * kUnitsPerMm));
}

}  // namespace

void ZR_AddBarcodes(MarkSheet& sheet, std::string_view digits) {
  const auto [left, top, right, bottom] = sheet.frame;
  const double slack = 1e-9;
  if (right - left < kLeastSheet.x * kUnitsPerMm - slack || bottom - top < kLeastSheet.y * kUnitsPerMm - slack) return;
  const double inset = sheet.GetSize() + kFromMark * kUnitsPerMm;
  for (const CZR_Matrix& place :
       {CZR_Matrix::Translation(right - inset, bottom), CZR_Matrix::Affine(-1, 0, 0, -1, left + inset, top)}) {
    for (const auto build : {BuildBarcode, BuildCaption}) {
      sheet.AddSolid([&](CZR_VyrnPathList& paths) {
        build(paths, digits);
        paths.TransformOriginals(place);
      });
    }
  }
}
