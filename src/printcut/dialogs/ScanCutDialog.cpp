// First the corners of the mat in a photograph, then, if the user wants, the marks in the rectified one.
#include "core/MessageBox.h"
#include "core/text/SharedTexts.h"
#include "cutting/dialogs/Hints.h"
#include "cutting/dialogs/jog/ControllerDialog.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/EditScope.h"
#include "printcut/Rectify.h"
#include "printcut/dialogs/Photographs.h"
#include "printcut/dialogs/VyrnControlScanCutPreview.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlImage.h"
#include "workspace/DisplayUnit.h"

namespace Text {
constexpr TextId kCornersSpanNothing{27001}, kScanCut{27002};
}  // namespace Text

namespace {

constexpr Code kLoad = "bLod"_code, kMatSize = "mSiz"_code, kPrevious = "bPrv"_code, kZoomToFit = "bZmf"_code,
               kZoomIn = "bZmi"_code, kZoomOut = "bZmo"_code;
constexpr struct {
  const char* name;
  Point inches;
} kSizes[] = {{"8.5\" x 11\"", {8.5, 11}},
              {"12\" x 12\"", {12, 12}},
              {"12\" x 24\"", {12, 24}},
              {"A3", {297 / 25.4, 420 / 25.4}},
              {"A4", {210 / 25.4, 297 / 25.4}}};
constexpr int kCustomSize = std::size(kSizes);

class CZR_VyrnScanCutDialog : public FieldsDialog {
 public:
  explicit CZR_VyrnScanCutDialog(CZR_VyrnWorkspaceUI& workspace)
      : FieldsDialog(ZR_GetDisplayUnit(workspace)),
        m_workspace(workspace),
        m_mat(workspace.GetDocument()->GetMat().GetOrientedMatSize()) {}

  bool OnCommand(Code command) override;

 private:
  using Handles = CZR_VyrnControlScanCutPreview::Handles;

  void InitControls() override;
  void UpdateControlsFromData() override;
  void ShowIntroPage();
  void OnOk();
  void Place(const CZR_Image& rectified, const Corners& inches);

  CZR_VyrnWorkspaceUI& m_workspace;
  Point m_mat;  // inches
  bool m_hasCustomMarks = true;
  std::optional<Photograph> m_scan;
  std::optional<Corners> m_matCorners;   // as far as the user has set them in it
  std::optional<CZR_Image> m_rectified;  // on the second page

