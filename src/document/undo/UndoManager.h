// The history of a document.
#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "core/files/FileStamp.h"
#include "document/undo/VyrnAutosave.h"

// The actions and the place among them.
class CZR_UndoManager {
 public:
  const CZR_UndoAction_Vyrn* GetUndoAction() const { return m_done > 0 ? m_actions[m_done - 1].action.get() : nullptr; }
  const CZR_UndoAction_Vyrn* GetRedoAction() const {
    return m_done < m_actions.size() ? m_actions[m_done].action.get() : nullptr;
  }
  bool CanUndo() const { return GetUndoAction(); }
  bool CanRedo() const { return GetRedoAction(); }
  void SetLevels(std::size_t levels) { m_levels = levels; }  // from the next action on; 0: none is kept

  // Whether closing the document loses something: where it stands now is not where it was saved.
  bool HasUnsavedChanges() const { return m_isMarked || GetPosition() != m_saved; }
  void MarkSaved();
  // For what is no edit, and a document that was recovered: until it is saved.
  void MarkChanged() { m_isMarked = true; }
  FileStamp fileStamp{};  // of the document's file, as it was last read or written here

 protected:
  struct Step {
    std::int64_t number = 0;
    std::unique_ptr<CZR_UndoAction_Vyrn> action{};
  };
  std::int64_t GetPosition() const { return m_done > 0 ? m_actions[m_done - 1].number : m_dropped; }
  std::vector<Step> Push(Step step);  // gives those that it drops: undone ones, and what is beyond the levels
  std::vector<Step> TakeAll();

  std::vector<Step> m_actions;  // oldest first
  std::size_t m_done = 0;       // those before it are done

 private:
  std::size_t m_levels = 500;
  std::int64_t m_dropped = 0;  // the last one that fell off the far end
  std::int64_t m_saved = 0;
  bool m_isMarked = false;
};

class CZR_UndoManager_Vyrn : public CZR_UndoManager {
 public:
  explicit CZR_UndoManager_Vyrn(CZR_VyrnDocument& document);
  ~CZR_UndoManager_Vyrn();

  void AddAction(std::unique_ptr<CZR_UndoAction_Vyrn> action);  // a finished edit; see EditScope
  // False: there is nothing, an edit is under way, or the action's file is damaged, which passes it over.
  bool Undo() { return Move(UndoDirection::Undo); }
  bool Redo() { return Move(UndoDirection::Redo); }
  void Clear();
  // After changes that are no edits, such as opening a project: the copy for recovery is the document as it is now.
  void Autosave();

  // Of pages that a step takes away: they have them again when they come back.
  void KeepExtras(const CZR_VyrnPage& page);
  void GiveExtrasBack(CZR_VyrnPage& page);

  bool TakeDiskWarning() { return std::exchange(m_warns, false); }  // true once, each time that it falls behind

  const CZR_Path& GetFolder() const { return m_folder; }  // made when it is first needed

 private:
  void Note(CZR_VyrnAutosave::Step step, std::int64_t action, bool hasFile);
  bool Move(UndoDirection direction);

  CZR_VyrnDocument& m_document;
  CZR_Path m_folder;
  std::int64_t m_lastNumber = 0;
  CZR_VyrnAutosave m_autosave;
  bool m_isBehind = false, m_warns = false;
  std::vector<Step> m_dropped;                            // recovery may need their files until the next autosave
  std::unordered_map<std::int64_t, KeptExtras> m_extras;  // by the numbers of the pages
};
