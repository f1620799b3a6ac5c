// Each attribute of the table is changed on every kind of object, and must be the same in the report, in the picture
// and on the cutter after all that keeps a document: its file, the clipboard, recovery, and undo in the document that
// was opened again. A new attribute is tried by itself.
#include <gtest/gtest.h>

#include <numbers>

#include "core/text/Numbers.h"
#include "document/Report.h"
#include "document/VyrnPage.h"
#include "document/cut/VyrnCutMaterialPreset.h"
#include "document/objects/VyrnObjectGroup.h"
#include "document/objects/VyrnObjectShape.h"
#include "document/objects/VyrnPierceSettings.h"
#include "document/style/VyrnPen.h"
#include "document/style/VyrnStrokePattern.h"
#include "document/undo/EditScope.h"
#include "document/undo/UndoManager.h"
#include "draw/VyrnGradient.h"
#include "generators/VyrnPatternFill.h"
#include "geometry/Boxes.h"
#include "tests/every/Expectations.h"
#include "tests/every/Looks.h"
#include "tests/raster/Pictures.h"

namespace {

// Values that are not the usual ones.
template <class T>
std::vector<T> ValuesFor(const Attribute<T>& attribute) {
  if constexpr (std::is_same_v<T, bool>) {
    return {true, false};
  } else if constexpr (std::is_enum_v<T>) {
    std::vector<T> values;
    const int count = attribute.mixed == Attribute<int>::kFirst ? 3 : attribute.mixed;
    for (int value = 0; value < count; ++value) values.push_back(T(value));
    return values;
  } else if constexpr (std::is_same_v<T, std::int64_t>) {
    return {1};
  } else if constexpr (std::is_same_v<T, double>) {
    return {0.375, 4.5};
  } else if constexpr (std::is_same_v<T, CZR_Color>) {
    CZR_Color inks;
    inks.SetColorMode(CZR_Color::kCmyk);
    inks.SetCMYK(0.1, 0.7, 0.3, 0.2);
    if (attribute.id == AttributeId::LayerColor) return {CZR_Color(0x3366CCu)};  // it is only shown
    return {CZR_Color(0x3366CCu), inks};
  } else if constexpr (std::is_same_v<T, CZR_String>) {
    return {CZR_String("<Süd> \"5/7\"")};
  } else if constexpr (std::is_same_v<T, PivotPoint>) {
    return {Point{3.5, 2.25}};
  } else if constexpr (std::is_same_v<T, DashPtr>) {
    return {
        std::make_shared<CZR_VyrnStrokePattern>(CZR_VyrnStrokePattern::Lengths{10, 2, 9, 2, 8, 2, 7, 2, 6, 12}, true)};
  } else if constexpr (std::is_same_v<T, PenPtr>) {
    auto pen = std::make_shared<CZR_VyrnPen>();
    pen->color = CZR_Color(0x116622u);
    pen->name = "Moss";
    pen->setName = "Forest";
    return {pen};
  } else if constexpr (std::is_same_v<T, GradientPtr>) {
    auto gradient = std::make_shared<CZR_VyrnGradient>();
    gradient->SetGradientLine(100, 100, 500, 300);
    gradient->AddStop({1, 0, 0}, 0.3f, 0.5f);
    return {gradient};
  } else if constexpr (std::is_same_v<T, CutPresetPtr>) {
    return {std::make_shared<CZR_VyrnCutMaterialPreset>(
        CZR_VyrnCutMaterialPreset{.name = "Own", .pressure = 7, .speed = 5, .locked = false, .custom = true})};
  } else {
    static_assert(std::is_same_v<T, EffectPtr>);
    if (attribute.id != AttributeId::PatternFill) return {std::make_shared<CZR_VyrnPierceSettings>(0.2)};
    return {CZR_VyrnPatternFill::FromPicture(Picture::FromImage(Quarters(8, 8)), {.size = {0.25, 0.25}})};
  }
}

// Where a value means nothing, files need not keep it.
bool HasMeaning(AttributeId id, const CZR_VyrnObject& object) {
  if (id == AttributeId::RotationCenter) return false;                                      // until the object moves
  if (id == AttributeId::EmWidth || id == AttributeId::EmHeight) return !object.IsGroup();  // of an outline
  return id != AttributeId::CutPreset || object.GetKind() != ObjectKind::Image;
}

class Keeping : public testing::Test {
 protected:
  Keeping() { program.Run("cutter KOV Ostrel"); }

  CZR_VyrnDocument& Document() { return *program.GetWindow().GetDocument(); }
  CZR_VyrnPage& Page() { return *program.GetWindow().GetCurrentPage(); }

  // The sample, and what gives some attributes a meaning: a pointed shadow, and an outline that overlaps itself.
  void Open() {
    program.OpenSample({});
    EditScope edit(Document(), "Sample");
    auto star = std::make_unique<CZR_VyrnObjectShape>();
    CZR_VyrnPathList& outline = star->GetPathList();
    for (int tip = 0; tip < 10; ++tip) {
      const double angle = tip * std::numbers::pi / 5, reach = tip % 2 == 0 ? 90 : 35;
      const Point at{700 + reach * std::sin(angle), 500 - reach * std::cos(angle)};
      tip == 0 ? outline.MoveTo(PathEnd::Close, at.x, at.y) : outline.LineTo(at.x, at.y);
    }
    outline.EndPath(PathEnd::Close);
    outline.AddRect({660, 460, 740, 540});
    star->SetShadowType(ShadowType::Pointed);
    star->SetStyle(OutlineStyle::Shadow);
    Page().AddObject(std::move(star));
    edit.Commit();
  }

