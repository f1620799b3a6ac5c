// One edit, which the user undoes as one: open it, change things, Commit. Left without Commit, also by
// an exception, it puts everything back.
#pragma once

#include "document/undo/UndoAction_Vyrn.h"

enum class Recording { Items, Page };  // what is added to the action, or all of the current page

class EditScope {
 public:
  // Inside another scope of the document it is a part of that one, which also puts its changes back.
  explicit EditScope(CZR_VyrnDocument& document, std::string_view name, Recording recording = Recording::Items);
  EditScope(const EditScope&) = delete;
  EditScope& operator=(const EditScope&) = delete;
  ~EditScope();

  CZR_UndoAction_Vyrn& GetAction();  // its Record functions are called before a change
  bool Commit();                     // once, at the end; false: nothing has changed, and nothing is recorded

 private:
  CZR_VyrnDocument& m_document;
  std::unique_ptr<CZR_UndoAction_Vyrn> m_action;  // null: a part of another scope, or committed
  std::uint64_t m_lastChange;
};

// For what is no edit, but is saved and recovered all the same. Call it after the change. In a new document, where
// nothing was drawn, there is nothing to lose.
void ZR_MarkChanged(CZR_VyrnDocument& document);
