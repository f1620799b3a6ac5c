// Replace the selection by copies of it: in rows and columns, or in a ring.
#include "core/settings/RoundLengths.h"
#include "core/text/SharedTexts.h"
#include "document/VyrnPage.h"
#include "effects/dialogs/VyrnFxDialog.h"
#include "generators/Duplicates.h"
#include "generators/Generated.h"
#include "generators/GeneratedEffect.h"
#include "generators/dialogs/Dialogs.h"
#include "generators/dialogs/Fields.h"
#include "generators/dialogs/Sources.h"
#include "raster/OpaquePixels.h"
#include "workspace/LargeWork.h"

namespace Text {
constexpr TextId kEvenly{1209}, kClockwise{1210}, kCounterclockwise{1211};
constexpr TextId kTooFew{3066}, kNoRows{3067}, kDuplicate{4082};
}  // namespace Text

namespace {

constexpr FieldRange kCount{.min = 1, .max = 1000, .decimals = 0, .most = 1e9};

class DuplicatesDialog : public CZR_VyrnFxDialog {
 protected:
  explicit DuplicatesDialog(CZR_VyrnWorkspaceUI& workspace)
      : CZR_VyrnFxDialog(workspace, CZR_String(Text::kDuplicate)),
        m_box(GetPage().GetSelection().GetBounds()),
        m_sources(ZR_GetSources(GetPage())) {}

  virtual std::vector<CZR_Matrix> GetPlaces() const = 0;
  virtual std::optional<TextId> FindMissingCount() const = 0;

  void AddCommonFields(Point& distances) {
    const FieldRange range =
        ZR_LengthRange(GetUnit(), {{{-100, 100, 0.2}, {-400, 400, 5}, {-200, 200, 1}}}, -kLongestSetting);
    AddLength("eHsp"_code, distances.x, range);
    AddLength("eVsp"_code, distances.y, range);
    AddCheck("cGrp"_code, m_inGroup);
  }

  const CZR_DoubleRect m_box;
  const ObjectList m_sources;

 private:
  // Gives no copies when there would be too many.
  bool Build(std::span<const CZR_Matrix> places, bool inGroup, std::vector<ObjectPtr>& copies) const {
    copies.clear();
    return ZR_RunStoppable([&] { copies = ZR_BuildDuplicates(m_sources, places, inGroup); });
  }
  void UpdatePreview() override {
    std::vector<ObjectPtr> copies;
    Build(GetPlaces(), true, copies);
    ShowPreview(copies.empty() ? nullptr : std::move(copies.front()), OverlayList::Over);
  }
  bool Prepare() override {
    if (const std::optional<TextId> missing = FindMissingCount()) return ZR_Refuse(*missing);
    const std::vector<CZR_Matrix> places = GetPlaces();
    m_copies.clear();
    if (places.size() == 1) return true;  // the objects themselves: nothing is asked for
    return Build(places, m_inGroup, m_copies) && (!m_copies.empty() || ZR_Refuse(Text::kTooMuch));
  }
  bool Apply() override {
    if (m_copies.empty()) return true;
    ObjectList copies;
    GetPage().GetSelection().Clear();
    for (ObjectPtr& copy : m_copies) copies.push_back(GetPage().AddObject(std::move(copy)));
    GetPage().DeleteObjects(m_sources);
    GetPage().GetSelection().Add(copies);
    return true;
  }

  bool m_inGroup = false;
  std::vector<ObjectPtr> m_copies;
};

class CZR_VyrnDuplicateDialog : public DuplicatesDialog {
 public:
  explicit CZR_VyrnDuplicateDialog(CZR_VyrnWorkspaceUI& workspace) : DuplicatesDialog(workspace) {
    for (double* const gap : {&m_grid.spacing.x, &m_grid.spacing.y}) *gap = ZR_RoundIn(GetUnit(), *gap);
  }

 private:
  void InitControls() override {
    AddNumber("eCol"_code, m_grid.columns, kCount);
    AddNumber("eRow"_code, m_grid.rows, kCount);
    AddCommonFields(m_grid.spacing);
  }
  // No copy hides a part of another one.
  std::vector<CZR_Matrix> GetPlaces() const override {
    CZR_DoubleRect box = m_box;
    for (const CZR_VyrnObject* const source : m_sources) ZR_IncludeOpaquePictures(box, *source);
    return ZR_GetPlaces(box, m_grid);
  }
  std::optional<TextId> FindMissingCount() const override {
    if (m_grid.columns < 1) return Text::kTooFew;
    return m_grid.rows < 1 ? std::optional(Text::kNoRows) : std::nullopt;
  }

  CZR_VyrnDuplicateSettings m_grid{.columns = 2};
};

class CZR_VyrnRotatedDuplicateDialog : public DuplicatesDialog {
 public:
  explicit CZR_VyrnRotatedDuplicateDialog(CZR_VyrnWorkspaceUI& workspace) : DuplicatesDialog(workspace) {
    m_ring.offset.y = 0.75 * m_box.Height() / kUnitsPerInch;
  }

 private:
  void InitControls() override {
    const FieldValue copies([this] { return double(m_ring.copies); },
                            [this](double typed) {
                              m_ring.copies = std::int64_t(typed);
                              ShowEvenStep();
                              return true;
                            });
    AddNumber("eDup"_code, copies, kCount);
    AddList("mDir"_code, m_ring.direction, {Text::kClockwise, Text::kCounterclockwise});
    AddList("mRot"_code, m_ring.mode, {Text::kEvenly, Text::kCustom}, [this] { ShowEvenStep(); });
    AddNumber("eDeg"_code, m_ring.angle, {.min = 1, .max = 360, .decimals = 2, .most = kWidestAngle});
    EnableWhen("eDeg"_code, [this] { return m_ring.mode == m_ring.ByAngle; });
    AddCommonFields(m_ring.offset);
  }
  void ShowEvenStep() {
    if (m_ring.copies > 0) m_ring.angle = m_ring.GetStep();
  }
  std::vector<CZR_Matrix> GetPlaces() const override { return ZR_GetPlaces(m_box, m_ring); }
  std::optional<TextId> FindMissingCount() const override {
    return m_ring.copies < 1 ? std::optional(Text::kTooFew) : std::nullopt;
  }

  CZR_VyrnRotatedDuplicateSettings m_ring{.copies = 2, .angle = 180};
};

}  // namespace

void ZR_RunDuplicateDialog(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnDuplicateDialog(workspace).DoModal("CZRNS_VyrnDuplicateWindowController");
}

void ZR_RunRotatedDuplicateDialog(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnRotatedDuplicateDialog(workspace).DoModal("CZRNS_VyrnDuplicateRotatedWindowController");
}