  void Edit(const std::function<void(CZR_VyrnObject&)>& change) {
    EditScope edit(Document(), "Edit");
    std::vector<CZR_VyrnObject*> objects;
    Page().GetRoot().Walk([&objects](CZR_VyrnObject& each) {
      objects.push_back(&each);
      return !each.IsText();  // it hands on what is set
    });
    for (CZR_VyrnObject* const object : std::span(objects).subspan(1)) change(*object);
    Page().GetRoot().BuildResults();
    edit.Commit();
  }

  template <class T>
  void Try(const Attribute<T>& attribute, const T& value) {
    Open();
    const std::string before = program.Report();
    Edit([&](CZR_VyrnObject& object) {
      if (HasMeaning(attribute.id, object)) object.Set(attribute, value);
    });
    const Look edited = TakeLook(program);
    if (edited.report == before) return;

    CZR_VyrnDocument recovered;
    ASSERT_TRUE(CZR_VyrnAutosave::RebuildDocument(recovered, Document().GetUndoManager().GetFolder()));
    EXPECT_TRUE(AreAlike(edited.report, ZR_ReportDocument(recovered, ReportIds::Hidden), kUndoRounds)) << "recovered";
    EXPECT_TRUE(LookAlike(edited.picture, Paint(recovered))) << "recovered";

    program.Run("save ~/kept.vyrp5\ncommand clos\nopen ~/kept.vyrp5");
    const Look opened = TakeLook(program);
    ExpectSameLook(edited, opened, kFilesRound, "after saving and opening");
    Edit([&](CZR_VyrnObject& object) { object.Set(attribute, CZR_VyrnObjectShape().GetOwn(attribute)); });
    Document().GetUndoManager().Undo();
    ExpectSameLook(opened, TakeLook(program), kUndoRounds, "after undo in the document that was opened again");

    const bool isSelectable = attribute.id != AttributeId::Visible && attribute.id != AttributeId::Locked;
    if (!isSelectable) return;
    program.Run("command sall\ncommand copy\ncommand new \ncommand mPst");
    const Look pasted = TakeLook(program);
    EXPECT_TRUE(LookAlike(opened.picture, pasted.picture)) << "after pasting";
    EXPECT_TRUE(IsNearly(opened.cut, pasted.cut, 3)) << "the cut differs after pasting";
  }

  Program& program = Program::Get();
};

}  // namespace

TEST_F(Keeping, EachAttributeOfEveryObject) {
  ZR_ForEachAttribute([this]<class T>(const Attribute<T>& attribute) {
    int number = 0;
    for (const T& value : ValuesFor(attribute)) {
      SCOPED_TRACE(std::string(attribute.name) + ", value " + std::to_string(++number));
      Try(attribute, value);
    }
  });
}

// Letters keep their shadow's distance, other outlines stretch it; and all have the size that was asked for.
TEST_F(Keeping, ShadowsByOneRuleOnEveryRoad) {
  constexpr double kDistance = 0.1, kNear = 0.004;  // inches
  for (const char* const name : {"text", "ring", "group"}) {
    SCOPED_TRACE(name);
    program.OpenSample({name});
    const auto box = [this] { return Page().GetSelection().GetBoundsInches(); };
    const auto expectDistance = [&](const char* when) {
      if (std::string_view(name) != "text") return;
      double left = 1e9, right = 0;
      Page().GetSelection().GetAt(0)->Walk([&](const CZR_VyrnObject& each) {
        if (!each.GetStyleObject()) return;
        left = std::min(left, each.GetPathList().GetCurveBounds().left / 96);
        right = std::max(right, each.GetPathList().GetCurveBounds().right / 96);
      });
      EXPECT_NEAR(left - box().left, kDistance, kNear) << when;
      EXPECT_NEAR(box().right - right, kDistance, kNear) << when;
    };
    EditScope edit(Document(), "Shadow");
    edit.GetAction().RecordObjects(Page().GetSelection().GetObjects());
    Page().GetSelection().SetShadowSize(kDistance);
    Page().GetSelection().SetOutlineStyle(OutlineStyle::Shadow);
    edit.Commit();
    const CZR_DoubleRect before = box();
    program.Run("command mOtF");
    expectDistance("fitted to the mat");
    program.Run("command undV");
    expectDistance("undone");
    EXPECT_NEAR(box().Width(), before.Width(), kNear);

    program.Run("section 1\nset ePsw 6\nsection 1");
    expectDistance("with a typed width");
    EXPECT_NEAR(box().Width(), 6, kNear);
    EXPECT_NEAR(box().left, before.left, kNear);
    program.Run("key Right");
    EXPECT_NEAR(box().Width(), 6, kNear) << "after an arrow key";
    program.Run("save ~/kept.vyrp5\ncommand clos\nopen ~/kept.vyrp5");
    expectDistance("opened again");
    EXPECT_NEAR(box().Width(), 6, kNear) << "opened again";
  }
}
