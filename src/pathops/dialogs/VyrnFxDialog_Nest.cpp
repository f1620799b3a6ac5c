#include <cmath>

#include "canvas/preview/VyrnObjectPreviewPainter.h"
#include "canvas/render/Rulers.h"
#include "core/MessageBox.h"
#include "core/settings/RoundLengths.h"
#include "core/text/Lengths.h"
#include "core/threads/Job.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawContext.h"
#include "effects/dialogs/VyrnFxDialog.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "pathops/dialogs/PathDialogCommands.h"
#include "pathops/nest/VyrnObjectUtilsNest.h"
#include "print/PageMarks.h"
#include "ui/controls/ControlScrollView.h"
#include "ui/controls/ControlStaticText.h"

namespace Text {
constexpr TextId kNesting{2230};
constexpr TextId kPartsDoNotFit{3201}, kGroupsDoNotFit{3202}, kNeeds{3203};
constexpr TextId kNest{4099};
}  // namespace Text

namespace {

constexpr double kInch = 96;    // the mat lies that far from the corner,
constexpr double kMargin = 20;  // and points besides
constexpr double kStep = 0.1, kMostZoom = 64;
constexpr unsigned kGround = 0x777777, kMat = 0xFFFFFF;

// A print-and-cut group stands for its contour.
const CZR_VyrnObject* Shown(const CZR_VyrnObject& object) {
  if (!object.GetOwn(Attributes::PrintCutGroup)) return &object;
  for (const CZR_VyrnObject* member : {object.GetChild(0), object.GetChild(1)}) {
    if (member && member->GetKind() != ObjectKind::Image) return member;
  }
  return nullptr;
}

// No line is thinner than a pixel, and what is cut is seen.
void DrawAsOnMat(const CZR_VyrnObject& object, CZR_DrawContext& context) {
  constexpr DrawFlags kLook = DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::Members;
  ZR_DrawTree(object, context, kLook, {.isOnMat = true});
  object.Walk([&context](const CZR_VyrnObject& each) {
    const DrawFlags more = ZR_FlagsToShowCutLine(each);
    if (more != DrawFlags{}) each.Draw(context, kLook | more, {.isOnMat = true});
  });
}

// A small picture of the mat with objects on it, and rulers.
class CZR_VyrnControlFxNestPreview : public CZR_ControlScrollViewContent {
 public:
  enum class Zooming { Objects, Page, In, Out };

  void SetMatSize(Point inches) {
    m_mat = inches * kInch;
    Zoom(Zooming::Page);
  }

  void SetCorner(Point inches) { m_corner = inches * kInch; }  // of what is shown as the mat
  void SetUnit(Unit unit) { m_unit = unit; }

  void SetObjects(PieceList objects) {
    m_objects = std::move(objects);
    Redraw();
  }

  void Zoom(Zooming how) {
    const CZR_DoubleRect seen = GetVisibleRect();
    m_showsPage = how == Zooming::Page || (how == Zooming::Objects && m_objects.empty());
    if (m_showsPage) {
      // The mat's corner lies right beside the rulers, which take a margin. Beyond its far end, some ground is seen.
      const Point room = Point{seen.Width(), seen.Height()} - Point{kMargin, kMargin} - Point{10, 10};
      const double zoom = std::max(0.95 * std::min(room.x / m_mat.x, room.y / m_mat.y), 1e-3);
      return ZoomTo(zoom, Point{kInch, kInch} * zoom);
    }
    if (how == Zooming::Objects) {
      const CZR_DoubleRect all = ZR_UniteBoxes(m_objects, &CZR_VyrnObject::GetBounds);
      const double zoom = std::min(
          {(seen.Width() - 2 * kMargin) / all.Width(), (seen.Height() - 2 * kMargin) / all.Height(), kMostZoom});
      return ZoomTo(zoom, (Point{all.left + kInch, all.top + kInch} - m_corner) * zoom);
    }
    const double zoom =
        how == Zooming::In ? std::min(m_zoom + kStep, kMostZoom) : std::max(m_zoom - kStep, std::min(m_zoom, kStep));
    ZoomTo(zoom, Point{seen.left, seen.top} * (zoom / m_zoom));
  }

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override {
    context.FillRect(dirty, kGround);
    PreviewFit{m_zoom, ToView({})}.Draw(context, [&] {
      context.FillRect({0, 0, m_mat.x, m_mat.y}, kMat);
      context.Translate(-m_corner.x, -m_corner.y);
      for (const CZR_VyrnObject* object : m_objects) {
        if (const CZR_VyrnObject* const shown = Shown(*object)) DrawAsOnMat(*shown, context);
      }
    });

    const CZR_DoubleRect seen = GetVisibleRect();
    context.Save();
    context.Translate(seen.left, seen.top);
    ZR_DrawRulers(context, {.view = {seen.Width(), seen.Height()},
                            .origin = ToView({}) - Point{seen.left, seen.top},
                            .mat = m_mat * (1 / kInch),
                            .zoom = m_zoom,
                            .unit = m_unit});
    context.Restore();
  }

