#include "document/undo/VyrnAutosave.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <fstream>
#include <limits>
#include <set>

#include "core/files/RunFolder.h"
#include "core/files/VyrnAppFolders.h"
#include "core/text/Numbers.h"
#include "core/threads/Stopping.h"
#include "core/time/Date.h"
#include "core/xml/XmlStream.h"
#include "document/DocumentHooks.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/RecoveryMark.h"
#include "document/undo/TreeItems.h"
#include "document/undo/UndoFolder.h"
#include "document/undo/UndoManager.h"
#include "document/undo/Uninterrupted.h"

static constexpr int kActionsBetween = 16;  // two copies: so many are quickly replayed

// Notes and help, by the names that the index has for them.
template <class Help, class Visit>
static void ForEachNote(Help& help, Visit visit) {
  visit("title", help.title);
  visit("author", help.author);
  visit("email", help.email);
  visit("website", help.website);
  visit("notes", help.notes);
  visit("category", help.category);
  visit("description", help.description);
  visit("help", help.helpText);
  for (std::size_t i = 0; i < std::size(help.keywords); ++i) visit(fmt::format("keyword{}", i + 1), help.keywords[i]);
}

static CZR_Path FileIn(const CZR_Path& folder, std::string_view name) { return CZR_Path().SetInFolder(name, folder); }

bool CZR_VyrnAutosave::Save() {
  const std::unique_ptr<PageCodec> codec = ZR_DocumentHooks().codec ? ZR_DocumentHooks().codec(m_document) : nullptr;
  if (!codec || !ZR_MakeUndoFolder(m_folder)) return false;
  const std::int64_t previous = m_generation++;
  std::unordered_map<std::int64_t, SavedPage> pages;
  bool written = true;
  for (const auto& page : m_document.GetPages()) {
    SavedPage& saved = pages[page->GetNumber()] = m_pages[page->GetNumber()];
    written = written && SavePage(*page, *codec, saved);
  }
  if (!written || !WriteIndex(pages, *codec)) {
    m_generation = previous;
    spdlog::error("The document cannot be saved for recovery in {}", std::string_view(m_folder.GetPath()));
    return false;
  }
  m_pages = std::move(pages);
  m_extras = GetExtras();
  m_actions = 0;
  DeleteOldFiles();
  return true;
}

CZR_VyrnAutosave::DocumentExtras CZR_VyrnAutosave::GetExtras() const {
  return {m_document.GetMat(),
          m_document.displayUnit,
          m_document.GetName(),
          m_document.GetFilePath(),
          m_document.GetUndoManager().fileStamp,
          m_document.projectHelp,
          m_document.GetCutPlan()};
}

bool CZR_VyrnAutosave::HasOtherExtras(const CZR_VyrnPage& page) const {
  const PageExtras extras(page);
  const auto saved = m_pages.find(page.GetNumber());
  if (saved == m_pages.end()) return !extras.guides.empty() || !extras.tiling.tiles.empty();
  return saved->second.extras != extras || saved->second.showsCanvas != page.showCanvas;
}

bool CZR_VyrnAutosave::HasOtherExtras() const {
  return m_extras != GetExtras() ||
         std::ranges::any_of(m_document.GetPages(), [this](const auto& page) { return HasOtherExtras(*page); });
}

bool CZR_VyrnAutosave::SavePage(const CZR_VyrnPage& page, PageCodec& codec, SavedPage& saved) const {
  const bool isChanged = saved.stamp != page.GetRoot().GetChangeStamp() || HasOtherExtras(page);
  if (!saved.file.empty() && !isChanged) return true;
  saved = {page.GetRoot().GetChangeStamp(), PageExtras(page), page.showCanvas,
           fmt::format("page_{}_{}", page.GetNumber(), m_generation)};
  CZR_XmlWriter writer;
  if (!writer.Open(FileIn(m_folder, saved.file))) return false;
  codec.WritePage(page, writer);
  return bool(writer.Close());
}

