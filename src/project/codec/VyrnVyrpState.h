// What the functions that read a project's elements share.
#pragma once

#include <cstdint>
#include <functional>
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
  CZR_PathList silent{};                             // pictures whose disks have not answered yet
  std::unordered_set<std::int64_t> missingImages{};  // ids of pictures whose files the user is asked for
  bool intoOpenDocument = false;
  bool scoresToDashes = true;  // scoring lines become dashed cuts, as in all files but those of version 5
  int leftOut = 0;             // elements of unknown kinds, and damaged ones; undo and autosave allow none
  std::unordered_map<CZR_String, CZR_VyrnFontRef> fonts;  // fonts that were looked for, by their names in the file

  // Gives an object the id that it has in the file. If that is no id, or belongs to another object already, it gets a
  // new one; but undo and autosave restore the exact ids.
  void TakeId(CZR_VyrnObject& object, std::int64_t id);
  void ReserveIds(const CZR_VyrnObject& root);  // of the open document
  // Copies keep the ids of their originals, which are read apart from them.
  void ReadCopies(const std::function<void()>& read);
  // For the oldest files, in which groups name their members by the ids in the file.
  std::int64_t GetIdInFile(const CZR_VyrnObject& object) const;  // -1: it had none
  // The id of the last object that had that one in the file; 0: none.
  std::int64_t GetTakenId(std::int64_t inFile) const;

  // In files, the selection of a page comes before its objects: the ids are kept until these are read.
  void AddPendingSelection(std::int64_t id);
  void ApplySelection(CZR_VyrnPage& page);

  // Equal patterns and pens are shared by all objects. Custom patterns are also added to the user's list.
  DashPtr Share(const CZR_VyrnStrokePattern& pattern);
  PenPtr Share(const CZR_VyrnPen& pen);
  // Opens a picture that the project names. `crop`: only this part, in pixels. Null: it is missing, or the project may
  // not use a file from there.
  std::shared_ptr<const Picture> ReadPicture(const CZR_Path& picture, const CZR_Rect* crop = nullptr);
  // Shares a picture that is in the file many times. `key` tells it from others; null is remembered, too.
  std::shared_ptr<const Picture> SharePicture(const std::string& key,
                                              const std::function<std::shared_ptr<const Picture>()>& read);

 private:
  template <class Record, class Same>
  std::shared_ptr<const Record> Share(std::vector<std::shared_ptr<const Record>>& list, const Record& record,
                                      Same same);
  bool MayRead(const CZR_Path& picture);

  std::optional<bool> m_isOwn;  // true: the file was saved here, and may name pictures anywhere on this computer

  std::vector<std::int64_t> m_pending;  // as in the file
  // The ids that those in the file became; 0: the object is not read yet.
  std::unordered_map<std::int64_t, std::int64_t> m_pendingIds;
  std::unordered_set<std::int64_t> m_ids;
  std::unordered_map<std::int64_t, std::int64_t> m_takenIds, m_idsInFile;
  std::vector<DashPtr> m_patterns;
  std::size_t m_newPatterns = 0;  // how many were added to the user's list
  std::vector<PenPtr> m_pens;
  std::unordered_map<std::string, std::shared_ptr<const Picture>> m_pictures;
};
