#include "text/LayerName.h"

#include <algorithm>
#include <cmath>

#include "core/text/SharedTexts.h"
#include "core/text/Unicode.h"
#include "document/objects/VyrnObject.h"
#include "text/VyrnObjectGroupText.h"

namespace Text {
constexpr TextId kGroup{14008}, kImage{14009}, kRectangle{14012}, kEllipse{14013};
constexpr TextId kWelded{14014}, kWeeding{14015}, kFrontMinusBack{14016}, kBackMinusFront{14017}, kCopies{14018};
constexpr TextId kClipPath{14019}, kClipMask{14020}, kBarrel{14021}, kWrapper{14022};
}  // namespace Text

namespace {

// What files call the program's own results. Any other name in brackets is shown without them.
constexpr std::pair<std::string_view, TextId> kResults[] = {
    {"<Union>", Text::kWelded},       {"<Weeding>", Text::kWeeding},   {"<F-B>", Text::kFrontMinusBack},
    {"<B-F>", Text::kBackMinusFront}, {"<duplicate>", Text::kCopies},  {"<group>", Text::kGroup},
    {"<ClipPath>", Text::kClipPath},  {"<ClipMask>", Text::kClipMask}, {"<barreldistort>", Text::kBarrel},
    {"<wrapper>", Text::kWrapper},
};

// A rectangle may be turned, an ellipse slanted as well.
CZR_String NameOfOutline(const CZR_VyrnObject& object) {
  const auto paths = object.GetPathList().GetPaths();
  if (paths.size() != 1 || !paths[0]->IsClosed() || paths[0]->GetNodeCount() != 4) return CZR_String(Text::kShape);
  const CZR_VyrnPath& path = *paths[0];
  const auto at = [&path](std::size_t node) { return path.GetAnchor(node)->position; };
  const Point side = at(1) - at(0), next = at(3) - at(0), middle = (at(0) + at(2)) * 0.5;
  const double size = 1 + std::hypot(side.x, side.y) + std::hypot(next.x, next.y), slack = size / 1000;
  const auto isSame = [slack](Point a, Point b) { return std::hypot(a.x - b.x, a.y - b.y) < slack; };
  if (!isSame(middle, (at(1) + at(3)) * 0.5)) return CZR_String(Text::kShape);  // its diagonals do not halve each other
  const auto isRound = [&](const PathSegment& segment) {
    const Point from = segment.start->position, to = segment.end->position;
    return segment.IsCurve() && isSame(segment.control1->position, from + (to - middle) * kQuarterCircleHandle) &&
           isSame(segment.control2->position, to + (from - middle) * kQuarterCircleHandle);
  };
  if (std::ranges::all_of(path.GetSegments(), isRound)) return CZR_String(Text::kEllipse);
  const bool hasCorners = std::abs(side.x * next.x + side.y * next.y) < slack * size;
  return CZR_String(hasCorners && std::ranges::none_of(path.GetSegments(), &PathSegment::IsCurve) ? Text::kRectangle
                                                                                                  : Text::kShape);
}

CZR_String NameOfKind(const CZR_VyrnObject& object) {
  if (object.GetKind() == ObjectKind::Image) return CZR_String(Text::kImage);
  return object.IsGroup() ? CZR_String(Text::kGroup) : NameOfOutline(object);
}

// A text is named after its first letters, with lines for gaps, until the user gives it another name.
std::optional<CZR_String> FindFirstLine(const CZR_VyrnObject& object, std::string_view name) {
  const auto* const text = dynamic_cast<const CZR_VyrnObjectGroupText*>(&object);
  if (!text) return std::nullopt;
  constexpr std::size_t kLetters = 8;
  const std::u16string all = text->GetText(), start = ZR_Utf8ToUtf16(name);
  const auto fits = [](char16_t shown, char16_t letter) { return shown == letter || shown == u'_'; };
  if (start.empty() || start.size() != std::min(all.size(), kLetters) ||
      !std::equal(start.begin(), start.end(), all.begin(), fits))
    return std::nullopt;
  const CZR_String line = ZR_Utf16ToUtf8(ZR_GetFirstLine(all));
  return line.empty() ? std::nullopt : std::optional(line);
}

}  // namespace

std::u16string ZR_GetFirstLine(const std::u16string& text) {
  const std::size_t begin = text.find_first_not_of(u" \r\n");
  if (begin == std::u16string::npos) return {};
  std::u16string line = text.substr(begin, text.find_first_of(u"\r\n", begin) - begin);
  std::ranges::replace(line, u'\t', u' ');  // of a spreadsheet
  return line;
}

CZR_String ZR_GetLayerName(const CZR_VyrnObject& object) {
  CZR_String name = object.GetOwn(Attributes::Name);
  for (const char* const origin : {" <dup>", " <break>"}) name.ReplaceAll(origin, "");
  std::size_t end = name.size();
  while (end > 0 && name[end - 1] == ')' && name.rfind(" (", end - 1) != name.npos) end = name.rfind(" (", end - 1);
  const CZR_String number = name.substr(end);  // each time that an object is pasted, its name gets a number
  name = name.substr(0, end);
  if (name.empty() || name == "<path>") return NameOfKind(object) + number;
  if (const std::optional<CZR_String> line = FindFirstLine(object, name)) return *line + number;
  if (const auto* const result = std::ranges::find(kResults, name, &std::pair<std::string_view, TextId>::first);
      result != std::end(kResults))
    return CZR_String(result->second) + number;
  const bool isInBrackets = name.size() > 2 && name.starts_with('<') && name.ends_with('>');
  return (isInBrackets ? CZR_String(name.substr(1, name.size() - 2)) : name) + number;
}