bool CZR_VyrnAutosave::WriteIndex(const std::unordered_map<std::int64_t, SavedPage>& pages, PageCodec& codec) const {
  CZR_XmlWriter writer;
  if (!writer.Open(FileIn(m_folder, kRecoveryIndex))) return false;
  writer.WriteText("<vyrn_auto").WriteAttribute("name", m_document.GetName());
  writer.WriteAttribute("generation", m_generation);
  writer.WriteAttribute("last_action", m_document.GetUndoManager().GetLastNumber());
  writer.WriteAttribute("unit", m_document.displayUnit);
  writer.WriteAttribute("file", m_document.GetFilePath());
  writer.WriteAttribute("size", m_document.GetUndoManager().fileStamp.size)
      .WriteAttribute("time", m_document.GetUndoManager().fileStamp.time);
  const CZR_VyrnProjectHelp& help = m_document.projectHelp;
  ForEachNote(help, [&writer](std::string_view key, const CZR_String& note) { writer.WriteAttribute(key, note); });
  writer.WriteAttribute("id", help.id)
      .WriteAttribute("cut", int(help.cutKind))
      .WriteAttribute("help_kind", int(help.helpKind));
  ZR_WriteMat(writer, "mat", m_document.GetMat());
  writer.WriteAttribute("cut_plan", codec.WriteCutPlan(m_document.GetCutPlan()));
  // Projects have always kept the round piece of a laser beside the plan, so the plan's text lacks it.
  if (const std::optional<RotaryPiece>& round = m_document.GetCutPlan().laser.rotary)
    writer.WriteAttribute("rotary", round->diameter).WriteAttribute("rotary_offset", round->offset);
  writer.WriteText(">\n");
  for (const CZR_VyrnProjectHelp::File& file : help.helpFiles) {
    writer.WriteText("<help").WriteAttribute("name", file.name).WriteAttribute("data", file.data).WriteText("/>\n");
  }
  for (const auto& page : m_document.GetPages()) {
    writer.WriteText("<page").WriteAttribute("pg", page->GetNumber());
    writer.WriteAttribute("f", pages.at(page->GetNumber()).file);
    if (page.get() == m_document.GetCurrentPage()) writer.WriteAttribute("current", true);
    writer.WriteText("/>\n");
  }
  writer.WriteText("</vyrn_auto>");
  return bool(writer.Close());
}

void CZR_VyrnAutosave::DeleteOldFiles() const {
  std::set<std::string> needed{fmt::format("journal_{}", m_generation)};
  for (const auto& [number, page] : m_pages) needed.insert(page.file);
  for (const CZR_Path& path : m_folder.GetChildPaths()) {
    const std::string name = path.GetFilename();
    const bool isOurs = name.starts_with("page_") || name.starts_with("journal_");
    if (isOurs && !needed.contains(name)) path.DeleteFile();
  }
}

bool CZR_VyrnAutosave::Note(Step step, std::int64_t action) {
  if (m_generation == 0 || HasOtherExtras()) return false;
  if (step == Step::Done && ++m_actions >= kActionsBetween) return false;
  static constexpr std::string_view kSteps[] = {"done", "undone", "redone"};
  std::ofstream journal(FileIn(m_folder, fmt::format("journal_{}", m_generation)).GetPath(), std::ios::app);
  journal << fmt::format("{} {}\n", kSteps[int(step)], action) << std::flush;
  return journal.good();
}

void CZR_VyrnAutosave::Forget() {
  m_generation = 0;
  m_pages.clear();
}

// Recovery

CZR_PathList CZR_VyrnAutosave::FindRecoverable() {
  CZR_PathList found;
  for (const CZR_Path& run : ZR_GetUndoRoot().GetChildPaths()) {
    if (!ZR_HasRunEnded(run)) continue;
    for (const CZR_Path& folder : run.GetChildPaths()) {
      if (FileIn(folder, kRecoveryIndex).FileExists()) {
        found.push_back(folder);
      } else {
        ZR_DeleteUndoFolder(folder);  // and that of the run, when only its lock is left
      }
    }
  }
  ZR_SortByFileName(found);
  return found;
}

// Leaves out steps that cancel each other, and a last line without its end: the program was killed while it wrote that.
std::vector<std::string> CZR_VyrnAutosave::ReadJournal(const CZR_Path& file) {
  std::vector<std::string> steps;
  std::ifstream journal(file.GetPath());
  for (std::string line; std::getline(journal, line) && !journal.eof();) {
    const std::string action = line.substr(line.find(' ') + 1);
    const std::string before = steps.empty() ? "" : steps.back();
    const bool wasJustDone = before == "done " + action || before == "redone " + action;
    const bool undoesIt = line.starts_with("undone") && wasJustDone;
    const bool redoesIt = line.starts_with("redone") && before == "undone " + action;
    if (undoesIt || redoesIt) {
      steps.pop_back();
    } else {
      steps.push_back(line);
    }
  }
  return steps;
}

