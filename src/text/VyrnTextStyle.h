// The settings of letters and texts, a table of them, and the style that new letters get.
#pragma once

#include <bitset>
#include <span>
#include <variant>

#include "core/Code.h"
#include "document/objects/ObjectFlags.h"
#include "text/VyrnFontRef.h"

enum class TextKind { Straight, Vertical, OnPath, Arch };

// Numbered as in files and lists.
enum class Justify : int { Left, Center, Right, Full };
// None: letters are as high as in the font. Otherwise each outline is made one em high; with Height it keeps its width,
// with Proportional it grows in both directions.
enum class FixedSize : int { None, Height, Proportional };
enum class ArchType : int { CenterBelow, CenterAbove };  // files may have two more, with letters in a straight line

struct LetterStyle {
  CZR_VyrnFontRef font{};
  double size = 1, width = 1, tracking = 1, vOffset = 0;  // inches, factors, inches
  double rotate = 0, skew = 0;                            // degrees, clockwise
  RotateType rotateType = RotateType::Angle;
  FixedSize fixedSize = FixedSize::None;

  friend bool operator==(const LetterStyle&, const LetterStyle&) = default;
};

// How full justification stretches a line.
struct CZR_VyrnTextJustifySettings {
  enum class Adjust : int { CharAndWord, Word, CharWidth, CharSize };  // the last two change the letters themselves
  enum class WidthMode : int { Custom, LongestLine };
  using enum Adjust;
  using enum WidthMode;

  Adjust adjustMethod = Word;
  WidthMode widthMode = LongestLine;
  int lastLineMode = 0;  // has no effect, but is kept
  double width = 1;      // inches

  friend bool operator==(const CZR_VyrnTextJustifySettings&, const CZR_VyrnTextJustifySettings&) = default;
};

struct ArchSettings {
  double radius = 3, angle = 0;  // inches; degrees clockwise, less than a full turn
  ArchType type = ArchType::CenterBelow;

  friend bool operator==(const ArchSettings&, const ArchSettings&) = default;
};

// The settings of a whole text. Each kind of text uses some of them.
struct TextSettings {
  Justify justify = Justify::Left;
  double lineSpacing = 0;  // inches between lines, in addition to the font's own
  CZR_VyrnTextJustifySettings full{};
  ArchSettings arch{};
  double startOffset = 0;  // along the path, in units

  bool IsValid() const;
  friend bool operator==(const TextSettings&, const TextSettings&) = default;
};

enum class TextSetting { Size, FixedSize, Width, Tracking, VOffset, Rotate, Skew, RotateType, LineSpacing, Justify };

// The common style of several letters and their texts: the values of the first one, and which of them
// are different elsewhere.
class CZR_VyrnTextStyle : public LetterStyle {
 public:
  explicit CZR_VyrnTextStyle(const LetterStyle& letter = {}, const TextSettings& text = {})
      : LetterStyle(letter), lineSpacing(text.lineSpacing), justify(text.justify) {}

  double lineSpacing;
  Justify justify;

  double Get(TextSetting setting) const;
  // False: the value is refused. With RotateType::Angle, Rotate also sets Skew to the same angle: then upright and
  // level strokes turn alike.
  bool Set(TextSetting setting, double value);
  void SetFont(const CZR_VyrnFontRef& chosen);
  CZR_VyrnTextStyle Enlarged(double factor) const;  // all its lengths times that factor

  void Include(const CZR_VyrnTextStyle& other);
  bool IsMixed(TextSetting setting) const { return m_mixed[std::size_t(setting)]; }
  bool IsFontMixed() const { return m_isFontMixed; }

 private:
  std::bitset<std::size_t(TextSetting::Justify) + 1> m_mixed;
  bool m_isFontMixed = false;
};

struct TextSettingRow {
  enum class Unit { Choice, Length, Percent, Degrees };

  TextSetting setting;
  using Style = CZR_VyrnTextStyle;
  std::variant<double Style::*, FixedSize Style::*, RotateType Style::*, Justify Style::*> member;
  double least, most;
  TextId undoName;
  Code control;  // the setting's control in the side bar's Text section; 0: it has several
  Unit unit;

  bool IsOfLetters() const { return setting < TextSetting::LineSpacing; }
  bool IsChoice() const { return unit == Unit::Choice; }
};
std::span<const TextSettingRow> ZR_TextSettingRows();  // in the order of TextSetting

// The style of the selected letters or, without any, of the next text, with lengths as they are seen. Only
// the main thread changes it.
CZR_VyrnTextStyle& ZR_TextStyle();
// The style of the next text: the font and the size that the user chose last, and what he has set
// while no text was selected.
CZR_VyrnTextStyle& ZR_NextTextStyle();
ArchSettings& ZR_DefaultArch();
