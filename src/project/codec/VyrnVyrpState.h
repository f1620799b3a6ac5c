// What the readers of a project's elements share while they read it.
#pragma once

#include <cstdint>
#include <optional>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "core/xml/XmlReader.h"
#include "document/objects/Attributes.h"
#include "project/Format.h"
#include "text/VyrnFontRef.h"

class CZR_VyrnObject;
class CZR_VyrnPage;
class Picture;

class CZR_VyrnVyrpState {
 public:
  explicit CZR_VyrnVyrpState(Format elements) : format(elements) {}

  Format format;
  CZR_Path file{};                                   // that is read; empty in undo
  CZR_PathList silent{};                             // those whose disks have not answered yet
  std::unordered_set<std::int64_t> missingImages{};  // ids of those whose files the user is asked for
  bool intoOpenDocument = false;
  bool scoresToDashes = true;  // scoring lines become dashed cuts
  int leftOut = 0;             // elements of unknown kinds, and damaged ones; undo and autosave allow none
  std::unordered_map<CZR_String, CZR_VyrnFontRef> fonts;  // that were looked for, by their names in the file

  // Takes an object's id as the file has it. What is no id, or is another object's already, becomes a new one; undo and
  // autosave bring back objects under their own ids.
  void TakeId(CZR_VyrnObject& object, std::int64_t id);
  void ReserveIds(const CZR_VyrnObject& root);  // of the open document
  // The oldest groups name their members by the ids in the file.
  std::int64_t GetIdInFile(const CZR_VyrnObject& object) const;  // -1: it had none
  std::int64_t GetTakenId(std::int64_t inFile) const;            // of the last object that had it; 0: none

  // The selection of a page stands before its objects.
  void AddPendingSelection(std::int64_t id);
  void ApplySelection(CZR_VyrnPage& page);

  // Objects share equal patterns, also with the user's list, which takes custom ones; and equal pens.
  DashPtr Share(const CZR_VyrnStrokePattern& pattern);
  PenPtr Share(const CZR_VyrnPen& pen);
  // A picture's file that the project names. Null: there is none, or the project may not take it from there.
  std::shared_ptr<const Picture> ReadPicture(const CZR_Path& picture, const CZR_Rect* crop = nullptr);
  // A picture that stands in the file many times, by what tells it from others; null too.
  std::shared_ptr<const Picture> SharePicture(const std::string& key,
                                              const std::function<std::shared_ptr<const Picture>()>& read);

 private:
  template <class Record, class Same>
  std::shared_ptr<const Record> Share(std::vector<std::shared_ptr<const Record>>& list, const Record& record,
                                      Same same);
  bool MayRead(const CZR_Path& picture);

  std::optional<bool> m_isOwn;  // it was saved here, and may name pictures anywhere on this computer

  std::vector<std::int64_t> m_pending;                          // as in the file
  std::unordered_map<std::int64_t, std::int64_t> m_pendingIds;  // and what they became; 0: not read yet
  std::unordered_set<std::int64_t> m_ids;
  std::unordered_map<std::int64_t, std::int64_t> m_takenIds, m_idsInFile;
  std::vector<DashPtr> m_patterns;
  std::size_t m_newPatterns = 0;
  std::vector<PenPtr> m_pens;
  std::unordered_map<std::string, std::shared_ptr<const Picture>> m_pictures;
};
