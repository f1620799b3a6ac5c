// Each field that projects and undo files have is given another value, in a document that holds everything. What that
// changes must be the same after saving and opening, after a crash, after undo in the document that was opened again,
// and when it is pasted into another one. A new field is tried by itself.
#include <gtest/gtest.h>

#include <charconv>
#include <set>

#include "core/text/StrictNumber.h"
#include "document/DocumentHooks.h"
#include "document/cut/PrintedSheet.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObjectShape.h"
#include "document/undo/EditScope.h"
#include "document/undo/UndoManager.h"
#include "document/verbs/VyrnObjectClipboard.h"
#include "generators/VyrnLatticeSettings.h"
#include "generators/VyrnLineFill.h"
#include "generators/VyrnPatternFill.h"
#include "generators/stones/Settings.h"
#include "project/ProjectFile.h"
#include "project/ProjectPageCodec.h"
#include "raster/VyrnObjectImage.h"
#include "tests/project/Samples.h"
#include "tests/raster/Pictures.h"
#include "tests/text/Letters.h"
#include "text/TextItems.h"

namespace {

struct Field {
  std::string name;        // "shape.fill_type"
  std::size_t at, length;  // of its value in the text
};

std::vector<Field> ListFields(std::string_view xml) {
  std::vector<Field> fields;
  for (std::size_t at = 0; (at = xml.find('<', at)) != xml.npos; ++at) {
    const std::size_t end = std::min(xml.find('>', at), xml.size());
    const std::string element(xml.substr(at + 1, xml.find_first_of(" />\n", at) - at - 1));
    for (std::size_t equals; (equals = xml.find("=\"", at)) < end;) {
      const std::size_t name = xml.find_last_of(" \n", equals) + 1, value = equals + 2;
      at = xml.find('"', value);
      fields.push_back({element + "." + std::string(xml.substr(name, equals - name)), value, at - value});
    }
    at = end;
  }
  return fields;
}

// Files round numbers, and colours to eight bits.
bool IsNear(std::string_view a, std::string_view b) {
  while (!a.empty() && !b.empty()) {
    double x = 0, y = 0;
    const auto first = std::from_chars(a.begin(), a.end(), x), second = std::from_chars(b.begin(), b.end(), y);
    const bool areNumbers = first.ec == std::errc() && second.ec == std::errc();
    if (areNumbers ? std::abs(x - y) > 0.005 + 1e-5 * std::min(std::abs(x), 1e5) : a.front() != b.front()) return false;
    a = {areNumbers ? first.ptr : a.begin() + 1, a.end()};
    b = {areNumbers ? second.ptr : b.begin() + 1, b.end()};
  }
  return a.empty() && b.empty();
}

bool IsAmong(std::string_view name, std::initializer_list<std::string_view> names) {
  return std::ranges::any_of(names, [name](std::string_view each) { return name.ends_with(each); });
}

// What is given anew each time, files that undo keeps, and what is selected.
bool IsIdentity(std::string_view name) {
  return IsAmong(name, {".id", "_id", "_id2", "img_src_tmp", "img_src2", ".version", ".encoding", ".selected", ".emx",
                        ".emy", ".next_layer_color", ".tool_type", "pth.s"});
}

// Undo also has the hue, saturation and value of a colour, once somebody has asked for them.
std::string Shown(std::string_view name, std::string_view value) {
  if (!value.starts_with("1 ") || !IsAmong(name, {"color", ".c", ".fc"})) return std::string(value);
  std::istringstream text{std::string(value)};
  std::string shown;
  for (int i = 0; i < 5; ++i) {
    double number = 0;
    text >> number;
    shown += std::to_string(number) + " ";
  }
  return shown;
}

enum class Names { Same, Numbered };  // as pasted objects have them

testing::AssertionResult HaveSameFields(std::string_view a, std::string_view b, Names names = Names::Same) {
  std::vector<Field> wanted = ListFields(a), found = ListFields(b);
  for (std::vector<Field>* const fields : {&wanted, &found}) {
    std::erase_if(*fields, [names](const Field& field) {
      return IsIdentity(field.name) ||
             (names == Names::Numbered && IsAmong(field.name, {".name", ".layer_color", ".visible", ".locked"}));
    });
  }
  for (std::size_t i = 0; i < std::min(wanted.size(), found.size()); ++i) {
    const std::string_view x = a.substr(wanted[i].at, wanted[i].length), y = b.substr(found[i].at, found[i].length);
    const bool isSame = x == y || IsNear(Shown(wanted[i].name, x), Shown(wanted[i].name, y));
    if (wanted[i].name == found[i].name && isSame) continue;
    return testing::AssertionFailure() << wanted[i].name << "=" << x.substr(0, 80) << " became " << found[i].name << "="
                                       << y.substr(0, 80);
  }
  if (wanted.size() == found.size()) return testing::AssertionSuccess();
  return testing::AssertionFailure() << wanted.size() << " fields became " << found.size();
}

void AddObjects(CZR_VyrnPage& page) {
  const GeneratedEffectPtr effects[] = {std::make_shared<CZR_VyrnRhinestoneSettings>(),
                                        std::make_shared<CZR_VyrnLineFill>(),
                                        std::make_shared<CZR_VyrnLatticeSettings>()};
  for (const GeneratedEffectPtr& effect : effects)
    ZR_GiveEffect(std::array{page.AddObject(MakeShape(500, 100))}, effect);
  CZR_VyrnObject& patterned = *page.AddObject(MakeShape(600, 300));
  patterned.SetFillType(FillType::Pattern);
  patterned.SetPatternFill(
      CZR_VyrnPatternFill::FromPicture(Picture::FromImage(Quarters(8, 8)), {.size = {0.25, 0.25}}));
  auto picture = std::make_unique<CZR_VyrnObjectImage>();
  picture->SetImage(Quarters(12, 8, true));
  ZR_Rotate(*page.AddObject(std::move(picture)), -20);
  for (const TextKind kind : kTextKinds) {
    page.GetSelection().Clear();
    if (kind == TextKind::OnPath) page.GetSelection().Add(*page.AddObject(MakeShape(300, 300)));
    page.GetDocument().insertionPoint = {2, 1.0 + int(kind)};
    ZR_TypeText(page, "A i", kind);
  }
}

void Fill(CZR_VyrnDocument& document) {
  document.SetMatSizeUnits({24000, 12000});
  document.SetMaterialSizeUnits({20000, 10000});
  document.SetOrientation(DocumentMat::Horizontal, false);
  document.displayUnit = 1;
  document.GetCutPlan().laser.rotary = {.diameter = 3, .offset = 0.5};
  document.GetCutPlan().mirror.x = true;
  CZR_VyrnProjectHelp& help = document.projectHelp;
  help.id = 77;
  help.helpKind = CZR_VyrnProjectHelp::Text;
  help.helpText = "Fold";
  CZR_VyrnPage& page = AddFullPage(document);
  page.GetRoot().Walk([](CZR_VyrnObject& object) {
    if (!object.GetOwn(Attributes::CutPreset)) return;
    object.SetOwn(Attributes::CutPreset,
                  std::make_shared<CZR_VyrnCutMaterialPreset>(CZR_VyrnCutMaterialPreset{
                      .name = "Own", .defined = PresetValues(~0u), .locked = false, .custom = true}));
  });
  page.showGuides = true;
  page.printed = std::make_shared<PrintedSheet>(PrintedSheet{.cutter = "KOV", .marks = "<a/>"});
  auto scan = std::make_unique<CZR_VyrnObjectImage>();
  scan->SetImage(Quarters(6, 4));
  page.SetScanBackground(std::move(scan));
  AddObjects(page);
  CZR_VyrnPage& second = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  second.SetRegMarks({.kind = PageRegMarks::Corners, .topLeft = {1, 1}, .bottomRight = {9, 9}});
  document.SetCurrentPage(&page);
}

std::string Project(const CZR_VyrnDocument& document) {
  const CZR_Path path = TestFile("project.vyrp5");
  EXPECT_TRUE(CZR_VyrnVyrpWriter().Write(path, document, WriteFlags::NoPreview));
  return std::string(ZR_AsText(*path.ReadWholeFile()));
}

bool Open(const std::string& project, CZR_VyrnDocument& document) {
  const CZR_Path path = TestFile("opened.vyrp5");
  path.WriteWholeFile(project);
  CZR_VyrnVyrpReader reader;
  return reader.Read(path, document) && reader.GetLeftOut() == 0;
}

// All that undo has of the pages.
std::string Pages(CZR_VyrnDocument& document) {
  CZR_XmlWriterMemory writer;
  writer.Open();
  for (const auto& page : document.GetPages()) ZR_MakePageCodec(document)->WritePage(*page, writer);
  writer.Close();
  return writer.GetText();
}

// Of the first page.
std::string_view ObjectsIn(std::string_view pages) {
  const std::size_t from = pages.rfind("<objects>", pages.find("</page>"));
  return pages.substr(from, pages.find("</page>") - from);
}

// Of choices that are words. Whoever adds one gives it another word here.
std::string OtherWord(std::string_view name, std::string_view value) {
  static constexpr std::pair<std::string_view, std::string_view> kWords[] = {
      {".cut_type", "print2cut"},
      {".mat_orientation", "vertical"},
      {".mat_units", "cm"},
      {".tool_type", "text"},
      {"regmark", "a"},
      {"canvas.st", "f"},
      {".fill_type", "none"},
      {"color_t", "cmyk"},
      {".stroke_type", "none"},
      {".stroke_cap", "r"},
      {".stroke_join", "r"},
      {".cutdraw_type", "draw"},
      {".style", "shadow"},
      {".shadow_type", "pointed"},
      {".rotate_type", "skew"},
      {".clip", "p"},
      {"col_type", "even"},
      {"row_type", "fixed"},
      {"guide.d", "v"},
      {"gradient_fill.type", "r"},
      {"cmpreset.t", "d"},
      {"lattice.line", "h"},
      {"linefill.t", "c"},
      {".src_type", "file"},
      {".offset_type", "row"},
      {"_arch.justify", "r"},
      {".justify", "c"},
      {".arch_tp", "ib"},
      {".fixsm", "f"},
      {"pth.t", "e"},
      {".cut_plan", "&lt;plan mirror_y=&quot;true&quot;/&gt;"},
      {".print_items", "1 1000 2000 3000 5000;"},
      {".print_file_items", "1 1000 2000 3000 5000;"},
      {".aast", "m"},
      {".aast_f", "m"},
      {".fill_pat", "ry"},
      {".org", "br"},
      {"linefill.or", "br"},
      {".justify_adjust", "char_word"},
      {".justify_width_mode", "custom"},
      {".justify_last_line", "l"},
      {"rgb;0.0000;0.0000;1.0000", "rgb;1.0000;0.0000;1.0000"},
  };
  const auto* const found =
      std::ranges::find_if(kWords, [&](const auto& word) { return name.ends_with(word.first) || value == word.first; });
  if (found != std::end(kWords)) return std::string(found->second);
  if (name == "pth.pts") return std::string(value).insert(value.find_first_of("123456789"), "1");
  if (value.starts_with("rgb;")) return "rgb;1.0000;0.5000;0.0000";
  return std::string(value) + "x";
}

std::string OtherValue(std::string_view name, std::string_view value) {
  if (value == "true" || value == "false") return value == "true" ? "false" : "true";
  const std::optional<double> number = ZR_ReadStrictNumber(value);
  if (!number) return OtherWord(name, value);
  if (value.find('.') != value.npos) return ZR_ExactText(*number * 0.75);
  return std::to_string(std::int64_t(*number) + (*number > 1e6 ? 77 : 1));
}

// They follow from others, or from the version of the file; or they mean nothing where they stand in the sample.
bool HasMeaning(std::string_view name) {
  const bool isOfFile = name.starts_with("xml.") || name.starts_with("zandrel.");
  const bool isOfLetter = name.starts_with("hilite_box.") || name.starts_with("transform_");
  const bool isOfOtherText =
      name.starts_with("group_text") &&
      ((name.find(".arch_") != name.npos && !name.starts_with("group_text_arch.")) || name.ends_with(".start_length"));
  const bool isOfPicture = name.find(".img_") != name.npos || name.ends_with(".thumb_src");
  return !isOfFile && !isOfLetter && !isOfOtherText && !isOfPicture &&
         !IsAmong(name, {"project_notes.help",
                         "project_help.type",
                         ".mat_zoom",
                         ".path_object",
                         ".fill_color",
                         ".stroke_color",
                         ".pc_group",
                         ".stroke_sz",
                         ".stroke_g2",
                         ".stroke_d3",
                         ".stroke_g3",
                         ".stroke_d4",
                         ".stroke_g4",
                         ".stroke_d5",
                         ".stroke_g5",
                         "fill.x1d",
                         "fill.y1d",
                         "fill.x2d",
                         "fill.y2d",
                         "fill.rx1d",
                         "fill.ry1d",
                         "fill.rx2d",
                         "fill.ry2d",
                         "glyph.line",
                         "glyph.leading",
                         ".fixsx",
                         ".fixsy",
                         ".fixty",
                         ".glyph_type",
                         "font.src",
                         "gradient_fill.name",
                         "cmpreset.l",
                         "cmpreset.custom"});
}

// Each is tried once. What all objects have, KeepingTest tries on every kind of them.
std::vector<Field> ListFieldsToTry(std::string_view xml, std::set<std::string>& tried) {
  std::vector<Field> fields = ListFields(xml);
  std::set<std::string> ofObjects;
  const auto add = [&ofObjects](const std::string& name) {
    if (name.starts_with("shape.")) ofObjects.insert(name.substr(5));
  };
  for (const Field& field : fields) add(field.name);
  for (const std::string& name : tried) add(name);
  std::erase_if(fields, [&](const Field& field) {
    const bool isOfObjects =
        !field.name.starts_with("shape.") && ofObjects.contains(field.name.substr(field.name.find('.'))) &&
        (field.name.starts_with("group") || field.name.starts_with("image") || field.name.starts_with("glyph"));
    return IsIdentity(field.name) || !HasMeaning(field.name) || isOfObjects || !tried.insert(field.name).second;
  });
  return fields;
}

std::string WithOtherValue(std::string text, const Field& field) {
  return text.replace(field.at, field.length, OtherValue(field.name, text.substr(field.at, field.length)));
}

// So many keep their new values in one document: from all over it, so that they do not hide each other.
constexpr std::size_t kTogether = 8;

class EveryField : public testing::Test {
 protected:
  EveryField() {
    ZR_InitTemporaryFolder();
    ZR_DocumentHooks().codec = ZR_MakePageCodec;
    ZR_DocumentHooks().textItem = ZR_MakeTextItem;
    ZR_TextStyle() = CZR_VyrnTextStyle({.font = InstalledFont(), .size = 0.5});
  }
  ~EveryField() override {
    ZR_DocumentHooks() = {};
    ZR_NextObjectId() = m_nextId;  // an id was among the fields
  }

