// Edits of a generated document, as a user makes them: the same ones for the same seed.
#pragma once

#include <random>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "document/objects/VyrnPierceSettings.h"
#include "document/undo/EditScope.h"
#include "document/undo/UndoManager.h"
#include "document/verbs/Grouping.h"
#include "draw/VyrnGradient.h"

class RandomEdits {
 public:
  enum class Effects { None, Some };  // Some: the codec must know them

  RandomEdits(CZR_VyrnDocument& document, unsigned seed, Effects effects = Effects::None)
      : m_document(document), m_random(seed), m_effects(effects) {}

  void BuildPages(int count) {
    for (int i = 0; i < count; ++i) {
      CZR_VyrnPage& page = m_document.AddPage(std::make_unique<CZR_VyrnPage>(m_document));
      for (int n = 0; n < 12; ++n) page.AddObject(MakeShape());
      auto folder = std::make_unique<CZR_VyrnObjectGroupFolder>();
      auto outer = std::make_unique<CZR_VyrnObjectGroup>();
      CZR_VyrnObject* const inner = outer->AddChild(std::make_unique<CZR_VyrnObjectGroup>());
      for (int n = 0; n < 3; ++n) {
        inner->AddChild(MakeShape());
        outer->AddChild(MakeShape());
        folder->AddChild(MakeShape());
      }
      folder->AddChild(std::move(outer));
      page.AddObject(std::move(folder), AddFlags::LayerColor);
      page.GetRoot().UpdateTransform();
    }
  }

  // False: it happened to change nothing.
  bool EditOnce() {
    EditScope edit(m_document, "Edit");
    do {
      Change(edit.GetAction());
    } while (Pick(3) == 0);
    return edit.Commit();
  }

  void Change(CZR_UndoAction_Vyrn& action) {
    if (Pick(25) == 0) return ChangePages();
    if (Pick(8) == 0) m_document.SetCurrentPage(m_document.GetPage(Pick(m_document.GetPageCount())));
    SelectSome();
    CZR_VyrnPage& page = *m_document.GetCurrentPage();
    CZR_VyrnSelection& selection = page.GetSelection();
    const std::vector<CZR_VyrnObject*> objects(selection.GetObjects().begin(), selection.GetObjects().end());
    if (objects.empty() || Pick(6) == 0) {
      page.AddObject(MakeShape(), AddFlags::LayerColor);
      return;
    }
    switch (Pick(20)) {
      case 0:
        page.DeleteObjects(objects);
        break;
      case 1:
        if (!ZR_GroupSelection(page)) page.AddObject(MakeShape());
        break;
      case 2:
        ZR_UngroupSelection(page);
        break;
      case 3:
        page.RestackSelected(Stacking(Pick(4)));
        break;
      case 4:
        page.DuplicateObject(*objects.front());
        break;
      case 5:
        selection.SetFillColor(CZR_Color(Pick(255), Pick(255), Pick(255)));
        selection.SetStrokeWidth(1 + Pick(9) * 0.1);
        selection.SetLocked(Pick(9) == 0);
        break;
      case 6:
        selection.SetFillType(FillType::Gradient);
        selection.SetGradientOver(std::make_shared<CZR_VyrnGradient>(), CZR_VyrnSelection::GradientSpan::Block);
        break;
      case 7:
        MoveNodes(action, *objects.front());
        break;
      case 8: {
        CZR_VyrnObject* const folder = page.AddObject(std::make_unique<CZR_VyrnObjectGroupFolder>());
        page.MoveSelectionInto(*folder, nullptr);
        break;
      }
      case 9:
      case 10:
      case 11:
        ChangeUntold(*objects.front());
        break;
      case 12:
        selection.SetEffect(MakeEffect());
        break;
      case 13:
        selection.SetStyle(Pick(2) ? OutlineStyle::Blackout : OutlineStyle::Normal);
        selection.SetStrokeColor(CZR_Color(Pick(255), Pick(255), Pick(255)));
        selection.SetCutDrawType(CutDrawType(Pick(3)));
        break;
      default:
        action.RecordTransforms(objects);
        Transform(selection);
        selection.RebuildEffects();
    }
  }

