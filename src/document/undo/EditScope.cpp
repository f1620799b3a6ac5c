#include "document/undo/EditScope.h"

#include <spdlog/spdlog.h>

#include "core/Expects.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/UndoManager.h"
#include "document/undo/Uninterrupted.h"

// Tells whether all objects that have changed are recorded, since undo would not restore the others. A group changes
// with its members, and needs no record of its own.
static bool HasRecords(const CZR_VyrnDocument& document, const CZR_UndoAction_Vyrn& action, std::uint64_t since) {
  bool hasAll = true;
  for (const auto& page : document.GetPages()) {
    page->GetRoot().Walk([&](const CZR_VyrnObject& object) {
      const bool isRecorded = object.GetChangeStamp() <= since || action.Covers(object);
      hasAll = hasAll && (isRecorded || object.IsGroup());
      return hasAll && !isRecorded;
    });
  }
  return hasAll;
}

EditScope::EditScope(CZR_VyrnDocument& document, std::string_view name, Recording recording)
    : m_document(document), m_lastChange(ZR_LastChange()) {
  if (!document.GetOpenAction()) {
    m_action = std::make_unique<CZR_UndoAction_Vyrn>(document, name);
    document.SetOpenAction(m_action.get());
    for (const auto& page : document.GetPages()) m_lastStamp = std::max(m_lastStamp, page->GetRoot().GetChangeStamp());
  }
  if (recording == Recording::Page && document.GetCurrentPage()) GetAction().RecordPage(*document.GetCurrentPage());
}

CZR_UndoAction_Vyrn& EditScope::GetAction() {
  ZR_EXPECTS(m_document.GetOpenAction());  // not after Commit
  return *m_document.GetOpenAction();
}

bool EditScope::Commit() {
  const bool changed = ZR_LastChange() != m_lastChange;
  if (!m_action) return changed;
  m_document.SetOpenAction(nullptr);
  if (!changed) {
    m_action.reset();  // so that the scope's end finds nothing to put back
    return false;
  }
  const Uninterrupted scope;
  ZR_EXPECTS(HasRecords(m_document, *m_action, m_lastStamp));
  // Boxes are made when they are asked for. That is done here, since workers that draw and cut may only read.
  for (const auto& page : m_document.GetPages()) page->GetRoot().GetBounds();
  m_document.GetUndoManager().AddAction(std::move(m_action));
  m_document.Changed(Change::Objects | Change::Pages | Change::Selection);
  return true;
}

EditScope::~EditScope() {
  if (!m_action) return;
  m_document.SetOpenAction(nullptr);
  if (ZR_LastChange() == m_lastChange) return;
  try {
    if (!m_action->RollBack()) spdlog::error("An edit that was given up cannot be put back");
    m_document.Changed(Change::Objects | Change::Pages | Change::Selection);
  } catch (const std::exception& error) {
    spdlog::error("An edit that was given up cannot be put back: {}", error.what());
  }
}

void ZR_MarkChanged(CZR_VyrnDocument& document) {
  CZR_UndoManager_Vyrn& history = document.GetUndoManager();
  if (!history.CanUndo() && !history.HasUnsavedChanges() && document.GetFilePath().IsEmpty()) return;
  history.MarkChanged();
  if (!document.GetOpenAction()) history.Autosave();
}
