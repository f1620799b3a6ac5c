// The names of edits of texts in Undo and Redo.
#pragma once

#include "core/text/String.h"

namespace Text {
constexpr TextId kUndoDeleteText{4032};
constexpr TextId kUndoTyping{4043};
constexpr TextId kUndoFont{4044};
constexpr TextId kUndoMenuTextSize{4051};
constexpr TextId kUndoTextSize{4069};
constexpr TextId kUndoTextWidth{4070};
constexpr TextId kUndoTextSpacing{4071};
constexpr TextId kUndoTextOffset{4072};
constexpr TextId kUndoStartOffset{4073};
constexpr TextId kUndoTextRotation{4074};
constexpr TextId kUndoTextSkew{4075};
constexpr TextId kUndoTextStyle{4076};  // for bold, and for justification
constexpr TextId kUndoItalic{4077};
constexpr TextId kUndoFullJustification{4081};
constexpr TextId kUndoArchRadius{4083};
constexpr TextId kUndoArchAngle{4084};
constexpr TextId kUndoArchPosition{4085};
constexpr TextId kUndoTextOnPath{4090};
}  // namespace Text