  int Pick(std::size_t count) { return static_cast<int>(m_random() % count); }

 private:
  double Length() { return 1 + double(Pick(1000)) / 100; }

  ObjectPtr MakeShape() {
    auto shape = std::make_unique<CZR_VyrnObjectShape>();
    const double x = Length() * 96, y = Length() * 96;
    if (Pick(2) == 0) {
      shape->GetPathList().AddEllipse({x, y, x + 50, y + 70});
    } else {
      shape->GetPathList().AddRect({x, y, x + 60, y + 40});
    }
    shape->SetEffect(MakeEffect());
    return shape;
  }

  EffectPtr MakeEffect() {
    if (m_effects == Effects::None || Pick(3) > 0) return nullptr;
    return std::make_shared<CZR_VyrnPierceSettings>(0.05 * (1 + Pick(4)));
  }

  // What the action learns by itself.
  void ChangeUntold(CZR_VyrnObject& object) {
    CZR_VyrnPage& page = *object.GetPage();
    switch (Pick(6)) {
      case 0: {
        CZR_VyrnObject& added = *object.GetParent()->AddChild(MakeShape());
        added.UpdateTransform();
        added.RebuildEffects();  // its group may be scaled
        break;
      }
      case 1:
        ZR_RemoveFromParent(object);
        break;
      case 2:
        if (auto* const layer = dynamic_cast<CZR_VyrnObjectGroupFolder*>(&ZR_GetTopObject(object))) layer->Flatten();
        break;
      case 3:
        if (object.IsGroup()) page.MoveSelectionInto(object, nullptr);
        break;
      default:
        ZR_GetTopObject(object).ApplyMatrix({}, Pick(2) ? TransformFlags::Bake : TransformFlags::None);
    }
  }

  void SelectSome() {
    CZR_VyrnPage& page = *m_document.GetCurrentPage();
    std::vector<CZR_VyrnObject*> all;
    page.GetRoot().Walk([&all](CZR_VyrnObject& object) {
      if (!object.IsRoot()) all.push_back(&object);
    });
    page.GetSelection().Clear();
    for (std::size_t n = all.empty() ? 0 : 1 + Pick(4); n > 0; --n) page.GetSelection().Add(*all[Pick(all.size())]);
  }

  void Transform(CZR_VyrnSelection& selection) {
    switch (Pick(5)) {
      case 0:
        return selection.Rotate(double(Pick(360)));
      case 1:
        return selection.FlipHorizontal();
      case 2:
        return selection.SetSize({.keepProportions = Pick(2) == 0, .scaleStroke = true}, Length(), Length());
      default:
        return selection.Move(Length() - 5, Length() - 5);
    }
  }

  void MoveNodes(CZR_UndoAction_Vyrn& action, CZR_VyrnObject& object) {
    action.RecordObjects(object);
    object.MapPoints([](Point at) { return Point{at.x + at.y / 10, at.y}; }, TransformFlags::CommitAfter);
    object.RebuildEffects();
  }

  void ChangePages() {
    const std::size_t count = m_document.GetPageCount();
    switch (Pick(5)) {
      case 0:
        m_document.InsertPage(std::make_unique<CZR_VyrnPage>(m_document), Pick(count + 1)).AddObject(MakeShape());
        break;
      case 1:
        m_document.DeletePage(*m_document.GetPage(Pick(count)));
        break;
      case 2:
        m_document.MovePage(Pick(count), Pick(count));
        break;
      case 3:
        m_document.SetOrientation(DocumentMat::Orientation(Pick(2)), true);
        break;
      default:
        m_document.GetPage(Pick(count))->SetName("Name " + std::to_string(Pick(1000)));
    }
  }

  CZR_VyrnDocument& m_document;
  std::mt19937 m_random;
  Effects m_effects;
};
