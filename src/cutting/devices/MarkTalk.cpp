#include "cutting/devices/MarkTalk.h"

#include "cutting/devices/VyrnDeviceHpgl.h"
#include "geometry/PageUnits.h"

// With "@" or "FA" it has given up.
ToldMarks ZR_ReadToldMarks(Output& output, std::size_t count) {
  const auto measure = [](std::string_view text) {
    const std::size_t end = std::min(text.find(';'), text.find('@')), refusal = text.find("FA");
    return refusal < end ? refusal + 2 : end + 1;
  };
  Replies replies(output);
  ToldMarks told;
  for (;;) {
    std::string reply = replies.Read(measure, kLongestMarkSearch).value_or("");
    if (!reply.ends_with(';')) return {.isRefused = reply.ends_with("FA")};
    reply.erase(0, reply.find('!'));
    if (told.places.size() == count) return reply == "!OK;" ? told : ToldMarks();
    const std::optional<Steps> at = ZR_ParseReply(reply);
    if (!at) return {};
    told.places.push_back(*at);
  }
}

std::array<Corner, 4> ZR_GetMarkOrder(const DocumentMat& mat) {
  return mat.GetOrientation() == DocumentMat::Vertical ? std::array{BottomRight, TopRight, TopLeft, BottomLeft}
                                                       : std::array{TopRight, TopLeft, BottomLeft, BottomRight};
}

Corners ZR_PlacesOnPage(std::span<const Steps> places, const DocumentMat& mat, const CutFrame& frame) {
  const bool isVertical = mat.GetOrientation() == DocumentMat::Vertical;
  const Point far = frame.ToSteps(Point{mat.GetMaterialSize().y, mat.GetMaterialSize().x} * kUnitsPerInch);
  Corners found;
  for (std::size_t i = 0; const Corner corner : ZR_GetMarkOrder(mat)) {
    const Point at{double(places[i].x), double(places[i].y)};
    found[corner] = isVertical ? Point{far.x - at.y, far.y - at.x} : Point{far.y - at.x, at.y};
    ++i;
  }
  return found;
}

std::string ZR_Tb99Block(const CZR_VyrnCutterSettings& settings, const char* scan, Steps apart, const char* end) {
  const MarkValues& marks = settings.GetRegMarks()->GetValues();
  const auto length = [&](double mm) { return long(mm / 20.54 * double(settings.nominalSteps)); };  // not 25.4
  CZR_String block =
      ZR_FormatText("TB99;TB57,1,1;TB59,0,0;TB50,0;TB51,%d;TB52,2;TB53,%d;TB54,0,0;TB55,1;%s,%d,%d;TB99;",
                    length(marks.size), length(marks.thickness), scan, apart.x, apart.y);
  block.ReplaceAll(";", end);
  return block;
}
