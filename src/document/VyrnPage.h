// A page: its tree of objects, which is also its tree of layers, with a selection, guides and registration marks.
//
// Points and areas are in inches, tolerances in units.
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
  bool useSegmentX = false, useSegmentY = false;  // splits the frame of marks along x, y
  double segmentX = 0, segmentY = 0;              // inches: the length of its parts

  CZR_DoubleRect GetCornerBounds() const;
  friend bool operator==(const PageRegMarks&, const PageRegMarks&) = default;
};

// Where AddObject puts an object, and what it gives it.
enum class AddFlags : unsigned { None = 0, LayerColor = 1, ToSelectedFolder = 2 };
enum class EmptyContainers : unsigned { Groups = 1, Folders = 2, Texts = 4, All = 7 };

class CZR_VyrnPage {
 public:
  explicit CZR_VyrnPage(CZR_VyrnDocument& document);              // takes the document's next page number and name
  CZR_VyrnPage(CZR_VyrnDocument& document, std::int64_t number);  // for undo, which sets number and name itself
  CZR_VyrnPage(const CZR_VyrnPage&) = delete;
  CZR_VyrnPage& operator=(const CZR_VyrnPage&) = delete;
  ~CZR_VyrnPage();
  // Copies the page's objects to a new page of that document, which gets its own number and name.
  std::unique_ptr<CZR_VyrnPage> Clone(CZR_VyrnDocument& document) const;

  CZR_VyrnDocument& GetDocument() const { return m_document; }
  CZR_UndoAction_Vyrn* GetOpenAction() const;  // null: no edit goes on, or the page is not in the document yet
  std::int64_t GetNumber() const { return m_number; }
  void SetNumber(std::int64_t number);  // for readers
  const CZR_String& GetName() const { return m_name; }
  void SetName(std::string_view name);
  const CZR_Color& GetColor() const { return m_color; }
  void SetColor(const CZR_Color& color);
  const PageRegMarks& GetRegMarks() const { return m_regMarks; }
  void SetRegMarks(const PageRegMarks& marks);
  CZR_Color NextLayerColor();
  std::size_t nextLayerColor = 0;  // the place of the next layer's colour in the list of colours

  CZR_VyrnObject& GetRoot() { return *m_root; }
  const CZR_VyrnObject& GetRoot() const { return *m_root; }
  CZR_VyrnSelection& GetSelection() { return m_selection; }
  const CZR_VyrnSelection& GetSelection() const { return m_selection; }
  CZR_VyrnSnapGuides& GetSnapGuides() { return m_snapGuides; }  // finds what dragged objects snap to
  const CZR_VyrnSnapGuides& GetSnapGuides() const { return m_snapGuides; }
  CZR_VyrnTilingData tiling{};
  std::shared_ptr<const PrintedSheet> printed{};  // what the last print with marks was made of. Null: there was none
  bool showGuides, showCanvas = false;
  // What lies below the objects: the canvas template, which is a picture of the thing that the design is for, such as a
  // shirt; then a photograph of the mat.
  const ObjectPtr& GetCanvasBackground() const { return m_canvasBackground; }
  void SetCanvasBackground(ObjectPtr object);
  const ObjectPtr& GetScanBackground() const { return m_scanBackground; }
  void SetScanBackground(ObjectPtr object);

  bool IsEmpty() const;
  void NumberObjects();  // numbers all objects from 1, which is the root; each comes before its children
  CZR_VyrnObject* FindObjectBySerial(std::int64_t id);  // also finds the root; null: there is none
  // The tree calls these for all objects that come and go, with those below them. The page then forgets an object that
  // goes, in its selection and elsewhere.
  void OnTreeChanges();  // called before the tree changes
  void OnObjectEnters(CZR_VyrnObject& object);
  void OnObjectsLeave(std::span<const ObjectPtr> objects);

  // The tree (PageObjects.cpp)
  CZR_VyrnObject* AddObject(ObjectPtr object, AddFlags flags = AddFlags::None);  // in front; typed letters: see text/
  CZR_VyrnObject* InsertObjectAt(ObjectPtr object, const CZR_VyrnObject& anchor, AddFlags flags);  // one place below it
  CZR_VyrnObject* DuplicateObject(const CZR_VyrnObject& object);  // in front of its siblings
  // Lists what DeleteObjects would delete: also containers that become empty, and the other half of a text on a path.
  std::vector<CZR_VyrnObject*> GetDeletedWith(std::span<CZR_VyrnObject* const> objects) const;
  void DeleteObjects(std::span<CZR_VyrnObject* const> objects);
  std::vector<CZR_VyrnObject*> FindEmptyContainers(EmptyContainers kinds);  // for the caller to delete
  void RemoveAllObjects();
  void SelectAll();
  // Selects the neighbour behind the selected object (direction 1) or in front of it (0 and below). Without a selection
  // it gives the frontmost object, and selects nothing.
  CZR_VyrnObject* SelectNextObject(int direction);
  // Moves the selected objects among the others; for groups see Grouping.h.
  void RestackSelected(Stacking how);
  // Moves the selected objects in front of `anchor` or, without one, to the back of the folder. They keep their order.
  void MoveSelectionInto(CZR_VyrnObject& folder, const CZR_VyrnObject* anchor);

  // Picking (PagePicking.cpp): visible, unlocked objects from the front; folders are looked into.
  CZR_VyrnObject* FindTopObjectAt(Point at, Point tolerance);
  // Finds an object by its area or outline. Selected objects come first, and are found anywhere in their
  // boxes if no other is there.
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
  ObjectPtr m_root;  // last, since its objects must be destroyed before what refers to them
};
