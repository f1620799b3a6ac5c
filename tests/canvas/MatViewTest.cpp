// The mat view in a real window: what it shows, and that it draws no more than it must.
#include <gtest/gtest.h>

#include <QApplication>
#include <cmath>
#include <random>

#include "canvas/mat/Makers.h"
#include "core/threads/Job.h"
#include "core/threads/MainQueue.h"
#include "cutting/models/CutterCatalogue.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObjectGroup.h"
#include "document/objects/VyrnPierceSettings.h"
#include "draw/DrawContext.h"
#include "draw/Image.h"
#include "generators/stones/Settings.h"
#include "geometry/Boxes.h"
#include "output/VyrnOutputPrep.h"
#include "pathops/Knife.h"
#include "tests/canvas/MatWindow.h"

namespace {

QColor ColorAt(MatWindow& window, Point inches) {
  const Point at = window.mat.GetGeometry().DocToView(inches);
  return window.Grab().pixelColor(static_cast<int>(at.x), static_cast<int>(at.y));
}

constexpr QRgb kRed = qRgb(255, 0, 0), kWhite = qRgb(255, 255, 255);

ObjectPtr Take(CZR_VyrnObject& object) { return ZR_RemoveFromParent(object); }

}  // namespace

TEST(MatView, ShowsObjectsWhereTheyAreAtEveryZoom) {
  MatWindow window;
  CZR_VyrnObject& object = window.AddRectangle({1.2, 1.2, 3.2, 2.2});
  window.mat.Refresh();
  EXPECT_EQ(ColorAt(window, {1.5, 1.5}).rgb(), kRed);
  EXPECT_EQ(ColorAt(window, {3.5, 1.5}).rgb(), kWhite);
  for (const double zoom : {0.4, 7.0, 30.0}) {
    window.mat.ZoomAtPoint(zoom, {3.2, 1.7});
    EXPECT_EQ(ColorAt(window, {3.1, 1.72}).rgb(), kRed) << zoom;
    EXPECT_EQ(ColorAt(window, {3.3, 1.72}).rgb(), kWhite) << zoom;
  }
  window.mat.ZoomToFit();
  object.SetPosition(6.2, 6.2);  // nobody tells the view
  EXPECT_EQ(ColorAt(window, {1.5, 1.5}).rgb(), kWhite);
  EXPECT_EQ(ColorAt(window, {6.5, 6.5}).rgb(), kRed);
  window.isOpen = false;
  EXPECT_NE(ColorAt(window, {6.5, 6.5}).rgb(), kRed);
}

TEST(MatView, StaysFittedAndInTheMiddleUntilOneZooms) {
  MatWindow window;
  const auto isCentred = [&] {
    const MatGeometry& its = window.mat.GetGeometry();
    const CZR_DoubleRect mat = its.DocRectToView({0, 0, its.GetMatSize().x, its.GetMatSize().y});
    const double right = double(its.GetVisible().Width()) - mat.right - MatGeometry::kMarginAfter;
    const double below = double(its.GetVisible().Height()) - mat.bottom - MatGeometry::kMarginAfter;
    return std::abs(mat.left - MatGeometry::kMarginBefore - right) <= 3 &&
           std::abs(mat.top - MatGeometry::kMarginBefore - below) <= 3;
  };
  const auto resize = [&](QSize size) {
    window.GetWidget().window()->resize(size);
    QApplication::processEvents();
  };
  window.mat.FitMat();
  for (const QSize size : {QSize(1000, 700), QSize(1500, 900), QSize(600, 800), QSize(400, 300)}) {
    resize(size);
    const MatGeometry& its = window.mat.GetGeometry();
    EXPECT_EQ(its.GetZoom(), its.GetFitZoom()) << size.width();
    EXPECT_EQ(its.GetZoom(), window.document.GetZoom());
    EXPECT_EQ(its.GetScrollRange(), CZR_Point<long>());
    EXPECT_TRUE(isCentred()) << size.width();
    EXPECT_EQ(its.GetDefaultPlacePoint(), (Point{3, 3})) << "to the last digit, or saving would round it";
  }
  window.mat.ZoomToRect({96, 96, 192, 192});  // the bars come, which is no reason to fit it again
  EXPECT_GT(window.mat.GetGeometry().GetZoom(), 1);
  window.document.SetZoom(0.1);
  window.mat.Refresh();
  for (const QSize size : {QSize(1000, 700), QSize(700, 500)}) {
    resize(size);
    EXPECT_EQ(window.mat.GetGeometry().GetZoom(), 0.1);
    EXPECT_TRUE(isCentred()) << size.width();
  }
  window.document.SetZoom(0.5);
  window.mat.Refresh();
  resize({300, 200});
  EXPECT_GT(window.mat.GetGeometry().GetScrollRange().x, 300) << "the bars come";
}