// True if there are files of actions that the journal does not name. One is normal: the program may have been killed
// between writing the file and the journal.
static bool HasUnnotedActions(const CZR_Path& folder, const CZR_Path& journal, long last) {
  std::ifstream notes(journal.GetPath());
  for (std::string step, action; notes >> step >> action;) last = std::max(last, ZR_StringToLong(action));
  constexpr std::string_view kStart = "action_";
  return std::ranges::count_if(folder.GetChildPaths(), [&](const CZR_Path& file) {
           const CZR_String name = file.GetFilename();
           return name.starts_with(kStart) && ZR_StringToLong(name.substr(kStart.size())) > last;
         }) > 1;
}

static std::unique_ptr<CZR_VyrnPage> ReadPage(CZR_VyrnDocument& document, std::int64_t number, const CZR_Path& file,
                                              PageCodec& codec) {
  try {
    XmlStream stream(file, [](std::uintmax_t, std::uintmax_t) { ZR_StopIfAsked(); });
    std::unique_ptr<CZR_VyrnPage> page = ZR_ReadPage(document, number, stream.GetRootElement(), codec);
    stream.ReadToEnd();
    return page;
  } catch (const XmlIsDamaged&) {
    return nullptr;
  }
}

static void ReadIdentity(CZR_VyrnDocument& document, const CZR_XmlElement& index, PageCodec& codec) {
  document.SetFilePath(index.GetAttribute("file").GetPath());
  document.SetName(index.GetAttribute("name").GetText());
  document.GetUndoManager().fileStamp = {index.GetAttribute("size").GetLong(-1), index.GetAttribute("time").GetLong()};
  document.displayUnit = static_cast<int>(index.GetAttribute("unit").GetLong());
  codec.ReadCutPlan(index.GetAttribute("cut_plan").GetText(), document.GetCutPlan());
  if (const CZR_XmlElement diameter = index.GetAttribute("rotary"))  // which the plan's text lacks
    document.GetCutPlan().laser.rotary = {diameter.GetDouble(), index.GetAttribute("rotary_offset").GetDouble()};
  CZR_VyrnProjectHelp& help = document.projectHelp;
  ForEachNote(
      help, [&index](std::string_view key, CZR_String& note) { note = CZR_String(index.GetAttribute(key).GetText()); });
  help.id = index.GetAttribute("id").GetLong();
  help.cutKind = CZR_VyrnProjectHelp::CutKind(index.GetAttribute("cut").GetLong());
  help.helpKind = CZR_VyrnProjectHelp::HelpKind(index.GetAttribute("help_kind").GetLong());
  for (const CZR_XmlElement& file : index.GetChildren()) {
    if (file.GetName() == "help")
      help.helpFiles.push_back({file.GetAttribute("name").GetText(), file.GetAttribute("data").GetBase64()});
  }
}

// Adds the pages that the index lists. False: some are damaged, and left out.
static bool AddPages(CZR_VyrnDocument& document, const CZR_XmlElement& index, const CZR_Path& folder,
                     PageCodec& codec) {
  bool hasAll = true;
  std::int64_t current = -1;
  for (const CZR_XmlElement& element : index.GetChildren()) {
    if (element.GetName() != "page") continue;
    const std::int64_t number = element.GetAttribute("pg").GetLong();
    const CZR_Path file = FileIn(folder, CZR_Path(element.GetAttribute("f").GetText()).GetFilename());
    if (element.GetAttribute("current").GetBool()) current = number;
    if (auto page = ReadPage(document, number, file, codec)) {
      document.AddPage(std::move(page));
    } else {
      spdlog::warn("The page {} is damaged, and left out", std::string_view(file.GetPath()));
      hasAll = false;
    }
  }
  document.SetCurrentPage(document.FindPageByNumber(current));
  return hasAll;
}

// Reads the pages as they were last copied, and then does the steps again that the journal has noted since.
bool CZR_VyrnAutosave::RebuildDocument(CZR_VyrnDocument& document, const CZR_Path& folder, bool* isDamaged) {
  bool unused;
  bool& lacksParts = isDamaged ? *isDamaged : unused;
  lacksParts = false;
  CZR_XmlReader reader;
  const std::unique_ptr<PageCodec> codec = ZR_DocumentHooks().codec ? ZR_DocumentHooks().codec(document) : nullptr;
  if (!codec || !reader.ParseFile(FileIn(folder, kRecoveryIndex))) return false;
  document.InitDefaults();
  long lastAction = std::numeric_limits<long>::max();  // that the pages have
  CZR_Path journal;
  for (const CZR_XmlElement& index : reader.GetRootElement().GetChildren()) {
    ReadIdentity(document, index, *codec);
    journal = FileIn(folder, "journal_" + index.GetAttribute("generation").GetText());
    lastAction = index.GetAttribute("last_action").GetLong(lastAction);
    ZR_ReadMat(index.GetAttribute("mat"), document);
    if (!AddPages(document, index, folder, *codec)) lacksParts = true;
  }
  if (HasUnnotedActions(folder, journal, lastAction)) lacksParts = true;
  for (const std::string& step : ReadJournal(journal)) {
    const CZR_Path file = FileIn(folder, "action_" + step.substr(step.find(' ') + 1));
    const UndoDirection direction = step.starts_with("undone") ? UndoDirection::Undo : UndoDirection::Redo;
    if (CZR_UndoAction_Vyrn::ReplayFile(document, file, direction)) continue;
    lacksParts = true;
    break;  // the steps that follow build on this one
  }
  return document.GetPageCount() > 0;
}

