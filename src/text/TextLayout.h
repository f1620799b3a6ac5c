// Where the letters of a text stand in its frame. All of this only computes, but for ZR_StretchLetters.
#pragma once

#include "text/VyrnObjectGroupText.h"

std::vector<CZR_Matrix> ZR_PlaceLetters(const CZR_VyrnObjectGroupText& text);  // a matrix for each

// Straight texts. Lengths are inches.
struct TextLine {
  LetterRange letters;  // with the break that ends it
  double width = 0;     // up to the ink of its last letter
};
std::vector<TextLine> ZR_GetLines(const CZR_VyrnObjectGroupText& text);  // none follows a last break
double ZR_GetJustifiedWidth(const CZR_VyrnObjectGroupText& text);        // within which lines are justified
double ZR_GetLineStart(Justify justify, double lineWidth, double justifiedWidth);
// Runs an edit that may make a straight text wider: its middle or its end stays in place, as it is justified.
void ZR_KeepAnchored(CZR_VyrnObjectGroupText& text, const std::function<void()>& change);

// Full justification (Justify.cpp)
struct ExtraSpace {
  double afterBlank = 0, afterLetter = 0;
};
ExtraSpace ZR_GetExtraSpace(const CZR_VyrnObjectGroupText& text, const TextLine& line, double justifiedWidth);
bool ZR_StretchesLetters(const CZR_VyrnObjectGroupText& text);  // instead of the spaces between them
void ZR_StretchLetters(CZR_VyrnObjectGroupText& text);          // if it does

// Curves (CurvedText.cpp)
std::vector<CZR_Matrix> ZR_PlaceOnPath(const CZR_VyrnObjectGroupText& text);
std::size_t ZR_CountWithinPath(const CZR_VyrnObjectGroupText& text);  // the letters before its end; else all
std::vector<CZR_Matrix> ZR_PlaceOnArch(const CZR_VyrnObjectGroupText& text);
// Of a left-justified arch that begins this far into the text's line and puts its letters where the text does.
double ZR_GetArchAngleAt(const CZR_VyrnObjectGroupText& text, double inches, double lineWidth);
double ZR_GetArchLineWidth(const CZR_VyrnObjectGroupText& text);     // of the ink of its letters in a straight line
CZR_Matrix ZR_GetStartOfCurve(const CZR_VyrnObjectGroupText& text);  // from the origin to where a first letter begins
