// One open document: its pages, its mat, and what new pages are called.
#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "core/events/Event.h"
#include "core/files/Path.h"
#include "document/Change.h"
#include "document/DocumentMat.h"
#include "document/VyrnProjectHelp.h"
#include "document/VyrnToolData.h"
#include "document/style/VyrnObjectStyle.h"

class CZR_UndoAction_Vyrn;
class CZR_UndoManager_Vyrn;
class CZR_VyrnPage;
struct CutPlan;

class CZR_VyrnDocument {
 public:
  CZR_VyrnDocument();
  CZR_VyrnDocument(const CZR_VyrnDocument&) = delete;
  CZR_VyrnDocument& operator=(const CZR_VyrnDocument&) = delete;
  ~CZR_VyrnDocument();

  void InitDefaults();  // makes it a new document without pages; readers call it first
  void Reset();         // deletes all pages, and keeps the mat

  // Pages, in the order of the page bar.
  std::span<const std::unique_ptr<CZR_VyrnPage>> GetPages() const { return m_pages; }
  std::size_t GetPageCount() const { return m_pages.size(); }
  CZR_VyrnPage* GetPage(std::size_t index) const;  // null past the end
  std::optional<std::size_t> GetPageIndex(const CZR_VyrnPage& page) const;
  CZR_VyrnPage* FindPageByNumber(std::int64_t number) const;
  CZR_VyrnPage* GetCurrentPage() const { return m_current; }  // null: it has none
  void SetCurrentPage(CZR_VyrnPage* page);
  CZR_VyrnPage& AddPage(std::unique_ptr<CZR_VyrnPage> page);  // at the end; it becomes the current one
  CZR_VyrnPage& InsertPage(std::unique_ptr<CZR_VyrnPage> page, std::size_t index);  // it becomes the current one
  // If it was the current page, the one before it becomes that.
  std::unique_ptr<CZR_VyrnPage> DetachPage(const CZR_VyrnPage& page);
  void DeletePage(const CZR_VyrnPage& page);  // after the last page, a blank one follows
  bool ReplacePage(std::unique_ptr<CZR_VyrnPage> page, std::int64_t number);  // false: there is none of that number
  bool MovePage(std::size_t from, std::size_t to);                            // false: it stays where it is
  void DeleteAllPages();
  // Takes all pages out, to be put back in another order. Nobody is told, and there is no current page in between.
  std::vector<std::unique_ptr<CZR_VyrnPage>> TakePages();
  void SetPages(std::vector<std::unique_ptr<CZR_VyrnPage>> pages);  // the first one becomes the current one

  // The history. While an edit goes on (undo/EditScope.h), pages tell its action what happens to them.
  CZR_UndoManager_Vyrn& GetUndoManager() { return *m_undoManager; }
  CZR_UndoAction_Vyrn* GetOpenAction() const { return m_openAction; }
  void SetOpenAction(CZR_UndoAction_Vyrn* action) { m_openAction = action; }

  // The number and the name for a new page. With `advance` they are used up, and the next page gets others.
  std::int64_t NextPageNumber(bool advance);
  CZR_String MakePageName(bool advance);
  void ReservePageNumber(std::int64_t number);  // for readers: new pages get higher numbers
  // Put behind the names of pages that a reader adds to an existing document. The reader sets it.
  CZR_String pageNameSuffix{};

  // The mat and what lies on it.
  const DocumentMat& GetMat() const { return m_mat; }
  void SetMat(const DocumentMat& mat);
  bool SetMatSizeUnits(MatSize size);
  bool SetMaterialSizeUnits(MatSize size);
  void SetOrientation(DocumentMat::Orientation orientation, bool moveObjects);  // moveObjects: they turn with the mat
  void UpdateUsableArea();  // call it after another cutter was chosen

  // Identity. A file that was never saved has no path.
  const CZR_String& GetName() const { return m_name; }
  void SetName(std::string_view name) { m_name = CZR_String(name); }
  const CZR_Path& GetFilePath() const { return m_filePath; }
  void SetFilePath(const CZR_Path& path);  // the document is called as the file
  void ResetPathAndName();
  std::int64_t GetNumber() const { return m_number; }  // no two documents of this run have the same

  // Zoom and places to which the canvas and the tools return when the document is shown again.
  double GetZoom() const { return m_zoom; }
  bool SetZoom(double zoom);  // false: not between a hundredth and a hundred
  Point scrollPosition{};
  Point insertionPoint{};  // inches: where a new text begins
  int displayUnit = 0;     // 0 inches, 1 millimetres, 2 centimetres
  CutPlan& GetCutPlan() { return *m_cutPlan; }
  const CutPlan& GetCutPlan() const { return *m_cutPlan; }
  CZR_VyrnToolData toolData{};
  NewLooks newLooks{};
  CZR_VyrnProjectHelp projectHelp{};

  void Changed(Change what) { m_OnChange.Fire(what); }
  TZR_Event<Change> m_OnChange;  // after an edit, an undo, a new selection

 private:
  std::vector<std::unique_ptr<CZR_VyrnPage>> m_pages;
  CZR_VyrnPage* m_current = nullptr;
  DocumentMat m_mat;
  CZR_String m_name;
  CZR_Path m_filePath;
  std::int64_t m_number;
  std::int64_t m_nextPageNumber = 1, m_nextPageName = 1;
  double m_zoom = 1;
  CZR_UndoAction_Vyrn* m_openAction = nullptr;
  std::unique_ptr<CZR_UndoManager_Vyrn> m_undoManager;
  const std::unique_ptr<CutPlan> m_cutPlan;
};
