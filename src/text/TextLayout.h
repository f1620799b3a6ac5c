// Finds where the letters of a text stand in its frame. Only ZR_StretchLetters and ZR_KeepAnchored change a text.
#pragma once

#include "text/VyrnObjectGroupText.h"

std::vector<CZR_Matrix> ZR_PlaceLetters(const CZR_VyrnObjectGroupText& text);  // one matrix for each letter

// Straight texts. Lengths are inches.
struct TextLine {
  LetterRange letters;  // with the line break at its end
  double width = 0;     // to the right edge of its last letter's outline
};
std::vector<TextLine> ZR_GetLines(const CZR_VyrnObjectGroupText& text);  // a break at the very end begins no line
double ZR_GetJustifiedWidth(const CZR_VyrnObjectGroupText& text);        // inches: lines are justified within it
double ZR_GetLineStart(Justify justify, double lineWidth, double justifiedWidth);
// Runs an edit that may widen a straight text. Its left edge, middle or right edge stays in place,
// as the text is justified.
void ZR_KeepAnchored(CZR_VyrnObjectGroupText& text, const std::function<void()>& change);

// Full justification (Justify.cpp)
struct ExtraSpace {
  double afterBlank = 0, afterLetter = 0;
};
ExtraSpace ZR_GetExtraSpace(const CZR_VyrnObjectGroupText& text, const TextLine& line, double justifiedWidth);
bool ZR_StretchesLetters(const CZR_VyrnObjectGroupText& text);  // true: wider letters fill the line, not wider spaces
void ZR_StretchLetters(CZR_VyrnObjectGroupText& text);          // if ZR_StretchesLetters

// Curves (CurvedText.cpp)
std::vector<CZR_Matrix> ZR_PlaceOnPath(const CZR_VyrnObjectGroupText& text);
// The letters before the path's end; without a path, all.
std::size_t ZR_CountWithinPath(const CZR_VyrnObjectGroupText& text);
std::vector<CZR_Matrix> ZR_PlaceOnArch(const CZR_VyrnObjectGroupText& text);
// The angle, on the text's arch, of a place that lies `inches` into its line. `lineWidth` is that of the whole line,
// see ZR_GetArchLineWidth.
double ZR_GetArchAngleAt(const CZR_VyrnObjectGroupText& text, double inches, double lineWidth);
double ZR_GetArchLineWidth(const CZR_VyrnObjectGroupText& text);     // in a straight line, from outline to outline
CZR_Matrix ZR_GetStartOfCurve(const CZR_VyrnObjectGroupText& text);  // maps the origin to where the first letter begins
