// Keeps a copy of a document on the disk, at most one edit old, and rebuilds the document when the program was killed.
//
// Now and then the changed pages are written, each under a new name, and then a new index that replaces the old one.
// Between two copies, a journal notes which actions were done, undone and redone; the actions' own files have the rest.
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
  CZR_PathList remains{};  // the folders of documents whose pages or edits are partly damaged
};
CZR_Path ZR_GetRemainsOf(const CZR_Path& project);  // the folder with what was left out of it; it may not exist
void ZR_DropRebuilt(const CZR_Path& project);       // moves it to the trash, unless it has such a folder

class CZR_VyrnAutosave {
 public:
  CZR_VyrnAutosave(CZR_VyrnDocument& document, const CZR_Path& folder) : m_document(document), m_folder(folder) {}

  bool Save();  // false: it could not be written, and the last copy stays
  // Notes a step in the journal. False: it is time to call Save, since there is no copy yet, the copy is 16 actions
  // old, or the step has changed more than its action tells.
  enum class Step { Done, Undone, Redone };
  bool Note(Step step, std::int64_t action);
  void Forget();  // call it when the folder was deleted

  // Gives the folders of documents that a killed program has left. Anything else that it has left is deleted.
  static CZR_PathList FindRecoverable();
  // False: nothing of it can be read. isDamaged: some pages or edits are missing.
  static bool RebuildDocument(CZR_VyrnDocument& document, const CZR_Path& folder, bool* isDamaged = nullptr);
  // Rebuilds documents, and writes them as projects into the folder for recovered ones. A document that fails
  // stays for the next time.
  //
  // If the last attempt has crashed the program, the user may try it without pictures: `leaveOut` then takes them out
  // of the rebuilt document, and copies their files into `folder`. True: there were some.
  using LeaveOut = std::function<bool(CZR_VyrnDocument& document, const CZR_Path& folder)>;
  static RecoveredDocuments BuildRecoveredDocuments(const CZR_PathList& folders, const LeaveOut& leaveOut = {});

 private:
  struct DocumentExtras {  // values that no action records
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
  std::int64_t m_generation = 0;                        // counts the copies; 0: there is none
  std::unordered_map<std::int64_t, SavedPage> m_pages;  // by the pages' numbers
  DocumentExtras m_extras;                              // the document's extras, as the copy has them
  int m_actions = 0;                                    // since the last copy
};
