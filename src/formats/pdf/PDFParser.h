// Runs the content of a page, with its forms, masks and patterns, and paints it on a PaintedPage.
#pragma once

#include "formats/base/VyrnObjectImporter.h"
#include "formats/pdf/PDFParser_ColorSpace.h"
#include "formats/pdf/PDFParser_Font.h"
#include "formats/pdf/PdfTokenizer.h"
#include "formats/postscript/PaintedPage.h"
#include "formats/postscript/ShadingFunction.h"
#include "raster/Picture.h"

namespace pdf {

struct Ink {
  const ColorSpace* space = &GetDeviceSpace(1);  // null: an unknown one
  CZR_Color color{};
  Object tiles{};  // a pattern in place of the colour
  std::shared_ptr<const CZR_VyrnGradient> gradient{};
  double alpha = 1;
  bool isBare = false;  // a spot colour with a tint of 0: areas are white, and lines are left out
};

// PDF's graphics state: what the operators set, and what they paint with.
struct CZR_VyrnPdfGState {
  CZR_Matrix matrix{}, patternMatrix{};  // patternMatrix is `matrix` as it was when the content began
  Ink fill{}, stroke{};
  LineStyle line{};
  Compositing blendMode{};
  double groupAlpha = 1;                               // the opacity of the forms around
  bool inWhite = false;                                // inside a mask that uses only alpha
  PaintedPage::Place place = nullptr, mask = nullptr;  // `mask` is `place`, or a mask around it
  Object font{};
  bool isTextHidden = false;
  bool blends = false;  // mixes with what lies below, so that its own colours are not those that are seen
};

enum class FillRule { None, NonZero, EvenOdd };

class CZR_PDFParser {
 public:
  CZR_PDFParser(std::size_t fileSize, ImportFlags flags, std::function<bool()> isCancelled);
  CZR_PDFParser(const CZR_PDFParser&) = delete;

  void RunPage(const Document& document, std::size_t number);  // call it once; what was painted before a fault stays
  bool IsCancelled() const { return m_budget.GetEnd() == Budget::End::Cancelled; }
  ImportReport GetReport() const;

  // The calls below are for the operators.
  void Save();
  void Restore();
  void PaintPath(FillRule rule, bool strokes);  // also clips by the path, if that was asked for; it is empty then
  void SetColorSpace(Ink& ink, const Token& name) {
    ink.space = m_spaces.Find(name.GetName());
    ink.isBare = false;
  }
  void SetColor(Ink& ink, std::span<const Token> operands);
  void ApplyExtGState(const Token& name);
  void RunXObject(const Token& name);
  void PaintShading(const Token& name);
  void SetFont(const Token& name) { state.font = m_resources.Find("Font", name.GetName()); }
  void ShowText(const Token& text);  // a string, or an array with some
  void BeginMarked(std::span<const Token> tags);
  void EndMarked();

  CZR_VyrnPdfGState state;
  PaintedPath path;
  bool isClipPending = false, clipsEvenOdd = false;
  bool isTextCounted = false;  // the text object that is open
  PaintedPage page{PaintedPage::Dialect::Pdf};

 private:
  void Run(std::string_view content);
  bool Execute(std::string_view keyword, std::span<const Token> operands);
  bool Account(std::size_t steps);
  void Fail(TextId problem);
  void LeaveOut(TextId kind);
  const std::string& GetContent(const Object& stream);
  void RunForm(const Object& form, CZR_VyrnPdfGState start);
  void SetSoftMask(const Object& mask);
  bool FillWithTiles(bool isCut);
  void PlaceImage(const Object& image);
  const Shading& GetShading(const Object& shading);
  Paint GetPaint(const Ink& ink) const;
  Paint GetStroke();
  void AddPath(FillRule rule, bool strokes);
  bool IsHidden(const Object& layers);  // true: the layers are hidden, which the user is told
  bool IsHidden() const { return std::ranges::any_of(m_marked, &Section::isHidden); }
  bool IsLeftOut();  // true: hidden, or mixed with what lies below, which the user is told

  const bool m_skipsImages;
  Budget m_budget;
  std::size_t m_accountedBytes = 0;  // of the page
  ImportReport m_report;
  CZR_PDFParser_Resources m_resources;
  ColorSpaces m_spaces{m_resources, m_budget};
  std::vector<CZR_VyrnPdfGState> m_saved;
  std::size_t m_outerStates = 0;     // saved states that the running content must not restore
  std::vector<const void*> m_forms;  // being read, the innermost last
  const std::set<const void*>* m_hiddenLayers = nullptr;
  struct Section {
    bool isHidden;
    bool wereMarks;          // of the page before this section
    std::string outerLayer;  // the same
  };
  std::vector<Section> m_marked;  // sections of the content that are open

  // What was read already, by the identities of the PDF's objects.
  std::map<const void*, std::string> m_contents;
  std::map<const void*, Shading> m_shadings;
  std::map<const void*, CZR_PDFParser_Font> m_fonts;
  std::map<std::tuple<const void*, bool, unsigned>, PicturePtr> m_pictures;  // also by inWhite, and a stencil's colour
};

}  // namespace pdf