  bool WantsFocus() const override { return false; }

  void OnSize(long, long) override {
    if (m_showsPage) Zoom(Zooming::Page);
  }

 private:
  Point ToView(Point units) const { return (units + Point{kInch, kInch}) * m_zoom + Point{kMargin, kMargin}; }

  void ZoomTo(double zoom, Point scrolled) {
    if (!(zoom > 0) || !std::isfinite(scrolled.x + scrolled.y)) return;
    m_zoom = zoom;
    const Point size = ToView(m_mat) + Point{kMargin, kMargin};
    SetContentSize(long(size.x), long(size.y));
    ScrollTo(std::lround(std::clamp(scrolled.x, 0., size.x)), std::lround(std::clamp(scrolled.y, 0., size.y)));
    Redraw();
  }

  Point m_mat{96, 96}, m_corner{};  // units
  PieceList m_objects;
  double m_zoom = 1;
  Unit m_unit = Unit::Inch;  // of the rulers
  bool m_showsPage = true;   // whatever its size
};

double StepsPerInch(Unit unit) { return ZR_GetUnitInfo(unit).perInch * (unit == Unit::Millimetre ? 10 : 100); }
double FullSteps(double inches, Unit unit) { return std::floor(inches * StepsPerInch(unit)) / StepsPerInch(unit); }

// A mat is kept in whole thousandths of an inch: one of 305 mm would read 304.978.
double AsChosen(double inches, Unit unit) {
  constexpr double kThousandth = 0.001;
  const double steps = StepsPerInch(unit);
  const double round = std::round(inches * steps) / steps;
  return std::abs(round - inches) < kThousandth ? round : inches;
}

// Lays the objects of the page close together on a sheet. Nothing of it is remembered.
class CZR_VyrnFxDialog_Nest : public CZR_VyrnFxDialog {
 public:
  explicit CZR_VyrnFxDialog_Nest(CZR_VyrnWorkspaceUI& workspace)
      : CZR_VyrnFxDialog(workspace, CZR_String(Text::kNest)) {
    const Point mat = GetPage().GetDocument().GetMat().GetOrientedMatSize();
    m_options.sheet = {AsChosen(mat.x, GetUnit()), AsChosen(mat.y, GetUnit())};
    m_options.spacing = ZR_RoundIn(GetUnit(), m_options.spacing);
    if (const std::optional<CZR_DoubleRect> room = ZR_FindRoomInMarks(GetPage())) {
      m_options.corner = {room->left, room->top};
      m_options.sheet = {FullSteps(room->Width(), GetUnit()), FullSteps(room->Height(), GetUnit())};
    }
  }

  bool OnCommand(Code command) override {
    using enum CZR_VyrnControlFxNestPreview::Zooming;
    for (const auto& [code, how] :
         {std::pair("bZmi"_code, In), {"bZmo"_code, Out}, {"bZms"_code, Objects}, {"bZmf"_code, Page}}) {
      if (command == code) {
        m_preview.Zoom(how);
        return true;
      }
    }
    return CZR_VyrnFxDialog::OnCommand(command);
  }

 private:
  void InitControls() override {
    const auto addLength = [this](Code code, double& inches, double least) {
      const double min = least / ZR_GetUnitInfo(GetUnit()).perInch;
      AddLength(code, inches, {.min = min, .max = 1e4, .step = 0.1, .clamps = true});
    };
    addLength("eBnw"_code, m_options.sheet.x, 0.1);
    addLength("eBnh"_code, m_options.sheet.y, 0.1);
    addLength("eSpc"_code, m_options.spacing, 0);
    AddNumber("eRot"_code, m_options.rotations, {.min = 0, .max = 360, .decimals = 0, .clamps = true});
    AddNumber("eFit"_code, m_options.hullAccuracy, {.min = 0, .max = 100, .decimals = 0, .clamps = true});
    AddCheck("cUgr"_code, m_options.ungroup);
    AddCheck("cSel"_code, m_options.selectionOnly);
    AddCheck("cNwp"_code, m_onNewPage);
    AddPreviewButton("bUpd"_code);
    AttachControls({{"uPrv"_code, &m_preview}, {"sRes"_code, &m_result}});
  }