  const std::int64_t m_nextId = ZR_NextObjectId();

  static void ExpectKept(CZR_VyrnDocument& changed) {
    const std::string project = Project(changed), pages = Pages(changed);
    changed.GetUndoManager().Autosave();
    CZR_VyrnDocument recovered, opened;
    EXPECT_TRUE(CZR_VyrnAutosave::RebuildDocument(recovered, changed.GetUndoManager().GetFolder()));
    EXPECT_TRUE(HaveSameFields(project, Project(recovered))) << "recovered";
    ASSERT_TRUE(Open(project, opened));
    EXPECT_TRUE(HaveSameFields(project, Project(opened))) << "opened again";
    EXPECT_TRUE(HaveSameFields(pages, Pages(opened))) << "opened again";

    EditScope edit(opened, "Delete");
    opened.GetPage(0)->RemoveAllObjects();
    opened.DeletePage(*opened.GetPage(1));
    edit.Commit();
    opened.GetUndoManager().Undo();
    EXPECT_TRUE(HaveSameFields(project, Project(opened))) << "undone";

    CZR_VyrnObjectClipboard clipboard;
    CZR_VyrnPage& page = *opened.GetPage(0);
    page.GetRoot().Walk([](CZR_VyrnObject& object) {  // only what is seen and free is copied
      object.SetOwn(Attributes::Visible, true);
      object.SetOwn(Attributes::Locked, false);
    });
    page.SelectAll();
    clipboard.CopyFrom(page);
    CZR_VyrnDocument other;
    CZR_VyrnPage& target = other.AddPage(std::make_unique<CZR_VyrnPage>(other));
    clipboard.PasteInto(target, CZR_VyrnObjectClipboard::Place::Same);
    EXPECT_TRUE(HaveSameFields(ObjectsIn(Pages(opened)), ObjectsIn(Pages(other)), Names::Numbered)) << "pasted";
  }
};

}  // namespace

