// Repeats the selected objects along the backmost of them.
#include "core/text/SharedTexts.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "effects/dialogs/VyrnFxDialog.h"
#include "generators/GeneratedEffect.h"
#include "generators/ObjectOnPath.h"
#include "generators/dialogs/Dialogs.h"
#include "generators/dialogs/Fields.h"
#include "generators/dialogs/Sources.h"
#include "pathops/PlainShapes.h"
#include "workspace/LargeWork.h"

namespace Text {
constexpr TextId kKeepInside{1362}, kKeepOutside{1363}, kAbove{1364}, kCentered{1365}, kBelow{1366};
constexpr TextId kByCount{1367}, kAsManyAsFit{1368}, kObjectOnPath{23101};
}  // namespace Text

namespace {

// Collects the sources once, when it is made: the first is the guide and the rest are the pattern.
// The preview and OK both use Build. For OK, Prepare does the work that may fail or be cancelled
// and leaves the page alone; Apply then puts m_result on the page and deletes the sources that are
// to go.
class CZR_VyrnObjectOnPathDialog : public CZR_VyrnFxDialog {
 public:
  explicit CZR_VyrnObjectOnPathDialog(CZR_VyrnWorkspaceUI& workspace)
      : CZR_VyrnFxDialog(workspace, CZR_String(Text::kObjectOnPath)),
        m_sources(ZR_OpenFolders(ZR_GetSources(GetPage()))) {}

 private:
  void InitControls() override {
    // The arrows have always had these limits for inches, millimetres and centimetres; more can be typed.
    const FieldRange range =
        ZR_LengthRange(GetUnit(), {{{-99, 99, 0.05}, {-20, 200, 1}, {-20, 20, 0.1}}}, -kLongestSetting);
    AddLength("eStr"_code, m_params.startOffset, range);
    AddLength("eSpc"_code, m_params.spacing, range);
    AddLength("eOff"_code, m_params.offset, range);
    AddList("mRpt"_code, m_params.repeat, {Text::kByCount, Text::kAsManyAsFit});
    AddNumber("eRpt"_code, m_params.count, {.min = 0, .decimals = 0, .least = 0, .most = 1e9});
    // The count has a meaning only when repeating by count, so it is hidden otherwise.
    ShowWhen("eRpt"_code, [this] { return m_params.repeat == m_params.ByCount; });
    AddList("mAln"_code, m_params.alignment, {Text::kBelow, Text::kCentered, Text::kAbove});
    AddList("mCrp"_code, m_params.crop, {Text::kNone, Text::kKeepInside, Text::kKeepOutside});
    AddCheck("cFol"_code, m_params.follow);
    AddCheck("cStr"_code, m_params.stretch);
    AddCheck("cWrp"_code, m_params.warp);
    AddCheck("cRev"_code, m_params.reverse);
    AddCheck("cWld"_code, m_params.weld);
    AddCheck("cRmp"_code, m_removesGuide);
    AddCheck("cRms"_code, m_removesPattern);
    AddPreviewControls("cPrv"_code, "bPrv"_code);
  }

  // Looks into children at any depth, so a container counts as soon as one picture is somewhere
  // inside. Apply then keeps that container whole.
  static bool HoldsPicture(const CZR_VyrnObject* object) {
    return ZR_IsPicture(*object) ||
           std::ranges::any_of(object->GetChildren(), [](const ObjectPtr& child) { return HoldsPicture(child.get()); });
  }
  // Needs at least one source, as a subspan may not start beyond the end. Build sees to that
  // before it calls this.
  ObjectSpan GetPattern() const { return ObjectSpan(m_sources).subspan(1); }
  // Gives false when it was cancelled.
  bool Build(Generated& made) const {
    // Leaves made as the caller set it, so the answer is the caller's kNoGuide. It also protects
    // front() and GetPattern() from an empty list.
    if (m_sources.empty()) return true;  // empty folders
    return ZR_RunStoppable([&] { made = ZR_BuildObjectOnPath(*m_sources.front(), GetPattern(), m_params); });
  }

  void UpdatePreview() override {
    Generated made = Text::kNoGuide;
    // A cancelled build clears the preview, so no outdated result stays in view.
    if (!Build(made)) return ShowPreview(nullptr, OverlayList::Over);
    // The preview takes a single object, so guide and result are put into a temporary folder. The
    // guide goes in as a copy because the original stays on the page. Without a result there is no
    // folder, and the null clears the preview.
    ObjectPtr both = made.object ? ZR_NewContainer(ObjectKind::Folder) : nullptr;
    if (both) both->AddChild(ZR_CopyAsSeen(*m_sources.front()));
    if (both) both->AddChild(std::move(made.object));
    ShowPreview(std::move(both), OverlayList::Over);
    // An automatic preview keeps quiet, or a message could interrupt the user after each change of
    // a value.
    if (made.problem != TextId{} && !IsAutomatic()) ZR_Refuse(made.problem);
  }

  bool Prepare() override {
    Generated made = Text::kNoGuide;
    if (!Build(made)) return false;
    m_result = std::move(made.object);
    // No object means that the reason is shown and Apply has nothing to add.
    return m_result || ZR_Refuse(made.problem);
  }
  bool Apply() override {
    // The selection still holds the sources, some of which may be deleted below, so it lets go of
    // them first. The result alone is selected at the end.
    GetPage().GetSelection().Clear();
    CZR_VyrnObject& result = *GetPage().AddObject(std::move(m_result));
    ObjectList removed;
    if (m_removesGuide) removed.push_back(m_sources.front());
    // The first source is the guide, which has its own check box. There is a first one, since
    // Prepare gives no result for an empty list.
    if (m_removesPattern) removed.insert(removed.end(), m_sources.begin() + 1, m_sources.end());
    // Pictures that are not in the result stay on the page.
    if (!m_params.TakesPictures()) std::erase_if(removed, HoldsPicture);
    // Deleting comes after the result has been built and added, because building reads the
    // sources.
    GetPage().DeleteObjects(removed);
    GetPage().GetSelection().Add(result);
    return true;
  }

  const ObjectList m_sources;  // the guide first
  CZR_VyrnObjectOnPathParams m_params;
  bool m_removesGuide = false, m_removesPattern = true;
  ObjectPtr m_result;
};

}  // namespace

void ZR_RunObjectOnPathDialog(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnObjectOnPathDialog(workspace).DoModal("CZRNS_VyrnObjectOnPathWindowController");
}
