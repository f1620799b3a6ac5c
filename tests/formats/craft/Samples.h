// Files of other cutting programs, written after their layouts: no real ones were at hand.
#pragma once

#include "core/io/BitStreamLittleEndian.h"
#include "draw/Image.h"

struct Out : CZR_BitStreamLittleEndian {
  using Numbers = std::initializer_list<double>;
  Out& Raw(std::string_view bytes) { return WriteBytes(bytes), *this; }
  Out& Pad(std::size_t bytes, char filler = 0x55) { return Raw(std::string(bytes, filler)); }
  Out& Text8(std::string_view text) { return U8({double(text.size())}).Raw(text); }
  Out& U8(Numbers values) {
    return Each(values, [this](double v) { WriteUInt8(long(v)); });
  }
  Out& U16(Numbers values) {
    return Each(values, [this](double v) { WriteUInt16(long(v)); });
  }
  Out& I32(Numbers values) {
    return Each(values, [this](double v) { WriteUInt32(long(v)); });
  }
  Out& F32(Numbers values) {
    return Each(values, [this](double v) { WriteFloat(v); });
  }
  Out& F64(Numbers values) {
    return Each(values, [this](double v) { WriteDouble(v); });
  }
  Out& Each(Numbers values, std::function<void(double)> write) { return std::ranges::for_each(values, write), *this; }
  std::string Get() { return std::string(ZR_AsText(GetByteVector())); }
};

inline constexpr char kSampleFont[] = "Liberation Sans";
inline constexpr std::string_view kRedPixel{"\0\0\xFF", 3}, kBluePixel{"\xFF\0\0", 3};

// On a page 10 inches high: a frame with a round hole, an arc, a spline, a triangle, a line, letters, a picture.
inline std::string GsdSample() {
  Out out;
  out.Raw("GRAPHTEC PRT&CUT").Pad(112).U8({3, 3, 4, 2}).F64({254, 254});
  const auto whole = [&](double op, double value) { out.U8({op, 4, 3, 1}).I32({value}); };
  const auto real = [&](double op, double value) { out.U8({op, 4, 4, 1}).F64({value}); };
  const auto pair = [&](double op, double x, double y) { out.U8({op, 4, 4, 2}).F64({x * 25.4, y * 25.4}); };
  const auto begin = [&](double kind) { out.U8({0, 4, 0, 7, 1, 4, 0, kind}); };
  begin(9), whole(4, 0xFF0000), out.U8({16, 5, 2, 1}).U16({0xFF}).U8({5, 5, 1, 0}).Text8("dropped");
  pair(10, 1, 9), pair(10, 3, 9), pair(10, 3, 7), pair(10, 1, 7);
  begin(4), pair(10, 2, 8), pair(10, 0.5, 0), real(21, 0.5), whole(22, 1);
  begin(4), pair(10, 5, 8), pair(10, 1, 0), real(20, 3 * M_PI / 2), real(20, M_PI / 2), whole(22, 0);
  begin(5), whole(17, 9), pair(14, 1, 6), pair(14, 1, 5), pair(14, 2, 5), pair(14, 3, 5), pair(14, 3, 6);
  for (const double knot : {0, 0, 0, 0, 1, 2, 2, 2, 2}) real(18, knot);
  begin(1), whole(22, 1), whole(11, 3), pair(12, 4, 6), pair(12, 5, 6), pair(12, 5, 5);
  begin(0), pair(10, 6, 6), pair(10, 7, 5);
  begin(6), pair(10, 1, 3), pair(32, 1, 1), out.U8({34, 4, 5}).Text8("\xC4\x80").U8({35, 4, 5}).Text8(kSampleFont);
  whole(38, 0);
  begin(8), pair(10, 4, 2), pair(48, 1, 2), whole(1, 0), whole(50, 0);
  out.I32({1, 2, 24}).U16({0}).Raw(kRedPixel).Pad(1).Raw(kBluePixel).Pad(1), whole(53, 0);
  return out.U8({0, 16}).Raw("after the end").Get();
}

class WpcWriter : public Out {
 public:
  WpcWriter(int schema, double objects) : m_schema(schema) {
    Pad(8).Text8("head").Pad(4).Pad(21).I32({7, -1, 7});
    for (int entry = 0; entry < 2; ++entry) Pad(12).Text8("a").Text8("bc").Pad(8);
    Pad(9).Text8("d").Text8("").Pad(5).Text8("e").Pad(31).U16({objects});
  }
  Out& Class(std::string_view name, int schema = 0) {
    return U16({0xFFFF, double(schema ? schema : m_schema), double(name.size())}).Raw(name);
  }
  Out& Bounds(Numbers box) { return Pad(m_schema == 100 ? 21 : 25).F64(box).Pad(1); }
  // How many values stand before and after it, in the schemas 100, 104, and the later ones.
  void Style(std::array<std::pair<int, int>, 3> around, bool hasPattern = false) {
    const auto [leading, trailing] = around[m_schema == 100 ? 0 : m_schema == 104 ? 1 : 2];
    Pad(4 * (leading - 4)).I32({hasPattern ? 5. : 0., 0x00FF00, 7, double(hasPattern)});
    if (hasPattern)
      Pad(8).U16({1}).Pad(20).I32({5, 7}).Pad(12).I32({2, 1, 24}).Pad(12).U16({6}).Raw(kRedPixel).Raw(kBluePixel);
    Pad(4 * trailing);
  }
  void PathStyle(bool hasPattern = false) { Style({{{9, 2}, {9, 23}, {10, 23}}}, hasPattern); }
  Out& Font() { return Pad(32).Raw({"Font\0", 5}).Pad(25); }