TEST(MatView, WhatLiesBesideTheMatIsScrolledAndZoomedTo) {
  MatWindow window;
  const CZR_DoubleRect below{3, 20, 5, 30};
  window.AddRectangle(below);
  const auto& geometry = window.mat.GetGeometry();
  const auto wheel = [&](const QPointF& at, Qt::KeyboardModifiers modifiers) {
    QWheelEvent event(at, window.GetWidget().mapToGlobal(at), {}, {0, -120}, {}, modifiers, {}, false);
    QApplication::sendEvent(&window.GetWidget(), &event);
  };
  window.mat.FitMat();
  EXPECT_EQ(geometry.GetScrollRange(), CZR_Point<long>());
  for (int i = 0; i < 40; ++i) wheel({200, 200}, {});
  EXPECT_GE(window.mat.GetGeometry().GetVisibleInches().bottom, below.bottom);

  window.mat.FitMat();
  window.mat.ZoomToRect(ZR_ScaledBox(ZR_Inset(below, -0.5), kUnitsPerInch));
  EXPECT_TRUE(window.mat.GetGeometry().GetVisibleInches().Contains(below));
  const double zoom = geometry.GetZoom();
  window.mat.SetZoom(zoom * 4);
  EXPECT_NEAR(window.mat.GetGeometry().GetViewCenter().y, 25, 0.3);
  const Point before = window.mat.GetGeometry().ViewToDoc({400, 300});
  window.mat.ZoomAbout(zoom * 2, {400, 300});
  EXPECT_NEAR(window.mat.GetGeometry().ViewToDoc({400, 300}).y, before.y, 0.1);
  EXPECT_TRUE(below.Contains(window.mat.GetGeometry().GetViewCenter()));
}

// After any edit, the tiles that stay and the parts drawn anew look as if all had been drawn anew.
TEST(MatView, PartsDrawnAnewFitTheOthers) {
  MatWindow window;
  window.mat.ShowSelection(CZR_VyrnControlMatUI::SelectionLook::Hidden);
  std::mt19937 random(7);
  const auto upTo = [&](int most) { return static_cast<int>(random() % static_cast<unsigned>(most)); };
  const auto add = [&] {
    const double x = upTo(100) / 10.0, y = upTo(100) / 10.0;
    CZR_VyrnObject& object = window.AddRectangle({x, y, x + 1 + upTo(20) / 10.0, y + 1.3}, random() & 0xFFFFFF);
    object.SetStrokeWidth(upTo(12) + 1);
  };
  for (int i = 0; i < 30; ++i) add();
  CZR_VyrnObject& root = window.GetCurrentPage()->GetRoot();
  window.mat.Refresh();
  window.Grab();
  for (int i = 0; i < 40; ++i) {
    CZR_VyrnObject& object =
        *root.GetChild(static_cast<std::size_t>(upTo(static_cast<int>(root.GetChildren().size()))));
    const int edit = upTo(8);
    if (edit == 0) add();
    if (edit == 1) object.SetPosition(upTo(10), upTo(10));
    if (edit == 2) ZR_Restack(object, Stacking::Back);
    if (edit == 3) ZR_Restack(object, Stacking::Front);
    if (edit == 4) ZR_Rotate(object, 30);
    if (edit == 5) object.SetVisible(!object.IsVisible());
    if (edit == 6) object.SetFillColor(CZR_Color(random() & 0xFFFFFFu));
    if (edit == 7) Take(object);
    const QImage parts = window.Grab();
    const double zoom = window.mat.GetGeometry().GetZoom();
    window.mat.SetZoom(zoom * 2);
    window.Grab();
    window.mat.ZoomAtPoint(zoom, {0, 0});
    ASSERT_EQ(parts, window.Grab()) << "edit " << edit;
  }
}

