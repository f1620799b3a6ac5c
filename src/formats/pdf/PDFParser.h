// Runs the content of one page, with its forms, masks and patterns, and paints it into a PaintedPage.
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
  Object tiles{};  // a pattern that fills in its place
  std::shared_ptr<const CZR_VyrnGradient> gradient{};
  double alpha = 1;
  bool isBare = false;  // a spot colour without any tint: its areas are white, and its lines are not there
};

struct CZR_VyrnPdfGState {
  CZR_Matrix matrix{}, patternMatrix{};  // to the page's points; the second is the first as its content began
  Ink fill{}, stroke{};
  LineStyle line{};
  Compositing blendMode{};
  double groupAlpha = 1;                               // of the forms around
  bool inWhite = false;                                // inside a mask that acts by its alpha
  PaintedPage::Place place = nullptr, mask = nullptr;  // the second is that, or one around it
  Object font{};
  bool isTextHidden = false;
  bool blends = false;  // with what lies below, so that its own colours are not those that are seen
};

enum class FillRule { None, NonZero, EvenOdd };

class CZR_PDFParser {
 public:
  CZR_PDFParser(std::size_t fileSize, ImportFlags flags, std::function<bool()> isCancelled);
  CZR_PDFParser(const CZR_PDFParser&) = delete;

  void RunPage(const Document& document, std::size_t number);  // once; what was painted before a fault stays
  bool IsCancelled() const { return m_budget.GetEnd() == Budget::End::Cancelled; }
  ImportReport GetReport() const;

  // For the operators.
  void Save();
  void Restore();
  void PaintPath(FillRule rule, bool strokes);  // and clips by it, if that was asked for; it is empty then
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
  bool IsHidden(const Object& layers);  // then the user hears of them
  bool IsHidden() const { return std::ranges::any_of(m_marked, &Section::isHidden); }
  bool IsLeftOut();  // as IsHidden; or it blends, of which the user hears

  const bool m_skipsImages;
  Budget m_budget;
  std::size_t m_accountedBytes = 0;  // of the page
  ImportReport m_report;
  CZR_PDFParser_Resources m_resources;
  ColorSpaces m_spaces{m_resources, m_budget};
  std::vector<CZR_VyrnPdfGState> m_saved;
  std::size_t m_outerStates = 0;     // those that the running content has not saved itself
  std::vector<const void*> m_forms;  // being read, the innermost last
  const std::set<const void*>* m_hiddenLayers = nullptr;
  struct Section {
    bool isHidden, areMarks;  // the second before it
    std::string layer;        // the one before it
  };
  std::vector<Section> m_marked;  // of the content, that are open

  // What has been read, by the identity of its object.
  std::map<const void*, std::string> m_contents;
  std::map<const void*, Shading> m_shadings;
  std::map<const void*, CZR_PDFParser_Font> m_fonts;
  std::map<std::tuple<const void*, bool, unsigned>, PicturePtr> m_pictures;  // in white or not; a stencil's colour
};

}  // namespace pdf
