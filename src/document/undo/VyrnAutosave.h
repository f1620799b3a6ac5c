// A copy of a document on the disk, never more than one edit behind, and its recovery when the program was killed.
//
// Now and then the changed pages are written, each under a new name, then an index that replaces the old one. In
// between, a journal tells which actions were done, undone and redone; their files are there anyway.
#pragma once

#include <functional>
#include <string>
#include <unordered_map>

#include "core/files/FileStamp.h"
#include "document/DocumentMat.h"
#include "document/VyrnProjectHelp.h"
#include "document/cut/CutPlan.h"
#include "document/undo/PageExtras.h"
#include "document/undo/UndoAction_Vyrn.h"

struct RecoveredDocuments {
  CZR_PathList projects{};
  CZR_PathList remains{};  // of those that lack damaged pages or edits
};
CZR_Path ZR_GetRemainsOf(const CZR_Path& project);  // the folder that has what was kept of it; it need not be there
void ZR_DropRebuilt(const CZR_Path& project);       // to the trash; one that lacks parts stays, for what was kept of it

class CZR_VyrnAutosave {
 public:
  CZR_VyrnAutosave(CZR_VyrnDocument& document, const CZR_Path& folder) : m_document(document), m_folder(folder) {}

  bool Save();  // false: it cannot be written, and the last one still stands
  // Notes a step that is over. False: it is time to Save, since there is no copy yet, the copy is 16 actions old, or
  // more has changed than an action tells.
  enum class Step { Done, Undone, Redone };
  bool Note(Step step, std::int64_t action);
  void Forget();  // the folder has gone

  // Documents of programs that no longer run, by their folders. Others that such programs left are deleted.
  static CZR_PathList FindRecoverable();
  // False: nothing can be read. isDamaged: pages or edits are missing.
  static bool RebuildDocument(CZR_VyrnDocument& document, const CZR_Path& folder, bool* isDamaged = nullptr);
  // As projects in the folder for recovered ones. What cannot be rebuilt stays for the next time.
  // leaveOut: takes something out of a rebuilt document, and puts into the folder what is to remain of it.
  using LeaveOut = std::function<bool(CZR_VyrnDocument& document, const CZR_Path& folder)>;  // false: it had nothing
  static RecoveredDocuments BuildRecoveredDocuments(const CZR_PathList& folders, const LeaveOut& leaveOut = {});

 private:
  struct DocumentExtras {  // what no action tells of
    DocumentMat mat{};
    int unit = 0;
    CZR_String name{};
    CZR_Path file{};
    FileStamp fileStamp{};
    CZR_VyrnProjectHelp help{};
    CutPlan cutPlan{};
    friend bool operator==(const DocumentExtras&, const DocumentExtras&) = default;
  };
  struct SavedPage {
    std::uint64_t stamp = 0;
    std::optional<PageExtras> extras{};
    bool showsCanvas = false;
    std::string file{};
  };
  DocumentExtras GetExtras() const;
  bool HasOtherExtras() const;
  bool HasOtherExtras(const CZR_VyrnPage& page) const;
  bool SavePage(const CZR_VyrnPage& page, PageCodec& codec, SavedPage& saved) const;
  bool WriteIndex(const std::unordered_map<std::int64_t, SavedPage>& pages, PageCodec& codec) const;
  void DeleteOldFiles() const;
  static std::vector<std::string> ReadJournal(const CZR_Path& file);

  CZR_VyrnDocument& m_document;
  CZR_Path m_folder;
  std::int64_t m_generation = 0;                        // 0: there is no copy
  std::unordered_map<std::int64_t, SavedPage> m_pages;  // by number
  DocumentExtras m_extras;                              // as the copy has them
  int m_actions = 0;                                    // since then
};
