#include "document/undo/VyrnAutosave.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <fstream>
#include <set>

#include "core/files/VyrnAppFolders.h"
#include "core/time/Date.h"
#include "document/Neighbours.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/undo/TreeItems.h"
#include "document/undo/UndoFolder.h"

static constexpr std::string_view kIndex = "autosave";
static constexpr int kActionsBetween = 16;
static constexpr std::pair<std::string_view, CZR_String CZR_VyrnProjectHelp::*> kNotes[] = {
    {"title", &CZR_VyrnProjectHelp::title},
    {"author", &CZR_VyrnProjectHelp::author},
    {"email", &CZR_VyrnProjectHelp::email},
    {"website", &CZR_VyrnProjectHelp::website},
    {"notes", &CZR_VyrnProjectHelp::notes}};

static CZR_Path FileIn(const CZR_Path& folder, std::string_view name) { return CZR_Path().SetInFolder(name, folder); }

bool CZR_VyrnAutosave::Save() {
  const std::unique_ptr<PageCodec> codec = ZR_Neighbours().codec ? ZR_Neighbours().codec(m_document) : nullptr;
  if (!codec || !ZR_MakeUndoFolder(m_folder)) return false;
  const std::int64_t previous = m_generation++;
  std::unordered_map<std::int64_t, SavedPage> pages;
  bool written = true;
  for (const auto& page : m_document.GetPages()) {
    SavedPage& saved = pages[page->GetNumber()] = m_pages[page->GetNumber()];
    written = written && SavePage(*page, *codec, saved);
  }
  if (!written || !WriteIndex(pages)) {
    m_generation = previous;
    spdlog::error("The document cannot be saved for recovery in {}", std::string_view(m_folder.GetPath()));
    return false;
  }
  m_pages = std::move(pages);
  m_mat = m_document.GetMat();
  m_actions = 0;
  DeleteOldFiles();
  return true;
}

bool CZR_VyrnAutosave::SavedPage::IsUpToDate(const CZR_VyrnPage& page) const {
  return stamp == page.GetRoot().GetChangeStamp() && guides == page.GetSnapGuides().CopyGuides();
}

bool CZR_VyrnAutosave::HasOtherGuides() const {
  return std::ranges::any_of(m_document.GetPages(), [this](const auto& page) {
    const auto saved = m_pages.find(page->GetNumber());
    return saved != m_pages.end() && saved->second.guides != page->GetSnapGuides().CopyGuides();
  });
}

bool CZR_VyrnAutosave::SavePage(const CZR_VyrnPage& page, PageCodec& codec, SavedPage& saved) const {
  if (!saved.file.empty() && saved.IsUpToDate(page)) return true;
  saved = {page.GetRoot().GetChangeStamp(), page.GetSnapGuides().CopyGuides(),
           fmt::format("page_{}_{}", page.GetNumber(), m_generation)};
  CZR_XmlWriter writer;
  if (!writer.Open(FileIn(m_folder, saved.file))) return false;
  codec.WritePage(page, writer);
  return writer.Close();
}

bool CZR_VyrnAutosave::WriteIndex(const std::unordered_map<std::int64_t, SavedPage>& pages) const {
  CZR_XmlWriter writer;
  if (!writer.Open(FileIn(m_folder, kIndex))) return false;
  writer.WriteText("<vyrn_auto").WriteAttribute("name", m_document.GetName());
  writer.WriteAttribute("generation", m_generation);
  for (const auto& [key, note] : kNotes) writer.WriteAttribute(key, m_document.projectHelp.*note);
  ZR_WriteMat(writer, "mat", m_document.GetMat());
  writer.WriteText(">\n");
  for (const auto& page : m_document.GetPages()) {
    writer.WriteText("<page").WriteAttribute("pg", page->GetNumber());
    writer.WriteAttribute("f", pages.at(page->GetNumber()).file);
    if (page.get() == m_document.GetCurrentPage()) writer.WriteAttribute("current", true);
    writer.WriteText("/>\n");
  }
  writer.WriteText("</vyrn_auto>");
  return writer.Close();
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
  if (m_generation == 0 || !(m_mat == m_document.GetMat()) || HasOtherGuides()) return false;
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
  for (const CZR_Path& process : ZR_GetUndoRoot().GetChildPaths()) {
    if (ZR_IsUndoFolderInUse(process)) continue;
    for (const CZR_Path& folder : process.GetChildPaths()) {
      if (FileIn(folder, kIndex).FileExists()) {
        found.push_back(folder);
      } else {
        ZR_DeleteUndoFolder(folder);  // and that of the process, when only its lock is left
      }
    }
  }
  ZR_SortByFileName(found);
  return found;
}