TEST_F(EveryField, OfProjectsIsKept) {
  CZR_VyrnDocument document, plain;
  Fill(document);
  ASSERT_TRUE(Open(Project(document), plain));
  const std::string project = Project(plain);
  EXPECT_TRUE(HaveSameFields(Project(document), project));
  std::set<std::string> tried;
  const std::vector<Field> fields = ListFieldsToTry(project, tried);
  for (const Field& field : fields) {
    SCOPED_TRACE(field.name);
    CZR_VyrnDocument changed;
    ASSERT_TRUE(Open(WithOtherValue(project, field), changed));
    EXPECT_FALSE(HaveSameFields(project, Project(changed))) << "it is written, and not read";
  }
  const std::size_t sets = fields.size() / kTogether + 1;
  for (std::size_t set = 0; set < sets; ++set) {
    std::string names, text = project;
    for (std::size_t i = fields.size(); i-- > 0;) {  // from the end, so that places stay right
      if (i % sets != set) continue;
      names += fields[i].name + " ";
      text = WithOtherValue(text, fields[i]);
    }
    SCOPED_TRACE(names);
    CZR_VyrnDocument changed;
    ASSERT_TRUE(Open(text, changed));
    ExpectKept(changed);
  }
  EXPECT_GT(tried.size(), 250u);
}

