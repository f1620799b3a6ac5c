#include "document/undo/UndoManager.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <algorithm>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/undo/UndoFolder.h"
#include "document/undo/Uninterrupted.h"

void CZR_UndoManager::MarkSaved() {
  m_saved = GetPosition();
  m_isMarked = false;
}

std::vector<CZR_UndoManager::Step> CZR_UndoManager::Push(Step step) {
  std::vector<Step> dropped;
  std::move(m_actions.begin() + m_done, m_actions.end(), std::back_inserter(dropped));
  m_actions.resize(m_done);
  m_actions.push_back(std::move(step));
  const std::size_t excess = m_actions.size() - std::min(m_actions.size(), m_levels);
  if (excess > 0) m_lastDropped = m_actions[excess - 1].number;
  std::move(m_actions.begin(), m_actions.begin() + excess, std::back_inserter(dropped));
  m_actions.erase(m_actions.begin(), m_actions.begin() + excess);
  m_done = m_actions.size();
  return dropped;
}

std::vector<CZR_UndoManager::Step> CZR_UndoManager::TakeAll() {
  m_lastDropped = m_saved = 0;
  m_isMarked = false;
  m_done = 0;
  return std::exchange(m_actions, {});
}

CZR_UndoManager_Vyrn::CZR_UndoManager_Vyrn(CZR_VyrnDocument& document)
    : m_document(document), m_folder(ZR_GetUndoFolder(document.GetNumber())), m_autosave(document, m_folder) {}

CZR_UndoManager_Vyrn::~CZR_UndoManager_Vyrn() { Clear(); }

void CZR_UndoManager_Vyrn::Clear() {
  TakeAll();
  m_dropped.clear();
  m_extras.clear();
  m_autosave.Forget();
  m_isBehind = m_warns = false;
  ZR_DeleteUndoFolder(m_folder);
}

void CZR_UndoManager_Vyrn::AddAction(std::unique_ptr<CZR_UndoAction_Vyrn> action) {
  if (m_done > 0) m_actions[m_done - 1].action->ForgetDeletion();
  const std::int64_t number = ++m_lastNumber;
  CZR_Path file;
  file.SetInFolder(fmt::format("action_{}", number), m_folder);
  ZR_MakeUndoFolder(m_folder);
  const bool isStored = action->Store(file);
  if (!isStored) {
    spdlog::error("The edit '{}' cannot be written to {}: it stays in memory", std::string_view(action->GetName()),
                  std::string_view(m_folder.GetPath()));
  }
  std::ranges::move(Push({number, std::move(action)}), std::back_inserter(m_dropped));
  Note(CZR_VyrnAutosave::Step::Done, number, isStored);
}

void CZR_UndoManager_Vyrn::KeepExtras(const CZR_VyrnPage& page) {
  m_extras.insert_or_assign(page.GetNumber(), KeptExtras(page));
}

void CZR_UndoManager_Vyrn::GiveExtrasBack(CZR_VyrnPage& page) {
  if (auto kept = m_extras.extract(page.GetNumber())) kept.mapped().GiveTo(page);
}

void CZR_UndoManager_Vyrn::Autosave() {
  const bool wasBehind = std::exchange(m_isBehind, !m_autosave.Save());
  if (!m_isBehind) m_dropped.clear();
  m_warns = m_isBehind && (m_warns || !wasBehind);
}

// Notes a step in the journal. If a step cannot be noted, or has no file, the whole document is saved instead: recovery
// needs a journal without gaps.
void CZR_UndoManager_Vyrn::Note(CZR_VyrnAutosave::Step step, std::int64_t action, bool hasFile) {
  if (m_isBehind || !hasFile || !m_autosave.Note(step, action)) Autosave();
}

bool CZR_UndoManager_Vyrn::Move(UndoDirection direction) {
  const bool undo = direction == UndoDirection::Undo;
  if (!(undo ? CanUndo() : CanRedo()) || m_document.GetOpenAction()) return false;
  if (undo) --m_done;
  const Step& step = m_actions[m_done];
  bool replayed = false;
  try {
    replayed = step.action->Replay(direction);
  } catch (const WorkStopped&) {  // by the user, who has the document as it was, and need not be told of a failure
    if (undo) ++m_done;
    return true;
  } catch (...) {  // there is no memory: the file may be sound
    if (undo) ++m_done;
    throw;
  }
  const Uninterrupted scope;  // what is done is also noted
  if (!undo) ++m_done;
  if (!replayed) {
    // The step is skipped. Objects that other steps keep in memory may no longer fit the document.
    for (const Step& each : m_actions) each.action->ForgetObjects();
    MarkChanged();  // the place in the history no longer tells what the document is
  } else {
    Note(undo ? CZR_VyrnAutosave::Step::Undone : CZR_VyrnAutosave::Step::Redone, step.number,
         !step.action->GetFile().IsEmpty());
  }
  m_document.Changed(Change::Objects | Change::Pages | Change::Selection);
  return replayed;
}
