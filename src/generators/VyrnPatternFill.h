// Pattern fill: a picture that is repeated all over a shape. The tiles keep their size, and begin at the
// corner of the shape's box.
#pragma once

#include "document/objects/EffectSettings.h"
#include "document/objects/ObjectPtr.h"
#include "raster/Picture.h"

class CZR_BitReaderLittleEndian;
class CZR_BitStreamLittleEndian;

enum class PatternOffset : int { None, Rows, Columns };  // every other row or column is shifted
enum class PatternSource : int { Library, File, Store };

struct PatternLayout {
  Point origin{}, pan{}, size{1, 1};          // inches; origin and pan both move the tiles
  double rotation = 0, skew = 0, offset = 0;  // degrees; inches
  PatternOffset offsetKind = PatternOffset::None;
  bool mirrorH = false, mirrorV = false;  // mirrors every other column, or row
  bool transformSync = false;             // has no effect, but files keep it

  bool IsSensible() const;
  bool operator==(const PatternLayout&) const = default;
};

class CZR_VyrnPatternFill;
using PatternPtr = std::shared_ptr<const CZR_VyrnPatternFill>;

class CZR_VyrnPatternFill : public EffectSettings {
 public:
  struct Source {  // where the picture was taken from
    CZR_Path file;
    PatternSource kind;
  };

  // Null: there is no picture, or the layout makes no sense. JPEG and PNG files are kept byte for byte.
  static PatternPtr FromPicture(PicturePtr picture, const PatternLayout& layout, Source source = {});
  static PatternPtr FromBytes(Bytes file, const PatternLayout& layout);
  static PatternPtr ReadBinary(CZR_BitReaderLittleEndian& reader);  // reads all of its record, even if it gives null
  PatternPtr With(const PatternLayout& layout) const { return FromPicture(m_picture, layout, m_source); }
  static const CZR_VyrnPatternFill* Of(const CZR_VyrnObject& object);  // null: it has no pattern

  const PicturePtr& GetPicture() const { return m_picture; }
  const PatternLayout& GetLayout() const { return m_layout; }
  const Source& GetSource() const { return m_source; }
  void WriteBinary(CZR_BitStreamLittleEndian& stream) const;

  // Paints all that is inside the context's clip. The shape's box must run from the origin to `corner`.
  void Render(CZR_DrawContext& context, Point corner, const PicturePaint& how = {}) const;

  bool Equals(const EffectSettings& other) const override;
  ObjectPtr Build(CZR_VyrnObject& source) const override;  // one tile; when it is drawn, Render repeats it

 private:
  CZR_VyrnPatternFill(PicturePtr picture, const PatternLayout& layout, Source source)
      : m_picture(std::move(picture)), m_layout(layout), m_source(std::move(source)) {}

  PicturePtr m_picture;
  PatternLayout m_layout;
  Source m_source;
};