// What undo has, and files have only where it is set.
TEST_F(EveryField, OfUndoIsInProjects) {
  CZR_VyrnDocument filled, document;
  Fill(filled);
  ASSERT_TRUE(Open(Project(filled), document));
  std::set<std::string> tried;
  ListFieldsToTry(Project(document), tried);
  document.GetPage(0)->GetRoot().Walk([](CZR_VyrnObject& object) {  // undo leaves out what each new shape has
    if (object.GetKind() != ObjectKind::Shape) return;
    object.SetOwn(Attributes::ShadowMiter, 3);
    object.SetOwn(Attributes::FillRule, FillRule::Winding);
    object.SetOwn(Attributes::FillsOpen, true);
    object.SetOwn(Attributes::Compositing, Compositing::Multiply);
  });
  const std::string pages = Pages(document);
  for (const Field& field : ListFieldsToTry(pages, tried)) {
    SCOPED_TRACE(field.name);
    CZR_VyrnDocument changed, opened;
    CZR_XmlReader reader;
    ASSERT_TRUE(reader.ParseMemory(WithOtherValue(pages, field)));
    for (const CZR_XmlElement element : reader.GetRootElement().GetChildren()) {
      auto page = std::make_unique<CZR_VyrnPage>(changed);
      ASSERT_TRUE(ZR_MakePageCodec(changed)->ReadPage(*page, element));
      changed.AddPage(std::move(page));
    }
    EXPECT_FALSE(HaveSameFields(pages, Pages(changed))) << "it is written, and not read";
    ASSERT_TRUE(Open(Project(changed), opened));
    EXPECT_TRUE(HaveSameFields(Pages(changed), Pages(opened)));
  }
}

// A step of the history leaves out what every new shape has; the user may choose other standards meanwhile.
TEST_F(EveryField, OfAShapeOutlastsOtherStandards) {
  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  page.AddObject(std::make_unique<CZR_VyrnObjectShape>());
  const std::string pages = Pages(document);
  for (const char* const name : {"Delete", "Empty"}) {  // the last step alone would have kept the object itself
    EditScope edit(document, name);
    page.RemoveAllObjects();
    page.SetName(name);
    edit.Commit();
  }
  ObjectDefaults& standards = ZR_ObjectDefaults();
  const ObjectDefaults before = standards;
  standards.color = CZR_Color(1, 0, 0);
  standards.shadowSize = 1;
  standards.keepAspectRatio = !before.keepAspectRatio;
  document.GetUndoManager().Undo();
  document.GetUndoManager().Undo();
  standards = before;
  EXPECT_EQ(pages, Pages(document));
}
