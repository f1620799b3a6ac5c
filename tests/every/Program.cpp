#include "tests/every/Program.h"

#include <gtest/gtest.h>

#include "app/commands/CommandTable.h"
#include "app/documents/OpenClose.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "document/objects/VyrnObjectShape.h"
#include "document/objects/VyrnPierceSettings.h"
#include "document/undo/EditScope.h"
#include "generators/VyrnPatternFill.h"
#include "generators/stones/Settings.h"
#include "raster/VyrnObjectImage.h"
#include "tests/raster/Pictures.h"
#include "text/Typing.h"
#include "workspace/Needs.h"

namespace {

ObjectPtr MakeShape(std::string_view name, unsigned color, const std::function<void(CZR_VyrnPathList&)>& outline) {
  auto shape = std::make_unique<CZR_VyrnObjectShape>();
  outline(shape->GetPathList());
  shape->SetName(CZR_String(name));
  shape->SetFillColor(CZR_Color(color));
  return shape;
}

ObjectPtr MakeBox(std::string_view name, unsigned color, const CZR_DoubleRect& box) {
  return MakeShape(name, color, [&](CZR_VyrnPathList& paths) { paths.AddRect(box); });
}

// Every kind of object belongs here, and into a selection of its own below.
void FillSample(CZR_VyrnPage& page) {
  page.AddObject(MakeBox("box", 0x0000FF, {96, 96, 240, 192}));
  page.AddObject(MakeShape("ring", 0x00AA00, [](CZR_VyrnPathList& paths) {
    paths.AddEllipse({192, 144, 336, 288});
    paths.AddEllipse({240, 192, 288, 240});
  }));

  auto group = std::make_unique<CZR_VyrnObjectGroup>();
  group->SetName("group");
  group->AddChild(MakeBox("member", 0xFF0000, {0, 0, 96, 72}));
  group->AddChild(MakeBox("other member", 0x00CCFF, {48, 48, 168, 120}));
  CZR_VyrnObject& placed = *page.AddObject(std::move(group));
  ZR_Rotate(placed, 30);
  placed.SetPosition(1.5, 3.5);

  CZR_VyrnObject& layer = *page.AddObject(std::make_unique<CZR_VyrnObjectGroupFolder>());
  layer.SetName("layer");
  layer.AddChild(MakeBox("pierced", 0x888800, {384, 96, 451, 165}))
      ->SetEffect(std::make_shared<CZR_VyrnPierceSettings>(0.13));
  layer.AddChild(MakeBox("in the layer", 0x880088, {420, 140, 500, 220}));

  auto stones = std::make_shared<CZR_VyrnRhinestoneSettings>();
  page.AddObject(MakeBox("stones", 0xCC4488, {560, 260, 631, 313}))->SetEffect(stones);
  CZR_VyrnObject& patterned = *page.AddObject(MakeBox("patterned", 0, {600, 290, 683, 357}));
  patterned.SetFillType(FillType::Pattern);
  patterned.SetPatternFill(
      CZR_VyrnPatternFill::FromPicture(Picture::FromImage(Quarters(8, 8)), {.size = {0.25, 0.25}}));

  auto picture = std::make_unique<CZR_VyrnObjectImage>();
  picture->SetImage(Quarters(96, 48, true));
  picture->SetName("picture");
  ZR_Rotate(*picture, -20);
  picture->SetPosition(6, 1);
  page.AddObject(std::move(picture));

  ZR_NextTextStyle().size = 0.5;
  page.GetDocument().insertionPoint = {4, 2};
  ZR_TypeText(page, "A i", TextKind::Straight);
  page.GetSelection().GetSingle()->SetName("text");
  ZR_AttachTextToPath(page, *page.AddObject(MakeBox("path", 0x888888, {400, 300, 500, 400})), std::nullopt);
  ZR_TypeText(page, "L", TextKind::OnPath);
}

const Program::Selection kSelections[] = {
    {},        {"box", "ring"}, {"ring"}, {"group"},       {"member", "other member"}, {"pierced"},
    {"layer"}, {"picture"},     {"text"}, {"<Text Path>"}, {"stones", "patterned"},
};

std::unique_ptr<Program> g_program;

// Its windows must not outlive the application object, which main ends.
class EndOfProgram : public testing::Environment {
  void TearDown() override { g_program.reset(); }
};
const auto* const kEnd = testing::AddGlobalTestEnvironment(new EndOfProgram);

}  // namespace

Program& Program::Get() {
  if (!g_program) g_program.reset(new Program);
  return *g_program;
}

Program::Program() {
  Run("command new");
  EditScope edit(*GetWindow().GetDocument(), "Sample");
  FillSample(*GetWindow().GetCurrentPage());
  edit.Commit();
  Run("save ~/sample.vyrp5");
  m_state = ZR_CopyState();
}

std::span<const Program::Selection> Program::GetSelections() { return kSelections; }

void Program::OpenSample(const Selection& selection) {
  CloseAll();
  ZR_PutBackState(m_state);
  Run("open ~/sample.vyrp5");
  CZR_VyrnPage& page = *GetWindow().GetCurrentPage();
  page.GetSelection().Clear();
  if (selection.empty()) page.SelectAll();
  page.GetRoot().Walk([&](CZR_VyrnObject& object) {
    if (std::ranges::count(selection, std::string_view(object.GetOwn(Attributes::Name))) > 0)
      page.GetSelection().Add(object);
  });
}

void Program::CloseAll() {
  while (GetWindow().GetDocument()) GetWindow().CloseDocument();
}

bool Program::IsEnabled(const Command& command) { return ZR_IsEnabled(command, GetWindow().CountState()); }

std::string Program::Run(std::string_view lines, const std::function<void()>& then) {
  m_out.str({});
  for (const CZR_String& line : CZR_String(lines).Split("\n")) m_driver.RunLine(line);
  if (then) then();
  m_driver.DropAnswers();
  return m_out.str();
}

std::vector<const Command*> ZR_CommandsToTry() {
  const CZR_String wanted = std::getenv("ZR_COMMANDS");
  std::vector<const Command*> rows;
  for (const Commands& theme : ZR_AllCommands()) {
    for (const Command& row : theme)
      if (row.run && row.run != DoNothing && (wanted.empty() || wanted.Contains(ZR_NameOf(row)))) rows.push_back(&row);
  }
  return rows;
}

std::string ZR_NameOf(const Command& command) {
  return command.entries ? std::to_string(command.code) : ZR_CodeText(command.code);
}
