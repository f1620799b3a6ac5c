#include "formats/pdf/PdfOperators.h"

#include "formats/pdf/PDFParser.h"

namespace pdf {

namespace {

using Parser = CZR_PDFParser;
using Args = std::span<const Token>;
using State = CZR_VyrnPdfGState;
using enum FillRule;

// The point whose x is the operand of that number.
Point At(const Parser& p, Args a, std::size_t first) {
  return p.state.matrix.TransformPoint({a[first].number, a[first + 1].number});
}

void AddRectangle(Parser& p, Args a) {
  p.path.AddRect({a[0].number, a[1].number, a[0].number + a[2].number, a[1].number + a[3].number}, p.state.matrix);
}

void ConcatMatrix(Parser& p, Args a) {
  const auto matrix = CZR_Matrix::Affine(a[0].number, a[1].number, a[2].number, a[3].number, a[4].number, a[5].number);
  p.state.matrix = CZR_Matrix::Multiply(matrix, p.state.matrix);
}

template <FillRule kRule, bool kStrokes, bool kCloses = false>
void PaintPath(Parser& p, Args) {
  if (kCloses) p.path.Close();
  p.PaintPath(kRule, kStrokes);
}

template <bool kEvenOdd>
void ClipToPath(Parser& p, Args) {
  p.isClipPending = true;
  p.clipsEvenOdd = kEvenOdd;
}

void SetDashes(Parser& p, Args a) {
  constexpr std::size_t kMost = 10;
  p.state.line.dashes.clear();
  Tokenizer lengths(a[0].kind == Token::Array ? a[0].text : "");
  for (auto each = lengths.Next(); each && p.state.line.dashes.size() < kMost; each = lengths.Next()) {
    p.state.line.dashes.push_back(each->number);
  }
}

template <Ink State::*kInk>
void SetDeviceColor(Parser& p, Args a) {
  (p.state.*kInk).space = &GetDeviceSpace(a.size());
  p.SetColor(p.state.*kInk, a);
}

template <Ink State::*kInk>
void SetColor(Parser& p, Args a) {
  p.SetColor(p.state.*kInk, a);
}

void SetTextMode(Parser& p, Args a) {
  constexpr double kInvisible = 3;  // the mode of text that lies over a scanned page
  p.state.isTextHidden = a[0].number == kInvisible;
}

void ShowText(Parser& p, Args a) { p.ShowText(a[0]); }

constexpr Operator kOperators[] = {
    {"m", 2, [](Parser& p, Args a) { p.path.MoveTo(At(p, a, 0)); }},
    {"l", 2, [](Parser& p, Args a) { p.path.LineTo(At(p, a, 0)); }},
    {"c", 6, [](Parser& p, Args a) { p.path.CurveTo(At(p, a, 0), At(p, a, 2), At(p, a, 4)); }},
    {"v", 4, [](Parser& p, Args a) { p.path.CurveTo(p.path.GetCurrentPoint(), At(p, a, 0), At(p, a, 2)); }},
    {"y", 4, [](Parser& p, Args a) { p.path.CurveTo(At(p, a, 0), At(p, a, 2), At(p, a, 2)); }},
    {"re", 4, AddRectangle},
    {"h", 0, [](Parser& p, Args) { p.path.Close(); }},

    {"S", 0, PaintPath<None, true>},
    {"s", 0, PaintPath<None, true, true>},
    {"f", 0, PaintPath<NonZero, false>},
    {"F", 0, PaintPath<NonZero, false>},
    {"f*", 0, PaintPath<EvenOdd, false>},
    {"B", 0, PaintPath<NonZero, true>},
    {"B*", 0, PaintPath<EvenOdd, true>},
    {"b", 0, PaintPath<NonZero, true, true>},
    {"b*", 0, PaintPath<EvenOdd, true, true>},
    {"n", 0, PaintPath<None, false>},
    {"W", 0, ClipToPath<false>},
    {"W*", 0, ClipToPath<true>},

    {"q", 0, [](Parser& p, Args) { p.Save(); }},
    {"Q", 0, [](Parser& p, Args) { p.Restore(); }},
    {"cm", 6, ConcatMatrix},
    {"w", 1, [](Parser& p, Args a) { p.state.line.width = a[0].number; }},
    {"J", 1, [](Parser& p, Args a) { p.state.line.cap = ReadStyle(a[0].number); }},
    {"j", 1, [](Parser& p, Args a) { p.state.line.join = ReadStyle(a[0].number); }},
    {"M", 1, [](Parser& p, Args a) { p.state.line.miter = a[0].number; }},
    {"d", 2, SetDashes, Operator::Any},
    {"gs", 1, [](Parser& p, Args a) { p.ApplyExtGState(a[0]); }, Operator::Any},

    {"G", 1, SetDeviceColor<&State::stroke>},
    {"g", 1, SetDeviceColor<&State::fill>},
    {"RG", 3, SetDeviceColor<&State::stroke>},
    {"rg", 3, SetDeviceColor<&State::fill>},
    {"K", 4, SetDeviceColor<&State::stroke>},
    {"k", 4, SetDeviceColor<&State::fill>},
    {"CS", 1, [](Parser& p, Args a) { p.SetColorSpace(p.state.stroke, a[0]); }, Operator::Any},
    {"cs", 1, [](Parser& p, Args a) { p.SetColorSpace(p.state.fill, a[0]); }, Operator::Any},
    {"SC", 1, SetColor<&State::stroke>, Operator::All},
    {"SCN", 1, SetColor<&State::stroke>, Operator::All},
    {"sc", 1, SetColor<&State::fill>, Operator::All},
    {"scn", 1, SetColor<&State::fill>, Operator::All},

    {"sh", 1, [](Parser& p, Args a) { p.PaintShading(a[0]); }, Operator::Any},
    {"Do", 1, [](Parser& p, Args a) { p.RunXObject(a[0]); }, Operator::Any},

    {"BMC", 1, [](Parser& p, Args a) { p.BeginMarked(a); }, Operator::Any},
    {"BDC", 2, [](Parser& p, Args a) { p.BeginMarked(a); }, Operator::Any},
    {"EMC", 0, [](Parser& p, Args) { p.EndMarked(); }},

    {"BT", 0, [](Parser& p, Args) { p.isTextCounted = false; }},
    {"Tf", 2, [](Parser& p, Args a) { p.SetFont(a[0]); }, Operator::Any},
    {"Tr", 1, SetTextMode},
    {"Tj", 1, ShowText, Operator::Any},
    {"TJ", 1, ShowText, Operator::Any},
    {"'", 1, ShowText, Operator::Any},
    {"\"", 1, ShowText, Operator::Any},
};

}  // namespace

const Operator* FindOperator(std::string_view name) {
  static const auto byName = [] {
    std::unordered_map<std::string_view, const Operator*> all;
    for (const Operator& row : kOperators) all[row.name] = &row;
    return all;
  }();
  const auto found = byName.find(name);
  return found == byName.end() ? nullptr : found->second;
}

}  // namespace pdf
