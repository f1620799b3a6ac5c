// The history of a document.
#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "core/files/FileStamp.h"
#include "document/undo/VyrnAutosave.h"

// The list of actions, and how many of them are done.
class CZR_UndoManager {
 public:
  const CZR_UndoAction_Vyrn* GetUndoAction() const { return m_done > 0 ? m_actions[m_done - 1].action.get() : nullptr; }
  const CZR_UndoAction_Vyrn* GetRedoAction() const {
    return m_done < m_actions.size() ? m_actions[m_done].action.get() : nullptr;
  }
  bool CanUndo() const { return GetUndoAction(); }
  bool CanRedo() const { return GetRedoAction(); }
  void SetLevels(std::size_t levels) { m_levels = levels; }  // counts from the next action on; 0: no action is kept

  // True if the document would lose something when it is closed: it is not as it was when it was saved.
  bool HasUnsavedChanges() const { return m_isMarked || GetPosition() != m_saved; }
  void MarkSaved();
  // For changes that are no edits, and for a recovered document: it counts as changed until it is saved.
  void MarkChanged() { m_isMarked = true; }
  FileStamp fileStamp{};  // of the document's file, when this program last read or wrote it
  // Closing writes into the file what a cut or a print has noted: since the document was opened, the user has saved it,
  // or printed a sheet that is cut by these notes.
  bool keepsNotes = false;

 protected:
  struct Step {
    std::int64_t number = 0;
    std::unique_ptr<CZR_UndoAction_Vyrn> action{};
  };
  // The number of the last action that is done: it tells which state the document is in.
  std::int64_t GetPosition() const { return m_done > 0 ? m_actions[m_done - 1].number : m_lastDropped; }
  std::vector<Step> Push(Step step);  // gives the dropped steps: undone ones, and the oldest if there are too many
  std::vector<Step> TakeAll();

  std::vector<Step> m_actions;  // oldest first
  std::size_t m_done = 0;       // the actions before this one are done

 private:
  std::size_t m_levels = 500;
  std::int64_t m_lastDropped = 0;  // the number of the last action that was dropped as too old
  std::int64_t m_saved = 0;        // the position at which the document was saved
  bool m_isMarked = false;         // by MarkChanged
};

class CZR_UndoManager_Vyrn : public CZR_UndoManager {
 public:
  explicit CZR_UndoManager_Vyrn(CZR_VyrnDocument& document);
  ~CZR_UndoManager_Vyrn();

  void AddAction(std::unique_ptr<CZR_UndoAction_Vyrn> action);  // a finished edit: see EditScope
  // False: there is no such action; an edit is open; or the action's file is damaged, and the action is skipped.
  bool Undo() { return Move(UndoDirection::Undo); }
  bool Redo() { return Move(UndoDirection::Redo); }
  void Clear();
  // Writes the copy for recovery anew. Call it after changes that are no edits, such as opening a project.
  void Autosave();

  // Keeps the extras of a page that a step removes, until it brings the page back.
  void KeepExtras(const CZR_VyrnPage& page);
  void GiveExtrasBack(CZR_VyrnPage& page);

  bool TakeDiskWarning() { return std::exchange(m_warns, false); }  // true once when recovery falls behind

  const CZR_Path& GetFolder() const { return m_folder; }       // made when it is first needed
  std::int64_t GetLastNumber() const { return m_lastNumber; }  // of all actions, in the order of the edits

 private:
  void Note(CZR_VyrnAutosave::Step step, std::int64_t action, bool hasFile);
  bool Move(UndoDirection direction);

  CZR_VyrnDocument& m_document;
  CZR_Path m_folder;
  std::int64_t m_lastNumber = 0;
  CZR_VyrnAutosave m_autosave;
  bool m_isBehind = false;  // the last copy for recovery could not be written
  bool m_warns = false;
  std::vector<Step> m_dropped;  // their files stay until the next autosave, since recovery may need them
  std::unordered_map<std::int64_t, KeptExtras> m_extras;  // by the pages' numbers
};
