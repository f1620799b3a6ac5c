// A page: its tree of objects, which is also its tree of layers, with a selection, guides and registration marks.
//
// Points and areas are in inches.
#pragma once

#include <memory>
#include <vector>

#include "document/IdIndex.h"
#include "document/cut/VyrnTilingData.h"
#include "document/objects/ObjectPtr.h"
#include "document/picking/PickIndex.h"
#include "document/picking/VyrnSnapGuides.h"
#include "document/selection/VyrnSelection.h"

class CZR_UndoAction_Vyrn;
class CZR_VyrnDocument;
class CZR_VyrnObjectCanvas;
struct PrintedSheet;

struct PageRegMarks {
  enum Kind : int { None, Rectangle, Corners };

  Kind kind = None;
  CZR_DoubleRect rectangle{};
  Point topLeft{}, topRight{}, bottomRight{}, bottomLeft{};
  bool useSegmentX = false, useSegmentY = false;  // the frame is split along x, y
  double segmentX = 0, segmentY = 0;              // into parts as long

  CZR_DoubleRect GetCornerBounds() const;
  friend bool operator==(const PageRegMarks&, const PageRegMarks&) = default;
};

// Where AddObject puts an object, and what it gives it.
enum class AddFlags : unsigned { None = 0, LayerColor = 1, ToSelectedFolder = 2 };
enum class EmptyContainers : unsigned { Groups = 1, Folders = 2, Texts = 4, All = 7 };

class CZR_VyrnPage {
 public:
  explicit CZR_VyrnPage(CZR_VyrnDocument& document);              // takes the document's next page number and name
  CZR_VyrnPage(CZR_VyrnDocument& document, std::int64_t number);  // undo: takes neither
  CZR_VyrnPage(const CZR_VyrnPage&) = delete;
  CZR_VyrnPage& operator=(const CZR_VyrnPage&) = delete;
  ~CZR_VyrnPage();
  // Its objects, on a page of that document, with a number and name of its own.
  std::unique_ptr<CZR_VyrnPage> Clone(CZR_VyrnDocument& document) const;

  CZR_VyrnDocument& GetDocument() const { return m_document; }
  CZR_UndoAction_Vyrn* GetOpenAction() const;  // null: no edit goes on, or the page is not in the document yet
  std::int64_t GetNumber() const { return m_number; }
  void SetNumber(std::int64_t number);  // readers
  const CZR_String& GetName() const { return m_name; }
  void SetName(std::string_view name);
  const CZR_Color& GetColor() const { return m_color; }
  void SetColor(const CZR_Color& color);
  const PageRegMarks& GetRegMarks() const { return m_regMarks; }
  void SetRegMarks(const PageRegMarks& marks);
  CZR_Color NextLayerColor();
  std::size_t nextLayerColor = 0;  // a number in the list of colours

  CZR_VyrnObject& GetRoot() { return *m_root; }
  const CZR_VyrnObject& GetRoot() const { return *m_root; }
  CZR_VyrnSelection& GetSelection() { return m_selection; }
  const CZR_VyrnSelection& GetSelection() const { return m_selection; }
  CZR_VyrnSnapGuides& GetSnapGuides() { return m_snapGuides; }  // answers all questions of snapping
  const CZR_VyrnSnapGuides& GetSnapGuides() const { return m_snapGuides; }
  CZR_VyrnTilingData tiling{};
  std::shared_ptr<const PrintedSheet> printed{};  // the last one with marks. Null: none
  bool showGuides, showCanvas = false;
  // Below the objects: the canvas template, then a picture of the mat.
  const ObjectPtr& GetCanvasBackground() const { return m_canvasBackground; }
  void SetCanvasBackground(ObjectPtr object);
  const ObjectPtr& GetScanBackground() const { return m_scanBackground; }
  void SetScanBackground(ObjectPtr object);

  bool IsEmpty() const;
  void NumberObjects();                                 // from 1, the root, each before its children
  CZR_VyrnObject* FindObjectBySerial(std::int64_t id);  // the root, too; null: there is none
  // The tree tells of all that come and go, with what is below them. One that goes is forgotten everywhere.
  void OnTreeChanges();  // before
  void OnObjectEnters(CZR_VyrnObject& object);
  void OnObjectsLeave(std::span<const ObjectPtr> objects);

  // The tree (PageObjects.cpp)
  CZR_VyrnObject* AddObject(ObjectPtr object, AddFlags flags = AddFlags::None);  // in front; typed letters: see text/
  CZR_VyrnObject* InsertObjectAt(ObjectPtr object, const CZR_VyrnObject& anchor, AddFlags flags);  // one place below
  CZR_VyrnObject* DuplicateObject(const CZR_VyrnObject& object);  // in front of its siblings
  // What DeleteObjects deletes: containers that this empties, too, and the other half of a text with its path.
  std::vector<CZR_VyrnObject*> GetDeletedWith(std::span<CZR_VyrnObject* const> objects) const;
  void DeleteObjects(std::span<CZR_VyrnObject* const> objects);
  std::vector<CZR_VyrnObject*> FindEmptyContainers(EmptyContainers kinds);  // to be deleted
  void RemoveAllObjects();
  void SelectAll();
  CZR_VyrnObject* SelectNextObject(int direction);
  // The selected objects; grouping them: see Grouping.h.
  void RestackSelected(Stacking how);
  // In the page's order, in front of the anchor or at the back of the folder.
  void MoveSelectionInto(CZR_VyrnObject& folder, const CZR_VyrnObject* anchor);

  // Picking (PagePicking.cpp): visible, unlocked objects from the front; folders are looked into.
  CZR_VyrnObject* FindTopObjectAt(Point at, Point tolerance);
  // By its area or outline. What is selected comes first, and is found anywhere in its box when nothing else is there.
  CZR_VyrnObject* FindObjectAtPoint(Point at, double tolerance);
  void SelectObjectsInArea(CZR_VyrnSelection& list, const CZR_DoubleRect& area, PickFlags flags);
  void SelectObjectsOnSegment(CZR_VyrnSelection& list, Point from, Point to);
  void SelectObjectsTouchingPath(CZR_VyrnSelection& list, const CZR_VyrnPath& path, PickFlags flags);

 private:
  void Changed();

  CZR_VyrnDocument& m_document;
  std::int64_t m_number;
  CZR_String m_name;
  CZR_Color m_color{1.0, 1.0, 1.0};
  PageRegMarks m_regMarks;
  IdIndex m_objectsById;
  CZR_VyrnSelection m_selection;
  CZR_VyrnSnapGuides m_snapGuides;
  PickIndex m_pickIndex;
  ObjectPtr m_canvasBackground, m_scanBackground;
  ObjectPtr m_root;  // last: what it holds goes before what knows of it
};