TEST(MatView, OnlyPartsThatHaveChangedAreDrawn) {
  TileCache tiles;
  CZR_DrawContext view;
  view.CreateSurface(600, 400, SurfaceKind::Argb, 2);
  std::atomic<int> calls = 0;
  std::atomic<double> area = 0;
  const auto paint = [&](Point origin) {
    calls = 0;
    area = 0;
    tiles.Paint(view, {0, 0, 600, 400}, origin, [&](CZR_DrawContext& context, const CZR_DoubleRect& part) {
      context.FillAll(0x123456);
      ++calls;
      area = area + part.Width() * part.Height();
    });
    return calls.load();
  };
  EXPECT_EQ(paint({0, 0}), 5 * 4);
  EXPECT_EQ(paint({0, 0}), 0);
  EXPECT_EQ(paint({30, -10}), 5);  // a row above
  const CZR_DoubleRect changed[] = {{300, 200, 310, 205}, {NAN, 0, NAN, 10}, {5000, 5000, 5010, 5010}};
  tiles.Invalidate(changed);
  EXPECT_EQ(paint({0, 0}), 1);
  EXPECT_EQ(area, 10 * 5);
  EXPECT_EQ(view.GetPixelData()[0], 0x12);
}

// Who lays a scrap at the mark has it cut there.
TEST(MatView, MarksTheCornerFromWhichEachModelCuts) {
  for (const CZR_VyrnCutter* const offered : ZR_GetCatalogue(InstallerBundle::None)) {
    CZR_VyrnCutter cutter(offered->GetBrand());
    for (std::size_t model = 0; model < cutter.GetBrand().models.size(); ++model) {
      cutter.SetModelIndex(model);
      const CutterFrame frame = cutter.Describe();
      for (const DocumentMat::Orientation orientation : {DocumentMat::Horizontal, DocumentMat::Vertical}) {
        DocumentMat mat;
        mat.SetMatSizeUnits({6000, 4000});
        mat.SetOrientation(orientation);
        MatScene scene{.style = ZR_GetMatStyle(&cutter, 10, 10), .orientation = orientation, .isPreview = true};
        ASSERT_NE(scene.style.mat, CZR_VyrnMatStyle().mat) << "no row in kLooks: " << cutter.GetModelName();
        scene.materialSize = mat.GetMatSize();
        scene.geometry.SetMatSize(mat.GetOrientedMatSize());
        const auto [width, height] = scene.geometry.GetCanvasSize();
        CZR_DrawContext canvas;
        canvas.CreateSurface(width, height, SurfaceKind::Argb);
        ZR_DrawStyledMat(canvas, scene, CZR_Rect{0, 0, width, height});
        const CZR_Image picture = canvas.CreateImage();

        std::vector<int> marked;
        for (int corner = 0; corner < 4; ++corner) {
          const Point at = mat.GetCutterOriginOnMat(corner), inward = mat.GetOrientedMatSize() * 0.5 - at;
          const Point onCanvas = scene.geometry.GetMatOrigin() + at * kUnitsPerInch;
          const auto isMark = [&](double way) {  // diagonally into the mat, or out of it
            const Point pixel = onCanvas + Point{std::copysign(1., inward.x), std::copysign(1., inward.y)} * way;
            return (*picture.GetPixel(std::lround(pixel.x), std::lround(pixel.y)) & 0xFFFFFF) == scene.style.origin;
          };
          if (isMark(4) || isMark(-5)) marked.push_back(corner);
        }
        EXPECT_EQ(marked, std::vector{frame.originCorner})
            << frame.name << " " << frame.modelName << ", orientation " << int(orientation);
      }
    }
  }
}