// Steps that take each other back are left out. A last line that is not whole was never written to its end.
std::vector<std::string> CZR_VyrnAutosave::ReadJournal(const CZR_Path& file) {
  std::vector<std::string> steps;
  std::ifstream journal(file.GetPath());
  for (std::string line; std::getline(journal, line) && !journal.eof();) {
    const std::string action = line.substr(line.find(' ') + 1);
    const std::string before = steps.empty() ? "" : steps.back();
    const bool takesBack = line.starts_with("undone") ? before == "done " + action || before == "redone " + action
                                                      : line.starts_with("redone") && before == "undone " + action;
    if (takesBack) {
      steps.pop_back();
    } else {
      steps.push_back(line);
    }
  }
  return steps;
}

static std::unique_ptr<CZR_VyrnPage> ReadPage(CZR_VyrnDocument& document, std::int64_t number, const CZR_Path& file,
                                              PageCodec& codec) {
  CZR_XmlReader reader;
  if (!reader.ParseFile(file)) return nullptr;
  return ZR_ReadPage(document, number, reader.GetRootElement(), codec);
}

bool CZR_VyrnAutosave::RebuildDocument(CZR_VyrnDocument& document, const CZR_Path& folder) {
  CZR_XmlReader reader;
  const std::unique_ptr<PageCodec> codec = ZR_Neighbours().codec ? ZR_Neighbours().codec(document) : nullptr;
  if (!codec || !reader.ParseFile(FileIn(folder, kIndex))) return false;
  document.InitDefaults();
  std::int64_t current = -1;
  CZR_String generation;
  for (const CZR_XmlElement& index : reader.GetRootElement().GetChildren()) {
    document.SetName(index.GetAttribute("name").GetText());
    generation = index.GetAttribute("generation").GetText();
    for (const auto& [key, note] : kNotes) document.projectHelp.*note = CZR_String(index.GetAttribute(key).GetText());
    ZR_ReadMat(index.GetAttribute("mat"), document);
    for (const CZR_XmlElement& element : index.GetChildren()) {
      const std::int64_t number = element.GetAttribute("pg").GetLong();
      const CZR_Path file = FileIn(folder, CZR_Path(element.GetAttribute("f").GetText()).GetFilename());
      if (element.GetAttribute("current").GetBool()) current = number;
      if (auto page = ReadPage(document, number, file, *codec)) {
        document.AddPage(std::move(page));
      } else {
        spdlog::warn("The page {} is damaged, and left out", std::string_view(file.GetPath()));
      }
    }
  }
  document.SetCurrentPage(document.FindPageByNumber(current));
  for (const std::string& step : ReadJournal(FileIn(folder, "journal_" + generation))) {
    const CZR_Path file = FileIn(folder, "action_" + step.substr(step.find(' ') + 1));
    const UndoDirection direction = step.starts_with("undone") ? UndoDirection::Undo : UndoDirection::Redo;
    if (!CZR_UndoAction_Vyrn::ReplayFile(document, file, direction)) break;  // what follows builds on it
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
  const auto written = fs::last_write_time(FileIn(folder, kIndex).GetPath().c_str(), error);
  CZR_Date date = CZR_Date::Now();
  if (!error) date.FromTimeT(std::chrono::system_clock::to_time_t(std::chrono::file_clock::to_sys(written)));
  const CZR_String name = ZR_FormatText("%04d_%02d_%02d_%02d_%02d_%02d", date.year, date.month, date.day, date.hour,
                                        date.minute, date.second);
  CZR_Path path = FileIn(GetAppFolders()[AppFolder::Recovery], name + ".vyrp5");
  for (int copy = 2; !Reserve(path); ++copy) path.ReplaceFilename(fmt::format("{}_{}.vyrp5", std::string(name), copy));
  return path;
}

CZR_PathList CZR_VyrnAutosave::BuildRecoveredDocuments(const CZR_PathList& folders) {
  CZR_PathList projects;
  const auto& save = ZR_Neighbours().saveProject;
  for (const CZR_Path& folder : folders) {
    CZR_VyrnDocument document;
    const CZR_Path path = NameRecovered(folder);
    if (!save || !RebuildDocument(document, folder) || !save(document, path)) {
      spdlog::warn("The document in {} cannot be recovered", std::string_view(folder.GetPath()));
      path.DeleteFile();
      continue;
    }
    projects.push_back(path);
    ZR_DeleteUndoFolder(folder);
  }
  return projects;
}
