// Adds outlines around the selection, or inside it, as an object of their own.
#include "core/settings/RoundLengths.h"
#include "core/settings/groups/OutlineSettings.h"
#include "core/text/SharedTexts.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "effects/Shadows.h"
#include "effects/dialogs/VyrnFxDialog.h"
#include "generators/ShadowLayer.h"
#include "generators/dialogs/Dialogs.h"
#include "generators/dialogs/Fields.h"
#include "geometry/PageUnits.h"
#include "trace/BlurTrace.h"
#include "ui/WaitCursor.h"
#include "workspace/LargeWork.h"

namespace Text {
constexpr TextId kNoShadow{3229}, kShadowLayer{23013};
}  // namespace Text

namespace {

class CZR_VyrnShadowLayerDialog : public CZR_VyrnFxDialog {
 public:
  explicit CZR_VyrnShadowLayerDialog(CZR_VyrnWorkspaceUI& workspace)
      : CZR_VyrnFxDialog(workspace, CZR_String(Text::kShadowLayer)), m_selection(GetPage().GetSelection()) {
    const Common<CZR_Color> fill = m_selection.GetCommonFillColor();
    if (fill.agreement != Agreement::Mixed) m_settings.TakeColorsFrom(fill.value);
    TakeLastUsed();
    CollectInputs();
  }

 private:
  struct Colors {
    CZR_Color start, end;
  };

  void InitControls() override {
    AddLength("eSiz"_code, m_settings.size,
              ZR_LengthRange(GetUnit(), {{{0.001, 10, 0.1}, {0.001, 200, 5}, {0.001, 20, 0.2}}}, 0));
    AddSlider("slSz"_code, ZR_StepsField(m_settings.size, 1 / kUnitsPerInch), 0, 3 * long(kUnitsPerInch));
    AddList("mTyp"_code, m_listedJoin, {Text::kShadow, Text::kRoundedShadow, Text::kStraightShadow},
            [this] { m_settings.join = kListedJoins[m_listedJoin]; });
    AddNumber("eMit"_code, m_settings.miterLimit, {.min = 0, .max = 10, .decimals = 2, .least = 0});
    const auto hasMiters = [this] { return m_listedJoin == 0; };  // "Shadow", the first in the list
    for (const Code code : {"sMit"_code, "eMit"_code}) ShowWhen(code, hasMiters);
    AddNumber("eCnt"_code, m_settings.count, {.min = 1, .max = 10, .decimals = 0, .least = 1, .most = 100});
    AddNumber("eGap"_code,
              ZR_FittedField(m_settings.variance, [](double typed) { return std::clamp(typed, 0.1, 3.0); }),
              {.min = 0.1, .max = 3, .step = 0.1, .decimals = 1});
    AddColor("bCo1"_code, m_settings.start);
    AddColor("bCo2"_code, m_settings.end);
    for (const Code code : {"eGap"_code, "bCo2"_code}) EnableWhen(code, [this] { return m_settings.count > 1; });
    // Proposes the usual size of each: a line inside the objects lies nearer to their edge.
    AddCheck("cIns"_code, m_settings.inset, [this] { m_settings.size = m_settings.inset ? 0.05 : 0.1; });
    AddCheck("cBlk"_code, m_settings.blackout);
    AddCheck("cOut"_code, m_settings.outlineOnly, [this] { ProposeColors(); });
    AddCheck("cPnc"_code, m_isPrintCut);
    AddCheck("cFab"_code, m_traces, [this] { CollectInputs(); });  // one outline around all, a little larger
  }

  // Begins with the values of the last shadow layer, so that the next name on an old project gets a contour like the
  // others.
  void TakeLastUsed() {
    const OutlineSettings& last = ZR_Settings<OutlineSettings>();
    m_settings.size = last.shadow_layer_size > 0 ? last.shadow_layer_size
                                                 : ZR_GetLength(&OutlineSettings::default_shadow_size, GetUnit());
    m_listedJoin = int(std::clamp(last.shadow_layer_type, 0L, std::ssize(kListedJoins) - 1));
    m_settings.join = kListedJoins[m_listedJoin];
    if (last.shadow_layer_colored) m_settings.start = last.shadow_layer_color;
    m_filled = m_proposed = {m_settings.start, m_settings.end};
  }