TEST(MatView, ThePageIsListedOnceForEachChange) {
  MatWindow window;
  window.AddRectangle({1, 1, 3, 3});
  PageRenderer renderer;
  EXPECT_TRUE(renderer.Update(window.GetCurrentPage(), false));
  window.AddRectangle({4, 4, 5, 5});
  renderer.LookAgain();
  EXPECT_TRUE(renderer.Update(window.GetCurrentPage(), false));
  EXPECT_FALSE(renderer.Update(window.GetCurrentPage(), false));
}

TEST(MatView, TilesThatTakeLongAreDrawnInSeveralPaints) {
  TileCache tiles;
  CZR_DrawContext view;
  view.CreateSurface(600, 400, SurfaceKind::Argb, 1);
  std::atomic<int> drawn = 0;
  const auto paint = [&] {
    return tiles.Paint(
        view, {0, 0, 600, 400}, {0, 0},
        [&](CZR_DrawContext& context, const CZR_DoubleRect&) { context.FillAll(0x123456), ++drawn; }, 4);
  };
  const std::uint8_t* const last = view.GetPixelData() + 399 * view.GetStride() + 599 * 4;
  EXPECT_FALSE(paint());
  EXPECT_EQ(drawn, 4);
  EXPECT_EQ(*last, 0);
  EXPECT_TRUE(paint());
  EXPECT_EQ(drawn, 3 * 2);
  EXPECT_EQ(*last, 0x12);
  EXPECT_TRUE(paint());
  EXPECT_EQ(drawn, 3 * 2);
}

TEST(MatView, ObjectsThatMakeNoSenseHarmNoOthers) {
  MatWindow window;
  window.AddRectangle({1, 1, 3, 3});
  window.AddRectangle({1e12, 1e12, 1e12 + 1, 1e12 + 1});
  window.AddRectangle({-1e15, 4, 1e15, 5}, 0x00FF00);  // across the mat
  window.AddRectangle({7, 7, 7, 7});
  window.AddRectangle({NAN, NAN, NAN, NAN});
  window.AddRectangle({INFINITY, 0, -INFINITY, 2});
  window.GetCurrentPage()->SelectAll();
  for (const double zoom : {0.02, 1.0, 100.0}) {
    window.mat.ZoomAtPoint(zoom, {2.06, 2.06});
    EXPECT_EQ(ColorAt(window, {2.06, 2.06}).rgb(), kRed) << zoom;
  }
  window.mat.ZoomToFit();
  EXPECT_EQ(ColorAt(window, {5.5, 4.5}).rgb(), qRgb(0, 255, 0));
}

TEST(MatView, ReadsNothingOfTheDocumentWhileAJobRuns) {
  MatWindow window;
  CZR_VyrnObject& object = window.AddRectangle({1, 1, 3, 3});
  window.mat.Refresh();
  window.Grab();
  QRgb during = 0;
  ZR_RunJob("", [&](CZR_VyrnProgress&) {
    object.SetPosition(6, 6);
    ZR_CallOnMain([&] { during = ColorAt(window, {2.5, 2.5}).rgb(); });
    return true;
  });
  EXPECT_EQ(during, kRed);
  EXPECT_EQ(ColorAt(window, {2.5, 2.5}).rgb(), kWhite);
}

TEST(MatView, PaintsWhatItLeftOutOnceTheJobIsOver) {
  struct : QObject {
    bool eventFilter(QObject*, QEvent* event) override { return paints += event->type() == QEvent::Paint, false; }
    int paints = 0;
  } watch;
  MatWindow window;
  QApplication::processEvents();
  ZR_RunJob("", [&](CZR_VyrnProgress&) { return ZR_CallOnMain([&] { window.Grab(); }), true; });
  window.GetNative().FindWidget(window.mat.GetCode())->installEventFilter(&watch);
  bool isLate = false;
  window.After(std::chrono::seconds(20), [&] { isLate = true; });
  ZR_RunMainUntil([&] { return watch.paints > 0 || isLate; });
  EXPECT_FALSE(isLate);
}