 private:
  int m_schema;
};

// From (1, 0) to (9, 4): a group of a slice and a patterned line; a circle, an ellipse, a drill mark, a picture,
// letters.
inline std::string WpcSample(int schema) {
  WpcWriter out(schema, 6);
  out.Class("EPicture", std::min(schema, 107));
  if (schema != 100) out.Pad(12).Text8("x").Pad(21).Text8("y");
  out.Pad(8).I32({2});
  out.Class("EPath"), out.Bounds({0, 0, 0, 0}), out.PathStyle();
  out.I32({4, 0, 1, 3, 1, 6}).F64({1, 0, 2, 0, 1, 0, 0, 0, 1, 1, 1, 0});
  out.U16({0x8003}), out.Bounds({0, 0, 0, 0}), out.PathStyle(true);
  out.I32({2, 0, 2, 4}).F64({1, 3, 1, 4, 2, 3, 2, 4});
  out.Bounds({0, 0, 0, 0});
  out.Class("ECircle"), out.Bounds({3, 0, 4, 1}), out.Style({{{9, 1}, {10, 21}, {10, 21}}}), out.Pad(36);
  out.Class("EEllipse"), out.Bounds({3, 2, 5, 3}), out.Style({{{9, 1}, {9, 21}, {10, 22}}}), out.Pad(36);
  out.Class("CPointDrille"), out.Bounds({5, 0, 6, 1}).Pad(schema == 100 ? 0 : 20);
  out.Class("EBitmap").Pad(9).Text8("b").Pad(93).I32({24, 1, 2}).Pad(28).I32({0}).Pad(8);
  out.Raw(kRedPixel).Raw(kBluePixel).Pad(8), out.Bounds({6, 2, 7, 4});
  out.Class("ETextLine"), out.Bounds({0, 0, 0, 0}), out.PathStyle(), out.Pad(41), out.Font().I32({2});
  for (const char* const font : {kSampleFont, "No Such Font"}) {
    out.Pad(4), out.Font().Text8(font).Pad(29).I32({'L'}).Pad(16).I32({80000, 0, 90000, 20000});
    out.Pad(204).Pad(32).F64({1}).Pad(24).Pad(12);
  }
  return out.Pad(40).Text8("t").Pad(25).Pad(8).Get();
}

// Three pages where the version has several. Page n has a triangle from (n + 1, 2), 2 by 3 inches, and from version 3
// on a hidden layer of two; later versions give them a texture and dashes.
inline std::string MtcSample(int version) {
  Out out;
  const auto text = [&](std::u16string_view letters, bool isLong = false) {
    out.Pad(3);
    isLong ? out.U8({0xFF}).U16({double(letters.size())}) : out.U8({double(letters.size())});
    for (const char16_t letter : letters) out.U16({double(letter)});
  };
  out.Raw("MTC").U8({double(version)});
  if (version >= 7) out.Pad(15).U8({1}).Pad(2);
  out.Pad(std::array{32, 32, 32, 40, 44, 144, 116, 132}[std::min(version, 7)]);
  if (version != 5) text(u"long", true), out.Pad(28);
  out.Pad(64);
  if (version >= 6) out.Pad(4).I32({1}), text(u"../../escaped.png"), out.I32({3}).Pad(3);
  if (version >= 3) out.Pad(8);
  if (version >= 4) out.I32({3});

  const std::string png(ZR_AsText(*CZR_Image(36, 18, 24).EncodePng()));
  const auto shape = [&](std::u16string_view name, double x) {
    if (version >= 3) text(name), out.Pad(12);
    if (version > 0) out.I32({0x0000FF}).Pad(version >= 3 ? 4 : version == 1 ? 8 : 12);
    out.I32({5}).U8({0, 0x21, 3, 3, 0x83}).F32({x, 2, x + 2, 2, x + 2, 3, x + 2, 4, x + 2, 5});
    if (version >= 4)
      out.F32({1, 2}).Pad(4), text(u"wood"), out.Pad(4).F32({0.25, 0}).I32({double(png.size())}).Raw(png);
    if (version >= 6) out.Pad(20).I32({2}).F32({0.25, 0.005});
  };
  for (double page = 0; page < (version >= 4 ? 3 : 1); ++page) {
    if (version == 1 || version == 2) {  // the shape lies elsewhere
      out.I32({1}).Pad(2).F32({1, 2, 2, 3}).Pad(32).F32({180}).Pad(4).I32({1}), shape(u"", 7);
      continue;
    }
    if (version != 3) out.Pad(4), text(u"Page"), out.Pad(4);
    out.I32({2, 1, 7}), text(u"Default Layer"), out.I32({7, 1}), shape(u"first", page + 1);
    out.I32({0, 7}), text(u"Größe 🙂"), out.I32({7, 2}), shape(u"a", page + 1), shape(u"b", page + 1);
  }
  return out.Get();
}