  // A laser's pens go by color: a line is proposed in that of new shapes, whose pen cuts. Colors that the user has
  // chosen stay.
  void ProposeColors() {
    const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
    const CZR_VyrnObject& look = GetPage().GetDocument().newLooks.shapes.Get();
    const bool isLine = look.GetFillType().value == FillType::None && look.GetStrokeType().value == StrokeType::Color;
    if (ZR_Settings<OutlineSettings>().shadow_layer_colored || !cutter || !cutter->GetBrand().IsLaser() || !isLine)
      return;
    const CZR_Color line = look.GetStrokeColor().value;
    const Colors wanted = m_settings.outlineOnly ? Colors{line, line} : m_filled;
    if (m_settings.start == m_proposed.start) m_settings.start = wanted.start;
    if (m_settings.end == m_proposed.end) m_settings.end = wanted.end;
    m_proposed = wanted;
  }

  void Remember() const {
    OutlineSettings& last = ZR_Settings<OutlineSettings>();
    if (!m_settings.inset) last.shadow_layer_size = m_settings.size;
    last.shadow_layer_type = m_listedJoin;
    if (m_settings.start == m_proposed.start) return;
    last.shadow_layer_colored = true;
    last.shadow_layer_color = m_settings.start;
  }

  void CollectInputs() {
    const CZR_WaitCursor wait;
    const ObjectSpan selected = m_selection.GetObjects();
    m_traced = m_traces ? ZR_BlurTrace(PieceList(selected.begin(), selected.end())) : nullptr;
    CZR_VyrnObject* const traced = m_traced.get();
    m_source.emplace(m_traces ? ObjectSpan(&traced, traced ? 1 : 0) : selected);
  }

  // Gives false when it was cancelled.
  bool Build(bool simplify) {
    return ZR_RunStoppable([&] { m_shadow = ZR_BuildShadowLayer(*m_source, m_settings, simplify); });
  }

  void UpdatePreview() override {
    Build(false);
    ShowPreview(std::move(m_shadow), m_settings.inset ? OverlayList::Top : OverlayList::Under);
  }

  bool Prepare() override { return Build(true) && (m_shadow || ZR_Refuse(Text::kNoShadow)); }

  bool Apply() override {
    Remember();
    if (m_isPrintCut) {
      m_selection.SetCutDrawType(CutDrawType::PrintCutPrint);
      m_shadow->SetCutDrawType(CutDrawType::PrintCutCut);
      m_shadow->SetFillType(FillType::None);
      m_shadow->SetStrokeColor(CZR_Color(0x888888u));
    }
    m_shadow->SetName(kShadowLayerName);
    CZR_VyrnObject& outline = *m_shadow;
    if (m_settings.inset) {
      if (!GetPage().AddObject(std::move(m_shadow))) return false;
    } else {
      ZR_PutBehindSelection(GetPage(), std::move(m_shadow));
    }
    if (m_isPrintCut) m_selection.Add(outline);  // a sticker is moved and turned with its cut line
    return true;
  }

  CZR_VyrnSelection& m_selection;
  ShadowLayerSettings m_settings;
  Colors m_filled{}, m_proposed{};
  int m_listedJoin = 0;  // of kListedJoins
  bool m_isPrintCut = false, m_traces = false;
  ObjectPtr m_traced, m_shadow;
  std::optional<CZR_VyrnObjectUtilsOffset> m_source;
};

}  // namespace

void ZR_RunShadowLayerDialog(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnShadowLayerDialog(workspace).DoModal("CZRNS_VyrnShadowLayerWindowController");
}