TEST(MatView, GroupsClipAndMaskTheirMembers) {
  for (const ClipMode mode : {ClipMode::Path, ClipMode::Mask}) {
    MatWindow window;
    CZR_VyrnObject& shown = window.AddRectangle({1, 1, 5, 5});
    CZR_VyrnObject& mask = window.AddRectangle({2, 2, 3.5, 3.5}, 0xFFFFFF);
    auto group = std::make_unique<CZR_VyrnObjectGroup>();
    group->AddChild(Take(shown));
    group->AddChild(Take(mask));
    group->SetClipMode(mode);
    window.GetCurrentPage()->AddObject(std::move(group));
    window.mat.Refresh();
    EXPECT_EQ(ColorAt(window, {1.5, 1.5}).rgb(), kWhite) << int(mode);
    EXPECT_EQ(ColorAt(window, {2.6, 2.7}).green() < 120, true) << int(mode);
  }
}

TEST(MatView, HolesAndStonesOfClippedShapesAreSeenWhereTheyAreCut) {
  const EffectPtr effects[] = {std::make_shared<CZR_VyrnPierceSettings>(0.25),
                               std::make_shared<CZR_VyrnRhinestoneSettings>()};
  for (const EffectPtr& effect : effects) {
    MatWindow window;
    auto group = std::make_unique<CZR_VyrnObjectGroup>();
    group->AddChild(Take(window.AddRectangle({1, 1, 5, 5})));
    group->AddChild(Take(window.AddRectangle({2, 2, 6, 3.5})));
    group->SetClipMode(ClipMode::Path);
    window.GetCurrentPage()->AddObject(std::move(group))->SetEffect(effect);
    window.mat.Refresh();
    const QImage seen = window.Grab();
    CZR_VyrnOutputPrep prep;
    prep.AddCuttableObjects(window.GetCurrentPage());
    prep.Process({});
    std::vector<CZR_VyrnObject*> cut;
    prep.CollectPaths(cut);
    ASSERT_EQ(cut.size(), 1u);
    long atClip = 0;
    for (const auto& path : cut[0]->GetRenderPathList(RenderFlags::All).GetPaths()) {
      const auto check = [&](Point units) {
        const Point at = window.mat.GetGeometry().DocToView(units * (1 / 96.));
        EXPECT_NE(seen.pixelColor(int(at.x), int(at.y)).rgb(), kWhite) << units.x << ' ' << units.y;
        atClip += std::abs(units.x - 2 * 96) < 1;
      };
      if (!path->pierce) check(path->GetCurveBounds().Center());
      for (const CZR_VyrnPathPoint* hole : path->GetPoints())
        if (path->pierce) check(hole->position);
    }
    EXPECT_GE(atClip, 6);
  }
}

TEST(MatView, ALineThatIsCutIsSeenWithoutFillOrStroke) {
  MatWindow window;
  window.mat.Refresh();
  const QImage empty = window.Grab();
  CZR_VyrnObject& contour = window.AddRectangle({1.2, 1.2, 3.2, 2.2});
  contour.SetFillType(FillType::None);
  contour.SetStrokeType(StrokeType::None);
  for (const CutDrawType type : {CutDrawType::Cut, CutDrawType::PrintCutPrint, CutDrawType::PrintCutCut}) {
    contour.SetCutDrawType(type);
    EXPECT_EQ(window.Grab() == empty, type == CutDrawType::PrintCutPrint);
  }
  window.GetCurrentPage()->RemoveAllObjects();
  CZR_VyrnObject& piece = window.AddRectangle({1.2, 1.2, 3.2, 2.2});
  piece.SetStrokeType(StrokeType::None);
  ZR_KnifeCut(std::array{&piece}, {2, 0}, {2, 3});
  EXPECT_NE(window.Grab(), empty);
}