  void SetupControls() override {
    const ObjectList objects = ZR_OpenFolders(ZR_GetMembers(GetPage().GetRoot()));
    m_preview.SetObjects({objects.begin(), objects.end()});
    m_preview.SetUnit(GetUnit());
    m_preview.SetCorner(m_options.corner);
    m_preview.SetMatSize(m_options.sheet);
    After({}, [this] { UpdatePreview(); });
  }

  void OnValueChanged(Code control) override {
    m_result.SetText({});  // the text told of a layout with the old values
    if (control == "eBnw"_code || control == "eBnh"_code) m_preview.SetMatSize(m_options.sheet);
    UpdateControlsFromData();
  }

  bool RunNest() {
    static std::mt19937 random;  // each run gives another layout
    auto nest = std::make_unique<CZR_VyrnObjectUtilsNest>(GetPage(), m_options);
    const auto run = [&nest](CZR_VyrnProgress& progress) { return nest->Run(random, &progress); };
    if (ZR_RunJob(CZR_String(Text::kNesting), run) != JobEnd::Done) return false;
    m_nest = std::move(nest);
    return true;
  }

  TextId SayWhatDoesNotFit() const {
    // Texts do not count: ungrouped, they would come apart into their letters.
    const bool hasWholeGroups =
        !m_options.ungroup &&
        std::ranges::any_of(ZR_OpenFolders(ZR_GetMembers(GetPage().GetRoot())),
                            [](const auto* object) { return object->IsGroup() && !object->IsText(); });
    return hasWholeGroups ? Text::kGroupsDoNotFit : Text::kPartsDoNotFit;
  }

  // The size of the sheet that the parts need, measured from the sheet's corner.
  CZR_String SayWhatIsNeeded(const PieceList& parts) const {
    const auto roundUp = [perInch = ZR_GetUnitInfo(GetUnit()).perInch](double inches) {  // so much is enough
      return std::ceil(inches * perInch * 10) / 10 / perInch;
    };
    const CZR_DoubleRect all = ZR_UniteBoxes(parts, &CZR_VyrnObject::GetBounds);
    const Point margin{m_options.spacing / 2, m_options.spacing / 2};
    const Point needed = Point{all.right, all.bottom} * (1 / kUnitsPerInch) - m_options.corner + margin;
    return ZR_FormatText(CZR_String(Text::kNeeds), ZR_SaySize(roundUp(needed.x), roundUp(needed.y), GetUnit()),
                         ZR_SaySize(m_options.sheet.x, m_options.sheet.y, GetUnit()));
  }

  void UpdatePreview() override {
    if (!RunNest()) return;
    const PieceList parts = m_nest->BuildPreview();
    m_preview.SetObjects(parts);
    m_result.SetText(m_nest->CountUnplaced() > 0 ? CZR_String(SayWhatDoesNotFit()) : SayWhatIsNeeded(parts));
  }

  bool Prepare() override {
    if (!(m_nest && m_nest->GetOptions() == m_options)) {
      if (!RunNest()) return false;
      if (m_nest->CountUnplaced() > 0) ZR_MessageBoxById(SayWhatDoesNotFit());
    }
    m_preview.SetObjects({});
    return true;
  }

  bool Apply() override {
    if (m_onNewPage) m_nest->CopyToNewPage();
    m_nest->Apply();
    return true;
  }

  CZR_VyrnNestOptions m_options;
  bool m_onNewPage = false;
  std::unique_ptr<CZR_VyrnObjectUtilsNest> m_nest;  // the last run that was not cancelled
  CZR_VyrnControlFxNestPreview m_preview;
  CZR_ControlStaticText m_result;
};

}  // namespace

void ZR_OpenNestDialog(CZR_VyrnWorkspaceUI& workspace, long) {
  CZR_VyrnFxDialog_Nest(workspace).DoModal("CZRNS_VyrnFxNestWindowController");
}