// Two programs may recover documents at the same time: the name is taken with an empty file.
static bool Reserve(const CZR_Path& path) {
  std::FILE* const file = std::fopen(path.GetPath().c_str(), "wx");
  if (file) std::fclose(file);
  return file || errno != EEXIST;
}

static CZR_Path NameRecovered(const CZR_Path& folder) {
  namespace fs = std::filesystem;
  std::error_code error;
  const auto written = fs::last_write_time(FileIn(folder, kRecoveryIndex).GetPath().c_str(), error);
  CZR_Date date = CZR_Date::Now();
  if (!error) date.FromTimeT(std::chrono::system_clock::to_time_t(std::chrono::file_clock::to_sys(written)));
  const CZR_String name = ZR_FormatText("%04d_%02d_%02d_%02d_%02d_%02d", date.year, date.month, date.day, date.hour,
                                        date.minute, date.second);
  CZR_Path path = FileIn(GetAppFolders()[AppFolder::Recovery], name + ".vyrp5");
  for (int copy = 2; !Reserve(path); ++copy) path.ReplaceFilename(fmt::format("{}_{}.vyrp5", std::string(name), copy));
  return path;
}

// Gives the recovered project the time at which it was last worked on, which the user sees in the list of files.
static void TakeTime(const CZR_Path& path, const CZR_Path& folder) {
  std::error_code error;
  const auto written = std::filesystem::last_write_time(FileIn(folder, kRecoveryIndex).GetPath().c_str(), error);
  if (!error) std::filesystem::last_write_time(path.GetPath().c_str(), written, error);
}

CZR_Path ZR_GetRemainsOf(const CZR_Path& project) {
  return CZR_Path(project).ReplaceFilename(project.GetStem() + " remains");
}

void ZR_DropRebuilt(const CZR_Path& project) {
  if (project.FileExists() && !ZR_GetRemainsOf(project).FileExists()) project.MoveFileToTrash();
}

RecoveredDocuments CZR_VyrnAutosave::BuildRecoveredDocuments(const CZR_PathList& folders, const LeaveOut& leaveOut) {
  RecoveredDocuments recovered;
  const auto& save = ZR_DocumentHooks().saveProject;
  for (const CZR_Path& folder : folders) {
    CZR_VyrnDocument document;
    CZR_Path path;
    bool isDamaged = false, isSaved = false;
    try {
      path = NameRecovered(folder);
      ZR_BeginRecovery(folder);
      const bool isBuilt = save && RebuildDocument(document, folder, &isDamaged);
      if (isBuilt && leaveOut && leaveOut(document, folder)) isDamaged = true;
      isSaved = isBuilt && save(document, path);
      if (!isSaved) ZR_StopIfAsked();  // it fails, too, when the user has stopped it
    } catch (const WorkStopped&) {  // the user has stopped it, and finds this project and those after it as they were
      const Uninterrupted scope;
      ZR_EndRecovery(folder);
      path.DeleteFile();
      return recovered;
    }
    const Uninterrupted scope;
    ZR_EndRecovery(folder);
    if (!isSaved) {
      spdlog::warn("The document in {} cannot be recovered", std::string_view(folder.GetPath()));
      path.DeleteFile();
      continue;
    }
    TakeTime(path, folder);
    recovered.projects.push_back(path);
    if (isDamaged) {
      CZR_Path remains = folder;
      if (!remains.MoveFileTo(ZR_GetRemainsOf(path), false)) continue;  // nothing is lost: the folder stays here
      recovered.remains.push_back(remains);
    } else if (const CZR_Path former = ZR_GetRebuilt(folder); former != document.GetFilePath()) {
      // The document was opened from an earlier recovered project, which this one replaces. If the user has since saved
      // the document in that place, it is his own file, and stays.
      ZR_DropRebuilt(former);
    }
    ZR_DeleteUndoFolder(folder);
  }
  return recovered;
}