TEST(MatView, TheEdgeOfWhatHasTheColorOfItsGroundIsSeen) {
  MatWindow window;
  const auto add = [&](const CZR_DoubleRect& inches, unsigned color) -> CZR_VyrnObject& {
    CZR_VyrnObject& object = window.AddRectangle(inches, color);
    object.SetStrokeType(StrokeType::None);
    return object;
  };
  add({1.2, 1.2, 4.2, 3.2}, 0xFF);
  CZR_VyrnObject& hole = add({1.5, 1.5, 2.5, 2.5}, 0xFF);
  add({3.5, 1.5, 5.2, 2.5}, 0xFF);
  add({6.2, 1.2, 7.2, 2.2}, 0xFEFEFE);
  window.mat.Refresh();
  EXPECT_NE(ColorAt(window, {1.5, 2}).rgb(), kRed);
  EXPECT_EQ(ColorAt(window, {3.5, 2}).rgb(), kRed) << "both are cut as one";
  EXPECT_LT(ColorAt(window, {6.2, 1.7}).red(), 220);
  hole.SetStrokeColor(hole.GetFillColor().value);
  hole.SetStrokeType(StrokeType::Pen);
  EXPECT_NE(ColorAt(window, {1.5, 2}).rgb(), kRed) << "a name that a pen draws on its card";
  ObjectPtr drawing = std::make_unique<CZR_VyrnObjectGroup>();
  drawing->SetLibrary("tag.svg");
  drawing->AddChild(Take(hole));
  window.GetCurrentPage()->AddObject(std::move(drawing));
  EXPECT_EQ(ColorAt(window, {1.5, 2}).rgb(), kRed) << "clip art looks as it was drawn";
}

TEST(MatView, DroppedFilesAreOpenedAndPrivateDataIsNoAddress) {
  MatWindow window;
  EXPECT_TRUE(window.mat.OnDrop({.files = {CZR_Path("/tmp/a.svg"), CZR_Path("/tmp/b.png")}}));
  EXPECT_FALSE(window.mat.OnDrop({.type = "com.brenvik.dragdrop", .data = Bytes(8, 0x41)}));
  EXPECT_TRUE(window.mat.OnDrop({.type = "image/png", .data = {1, 2, 3}}));
  ASSERT_EQ(window.opened.size(), 3);
  EXPECT_EQ(window.opened[1].GetPath(), "/tmp/b.png");
  EXPECT_EQ(window.opened[2].ReadWholeFile(), (Bytes{1, 2, 3}));
}

TEST(MatView, OverlaysLieUnderOverOrInPlaceOfTheObjects) {
  MatWindow window;
  window.GetCurrentPage()->GetSelection().Add(window.AddRectangle({1.2, 1.2, 3.2, 2.2}));
  const auto show = [&](OverlayList list, unsigned color) {
    window.mat.ClearOverlayObjects();
    window.mat.AddOverlayObject(Take(window.AddRectangle({2.2, 1.2, 4.2, 2.2}, color)), list);
    return std::array{ColorAt(window, {1.6, 1.6}).rgb(), ColorAt(window, {2.6, 1.6}).rgb(),
                      ColorAt(window, {3.8, 1.6}).rgb()};
  };
  constexpr QRgb kBlack = qRgb(0, 0, 0), kBlue = qRgb(0, 0, 255);
  const auto under = show(OverlayList::Under, 0), top = show(OverlayList::Top, 0);
  const auto instead = show(OverlayList::Instead, 0);
  EXPECT_EQ(under[0], kRed);
  EXPECT_GT(qRed(under[1]), 200);
  EXPECT_EQ(under[2], kBlack);
  EXPECT_LT(qRed(top[1]), 100);
  EXPECT_GT(qGreen(instead[0]), 150) << "what it replaces is pale";
  EXPECT_EQ(instead[1], kBlack);
  EXPECT_EQ(show(OverlayList::Over, 0), (std::array{kWhite, kBlack, kBlack}));
  EXPECT_EQ(show(OverlayList::Over, 0xFF0000), (std::array{kWhite, kBlue, kBlue}));
  window.mat.ClearOverlayObjects();
  EXPECT_EQ(ColorAt(window, {2.6, 1.6}).rgb(), kRed);
  EXPECT_EQ(ColorAt(window, {3.8, 1.6}).rgb(), kWhite);
}
