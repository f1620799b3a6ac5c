// One edit, which the user undoes as one: open it, change things, Commit. Left without Commit, also by
// an exception, it puts everything back.
#pragma once

#include "document/undo/UndoAction_Vyrn.h"

enum class Recording { Items, Page };  // Items: only what is recorded in the action. Page: all of the current page

class EditScope {
 public:
  // Inside another scope of the same document, it is a part of that edit, which also rolls its changes back.
  explicit EditScope(CZR_VyrnDocument& document, std::string_view name, Recording recording = Recording::Items);
  EditScope(const EditScope&) = delete;
  EditScope& operator=(const EditScope&) = delete;
  ~EditScope();

  CZR_UndoAction_Vyrn& GetAction();  // call its Record functions before a change
  bool Commit();                     // call it once, at the end; false: nothing has changed, and there is no new step

 private:
  CZR_VyrnDocument& m_document;
  std::unique_ptr<CZR_UndoAction_Vyrn> m_action;  // null: this is a part of another scope, or was committed
  std::uint64_t m_lastChange, m_lastStamp = 0;
};

// Marks a document as changed after a change that is no step of the history, but is saved and recovered. A new document
// in which nothing was drawn is not marked: there is nothing to lose.
void ZR_MarkChanged(CZR_VyrnDocument& document);
