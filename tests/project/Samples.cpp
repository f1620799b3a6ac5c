/*
 * Builds a page whose settings mostly differ from one another, so that a value that is lost,
 * swapped or rounded on the way through a file or an undo step shows up in a comparison.
 * AddFullPage first sets the page itself, then its canvas background, and then adds objects built
 * from MakeShape, some of them nested in groups and a folder. The order of the AddObject calls
 * sets the order of the objects on the page. The selection comes last because it refers to objects
 * that are already there.
 */
#include "tests/project/Samples.h"

#include "document/cut/VyrnCutMaterialPreset.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObjectCanvas.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "document/objects/VyrnObjectShape.h"
#include "document/objects/VyrnPierceSettings.h"
#include "document/style/VyrnPen.h"
#include "document/style/VyrnStrokePattern.h"
#include "draw/VyrnGradient.h"

ObjectPtr MakeShape(double x, double y) {
  auto shape = std::make_unique<CZR_VyrnObjectShape>();
  shape->GetPathList().AddEllipse({x, y, x + 100.1, y + 50.7});
  // The dot in 1. / 3 matters, as integer division would give 0; a third also has no exact decimal
  // form.
  shape->GetPathList().AddRect({x + 30, y + 20, x + 60, y + 1. / 3});
  // This path stays open and reaches above y, so the bounds of the shape do not begin at the given
  // corner.
  shape->GetPathList().MoveTo(PathEnd::Open, x, y);
  shape->GetPathList().LineTo(x + 1e-5, y - 12.3456789);
  shape->GetPathList().EndPath(PathEnd::Open);
  return shape;
}

CZR_VyrnPage& AddFullPage(CZR_VyrnDocument& document) {
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  // Quotes and the ampersand must be escaped in XML, and the ü takes more than one byte in UTF-8.
  page.SetName("Süd \"1\" & more");
  page.SetColor({1., 0.5, 0.25});
  page.SetRegMarks({.kind = PageRegMarks::Rectangle, .rectangle = {0.5, 0.25, 11.5, 11.75}});
  page.showGuides = false;
  page.tiling.columns = {
      .split = CZR_VyrnTilingData::Fixed, .count = 3, .size = 2.5, .overlaps = true, .overlap = 0.25};
  // The tiles adjoin at 240, which is the column size of 2.5 times 96 units.
  page.tiling.tiles = {{{0, 0, 240, 1152}}, {{240, 0, 480, 1152}, false}};
  page.GetSnapGuides().AddGuide({.at = {1.5, 2}, .name = "left\nedge", .locked = true});
  page.GetSnapGuides().AddGuide({.direction = CZR_VyrnGuideline::Vertical, .at = {3, 0}, .visible = false});

  auto canvas = std::make_unique<CZR_VyrnObjectCanvas>();
  canvas->AddChild(MakeShape(0, 0));
  canvas->SetCanvasPath(CZR_Path("/designs/shirt.vyrp5"));
  canvas->ApplyCanvasSettings({.viewName = "front", .x = 1, .y = 2, .width = 4, .height = 3, .angle = 30});
  page.SetCanvasBackground(std::move(canvas));

  CZR_VyrnObject& plain = *page.AddObject(MakeShape(10, 20));
  plain.SetName("plain");
  ZR_Rotate(plain, 33);

  CZR_VyrnObject& styled = *page.AddObject(MakeShape(200, 300));
  styled.SetName("<styled> 'one'");
  styled.SetLibrary("hearts");
  CZR_Color inks;
  inks.SetColorMode(CZR_Color::kCmyk);
  inks.SetCMYK(0.1, 0.2, 0.3, 0.4);
  styled.SetFillColor(inks);
  styled.SetFillAlpha(0.75);
  styled.SetStrokeWidth(2.5);
  styled.SetStrokeCap(StrokeCap::Round);
  styled.SetStrokeJoin(StrokeJoin::Bevel);
  styled.SetCutDrawType(CutDrawType::None);
  styled.SetDashPattern(std::make_shared<CZR_VyrnStrokePattern>(CZR_VyrnStrokePattern::Lengths{6, 3.5}, true));
  styled.SetWeld(true);
  styled.SetTool(2);
  styled.SetClipMode(ClipMode::Path);

  CZR_VyrnObject& ramp = *page.AddObject(MakeShape(400, 100));
  auto gradient = std::make_shared<CZR_VyrnGradient>();
  gradient->SetRadialCircles(410, 110, 5, 420, 130, 60);
  gradient->AddStop({1, 0, 0}, 0.3f, 0.5f);
  ramp.SetFillType(FillType::Gradient);
  ramp.SetGradient(gradient);
  auto pen = std::make_shared<CZR_VyrnPen>();
  pen->color = CZR_Color(0., 0.5, 0.);
  pen->name = "Moss";
  pen->setName = "Forest";
  ramp.SetStrokeType(StrokeType::Pen);
  ramp.SetStrokePen(pen);
  ramp.SetCutPreset(std::make_shared<CZR_VyrnCutMaterialPreset>(CZR_VyrnCutMaterialPreset{.name = "Vinyl"}));

  auto group = std::make_unique<CZR_VyrnObjectGroup>();
  group->AddChild(MakeShape(600, 600));
  // AddChild returns the child it has added, so the second shape lands in the inner group.
  group->AddChild(std::make_unique<CZR_VyrnObjectGroup>())->AddChild(MakeShape(700, 700));
  group->GetChild(0)->SetEffect(std::make_shared<CZR_VyrnPierceSettings>(0.125));
  auto folder = std::make_unique<CZR_VyrnObjectGroupFolder>();
  folder->SetName("folder");
  folder->SetExpanded(true);
  ZR_Rotate(*folder->AddChild(std::move(group)), -12);
  page.AddObject(std::move(folder))->SetLocked(false);
  CZR_VyrnObject* const hidden = page.AddObject(MakeShape(0, 900));
  hidden->SetVisible(false);
  hidden->SetLocked(true);
  // Selected in the reverse of their order on the page, so the two orders can be told apart.
  page.GetSelection().Add(styled);
  page.GetSelection().Add(plain);
  return page;
}