  CZR_VyrnControlScanCutPreview m_preview;
  HtmlView m_hints;
  CZR_ControlStaticText m_name;
  CZR_ControlDropList m_sizes;
  CZR_ControlButton m_ok, m_previous, m_zoomFit;
  std::array<CZR_ControlImage, 4> m_swatches;
};

void CZR_VyrnScanCutDialog::InitControls() {
  AttachControls({{"uStv"_code, &m_preview},
                  {"uZom"_code, &m_preview.magnifier},
                  {"uHlp"_code, &m_hints},
                  {"sNam"_code, &m_name},
                  {kMatSize, &m_sizes},
                  {Answer::kOk, &m_ok},
                  {kPrevious, &m_previous},
                  {kZoomToFit, &m_zoomFit},
                  {"bMtl"_code, &m_swatches[TopLeft]},
                  {"bMtr"_code, &m_swatches[TopRight]},
                  {"bMbr"_code, &m_swatches[BottomRight]},
                  {"bMbl"_code, &m_swatches[BottomLeft]}});
  for (std::size_t i = 0; i < m_swatches.size(); ++i) m_swatches[i].SetSolidColor(CZR_Color(kHandleColors[i]));
  m_zoomFit.SetImage("zoomfit.svg");

  std::vector<CZR_String> names;
  for (const auto& size : kSizes) names.push_back(size.name);
  names.emplace_back(Text::kCustom);
  m_sizes.SetItems(names);
  m_sizes.SetCurSel(kCustomSize);
  constexpr auto kLeast = kScannedMatSides.least, kMost = kScannedMatSides.most;
  for (const auto& [code, side] : {std::pair("eMtw"_code, &m_mat.x), {"eMth"_code, &m_mat.y}}) {
    AddLength(code, *side, {.min = kLeast, .max = kMost, .least = kLeast, .most = kMost});
    EnableWhen(code, [this] { return !m_rectified && m_sizes.GetCurSel() == kCustomSize; });
  }
  AddCheck("cMrk"_code, m_hasCustomMarks, [this] { UpdateControlsFromData(); });
  EnableWhen("cMrk"_code, [this] { return !m_rectified; });
  ShowIntroPage();
}

void CZR_VyrnScanCutDialog::UpdateControlsFromData() {
  FieldsDialog::UpdateControlsFromData();
  m_name.SetText(m_scan ? m_scan->name : "");
  m_ok.Enable(m_scan.has_value());
  m_ok.SetText(CZR_String(!m_rectified && m_hasCustomMarks ? Text::kNext : Text::kOk));
  m_previous.Enable(m_rectified.has_value());
  m_sizes.Enable(!m_rectified);
}

void CZR_VyrnScanCutDialog::ShowIntroPage() {
  m_rectified.reset();
  ZR_ShowHintPage(m_hints, "hpgl/ScanCut", "intro");
  if (m_scan) m_preview.SetImage(m_scan->image, Handles::MatCorners, m_matCorners);
  UpdateControlsFromData();
}

bool CZR_VyrnScanCutDialog::OnCommand(Code command) {
  switch (command) {
    case kLoad:
      if (std::optional<Photograph> chosen = ZR_ChoosePhotograph()) {
        m_scan = std::move(chosen);
        m_matCorners.reset();
        ShowIntroPage();
      }
      return true;
    case kMatSize:
      if (const int item = m_sizes.GetCurSel(); item >= 0 && item < kCustomSize) m_mat = kSizes[item].inches;
      UpdateControlsFromData();
      return true;
    case kPrevious:
      ShowIntroPage();
      return true;
    case kZoomToFit:
      m_preview.ZoomToFit();
      return true;
    case kZoomIn:
      m_preview.ZoomIn();
      return true;
    case kZoomOut:
      m_preview.ZoomOut();
      return true;
    case Answer::kOk:
      OnOk();
      return true;
    default:
      return FieldsDialog::OnCommand(command);
  }
}

void CZR_VyrnScanCutDialog::OnOk() {
  if (!m_scan || !UpdateDataFromControls()) return;
  if (m_rectified) {
    Corners marks = m_preview.GetCorners();
    const Point pixel{m_mat.x / double(m_rectified->GetWidth()), m_mat.y / double(m_rectified->GetHeight())};
    for (Point& at : marks) at = {at.x * pixel.x, at.y * pixel.y};
    return Place(*m_rectified, marks);
  }
  m_matCorners = m_preview.GetCorners();
  std::optional<CZR_Image> rectified = ZR_ScanCutRectify(m_scan->image, *m_matCorners, m_mat);
  if (!rectified) return ZR_MessageBoxById(Text::kCornersSpanNothing);
  if (!m_hasCustomMarks) return Place(*rectified, {{{0, 0}, {m_mat.x, 0}, m_mat, {0, m_mat.y}}});
  m_rectified = std::move(rectified);
  ZR_ShowHintPage(m_hints, "hpgl/ScanCut", "marks");
  m_preview.SetImage(*m_rectified, Handles::Marks);
  UpdateControlsFromData();
}

// Artwork is laid out on the photograph, which therefore lies behind all, but in front of older photographs.
static void PutBehind(CZR_VyrnPage& page) {
  const auto isOfMat = [](const ObjectPtr& each) {
    return each->GetKind() == ObjectKind::Image && each->GetOwn(Attributes::CutDrawType) == CutDrawType::None;
  };
  page.RestackSelected(Stacking::Back);
  for (auto older = std::ranges::count_if(page.GetRoot().GetChildren(), isOfMat) - 1; older > 0; --older)
    page.RestackSelected(Stacking::Forward);
}

void CZR_VyrnScanCutDialog::Place(const CZR_Image& rectified, const Corners& inches) {
  // A cut could not be corrected by marks that lie in one line.
  if (!ZR_Correct(CorrectionKind::FourMarks, inches, inches)) return ZR_MessageBoxById(Text::kCornersSpanNothing);
  ObjectPtr picture = ZR_MakeScanObject(rectified, m_scan->name, {0, 0, m_mat.x, m_mat.y});
  if (!picture) return;
  picture->SetOwn(Attributes::CutDrawType, CutDrawType::None);  // no laser burns it
  CZR_VyrnPage& page = *m_workspace.GetCurrentPage();
  PageRegMarks marks = page.GetRegMarks();
  marks.kind = PageRegMarks::Corners;
  marks.topLeft = inches[TopLeft];
  marks.topRight = inches[TopRight];
  marks.bottomRight = inches[BottomRight];
  marks.bottomLeft = inches[BottomLeft];
  marks.rectangle = marks.GetCornerBounds();

  EditScope edit(page.GetDocument(), CZR_String(Text::kScanCut));
  m_workspace.AddObjectToPage(std::move(picture), {Placing::AsItIs});
  PutBehind(page);
  page.SetRegMarks(marks);
  edit.Commit();
  EndDialog(Answer::kOk);
}

}  // namespace

void ZR_RunScanCutDialog(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnScanCutDialog(workspace).DoModal("CZRNS_VyrnScanCutWindowController");
}
