// The files of actions: their items, and what was selected before and after.
#include <spdlog/spdlog.h>

#include <algorithm>
#include <exception>
#include <filesystem>
#include <ranges>

#include "core/threads/Job.h"
#include "core/threads/Stopping.h"
#include "core/xml/XmlStream.h"
#include "document/DocumentHooks.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/TransformItem.h"
#include "document/undo/TreeItems.h"
#include "document/undo/UndoAction_Vyrn.h"
#include "document/undo/Uninterrupted.h"

namespace Text {
constexpr TextId kReadingStep{10559};
}  // namespace Text

namespace {

constexpr std::string_view NameOfSelected(UndoDirection direction) {
  return direction == UndoDirection::Undo ? "select0" : "select1";
}

// One side of a step as its file has it, before or after the edit. It is read whole before anything is applied.
struct Step {
  std::vector<std::unique_ptr<CZR_UndoActionItem_Vyrn>> items{};
  CZR_XmlElement selected{};  // in the file, as are some values of the items
};

// Gives false when the file is damaged.
bool ReadStep(XmlStream& file, CZR_VyrnDocument& document, UndoDirection direction, Step& step) {
  const std::unique_ptr<PageCodec> codec = ZR_DocumentHooks().codec ? ZR_DocumentHooks().codec(document) : nullptr;
  if (!codec) return false;
  const std::string_view selected = NameOfSelected(direction);
  try {
    for (const CZR_XmlElement body : file.GetRootElement().GetChildren()) {
      for (const CZR_XmlElement element : body.GetChildren()) {
        if (element.GetName() == selected) step.selected = element;
        if (element.GetName() != "item") continue;
        const int kind = static_cast<int>(element.GetAttribute("t").GetLong());
        step.items.push_back(CZR_UndoActionItemFactory(kind, document));
        if (!step.items.back() || !step.items.back()->ReadXml(element, *codec, direction)) return false;
      }
    }
    file.ReadToEnd();
  } catch (const XmlIsDamaged&) {
    return false;
  }
  return bool(step.selected);
}

void Apply(std::vector<std::unique_ptr<CZR_UndoActionItem_Vyrn>>& items, CZR_VyrnDocument& document,
           UndoDirection direction) {
  // Items that were recorded later hold a later state. So undo applies them backwards, and the earliest state remains.
  std::ranges::stable_partition(items, &CZR_UndoActionItem_Vyrn::IsStructure);
  const auto others = std::ranges::find_if_not(items, &CZR_UndoActionItem_Vyrn::IsStructure);
  if (direction == UndoDirection::Undo) std::reverse(others, items.end());
  StaleResults stale;
  for (const auto& item : items) {
    item->Apply(document);
    stale.Add(item->GetStaleResults());
  }
  stale.Build(document);
}

// Reads behind a window, which `shown` gives while it is there. After Cancel it throws WorkStopped.
bool ReadBehindWindow(const std::function<bool()>& read, CZR_VyrnProgress*& shown) {
  std::exception_ptr thrown;
  const JobEnd end = ZR_RunJob(CZR_String(Text::kReadingStep), [&](CZR_VyrnProgress& progress) {
    shown = &progress;
    try {
      return read();
    } catch (...) {  // WorkStopped, or there was too little memory
      thrown = std::current_exception();
      return false;
    }
  });
  shown = nullptr;
  if (thrown) std::rethrow_exception(thrown);
  return end == JobEnd::Done;
}

}  // namespace

CZR_UndoAction_Vyrn::Selected CZR_UndoAction_Vyrn::GetSelected(const CZR_VyrnDocument& document) {
  const CZR_VyrnPage* const page = document.GetCurrentPage();
  if (!page) return {};
  Selected selected{page->GetNumber(), page->GetSelection().GetSerials()};
  if (page->GetSelection().textEditActive) selected.typingAt = document.insertionPoint;
  return selected;
}

// Ids that follow each other, up or down, are written as "first-last".
void CZR_UndoAction_Vyrn::WriteSelected(CZR_XmlWriter& writer, std::string_view name, const Selected& selected) {
  writer.WriteText("<").WriteText(name).WriteAttribute("pg", selected.page);
  if (selected.typingAt) ZR_WritePivot(writer, "typing", selected.typingAt);
  writer.WriteText(">");
  const std::vector<std::int64_t>& ids = selected.ids;
  for (std::size_t i = 0; i < ids.size(); ++i) {
    const std::size_t first = i;
    const std::int64_t step = i + 1 < ids.size() && ids[i + 1] < ids[i] ? -1 : 1;
    while (i + 1 < ids.size() && ids[i + 1] == ids[i] + step) ++i;
    writer.WriteText(first > 0 ? " " : "").WriteValue(ids[first]);
    if (i > first) writer.WriteText("-").WriteValue(ids[i]);
  }
  writer.WriteText("</").WriteText(name).WriteText(">\n");
}

// Reads what WriteSelected has written.
void CZR_UndoAction_Vyrn::Select(CZR_VyrnDocument& document, const CZR_XmlElement& selected) {
  CZR_VyrnPage* const page = document.FindPageByNumber(selected.GetAttribute("pg").GetLong(-1));
  if (!page) return;
  std::vector<CZR_VyrnObject*> objects;
  const CZR_String text = selected.GetText();
  for (const auto part : std::views::split(std::string_view(text), ' ')) {
    const std::string_view run(part.begin(), part.end());
    const auto dash = run.find('-');
    const long first = ZR_StringToLong(run.substr(0, dash));
    const long last = dash == run.npos ? first : ZR_StringToLong(run.substr(dash + 1));
    const long step = last < first ? -1 : 1;
    for (long id = first;; id += step) {
      CZR_VyrnObject* const object = page->FindObjectBySerial(id);
      if (!object) break;  // the file is damaged: there is no such run of objects
      if (!object->IsRoot()) objects.push_back(object);
      if (id == last) break;
    }
  }
  Select(*page, objects, ZR_ReadPivot(selected.GetAttribute("typing")));
}

void CZR_UndoAction_Vyrn::Select(CZR_VyrnDocument& document, const Selected& selected) {
  CZR_VyrnPage* const page = document.FindPageByNumber(selected.page);
  if (!page) return;
  std::vector<CZR_VyrnObject*> objects;
  objects.reserve(selected.ids.size());
  for (const std::int64_t id : selected.ids) objects.push_back(page->FindObjectBySerial(id));
  std::erase(objects, nullptr);
  Select(*page, objects, selected.typingAt);
}

void CZR_UndoAction_Vyrn::Select(CZR_VyrnPage& page, Objects objects, std::optional<Point> typingAt) {
  page.GetDocument().SetCurrentPage(&page);
  page.GetSelection().Clear();
  page.GetSelection().Add(objects);
  if (typingAt) page.GetDocument().insertionPoint = *typingAt;
}

void CZR_UndoAction_Vyrn::Write(CZR_XmlWriter& writer) {
  writer.WriteText("<vyrn_undo>\n");
  WriteSelected(writer, "select0", m_selected);
  m_selectedAfter = GetSelected(m_document);
  WriteSelected(writer, "select1", m_selectedAfter);
  for (const auto& item : m_items) item->WriteXml(writer, *m_codec);
  writer.WriteText("</vyrn_undo>");
}

void CZR_UndoAction_Vyrn::WriteText() {
  struct Writer : CZR_XmlWriterMemory {
    std::string TakeText() { return std::move(m_text); }  // a copy may be too much
  } writer;
  writer.Open();
  Write(writer);
  writer.Close();
  m_text = writer.TakeText();
}

void CZR_UndoAction_Vyrn::DropItems() {
  m_items.clear();
  m_pageItems.clear();
  m_pages = nullptr;
  m_codec.reset();
}

// Writes the items straight into the file: their text may be larger than the document.
bool CZR_UndoAction_Vyrn::Store(const CZR_Path& file) {
  if (!m_codec) {
    ForgetObjects();
    return false;
  }
  CZR_XmlWriter writer;
  if (writer.Open(file, {.bFlush = false})) Write(writer);
  const bool isStored(writer.Close());
  if (isStored) {
    m_file = file;
  } else {
    WriteText();
  }
  KeepObjects();
  DropItems();
  return isStored;
}

bool CZR_UndoAction_Vyrn::RollBack() {
  const Uninterrupted scope;
  if (m_codec) WriteText();
  DropItems();
  return ReplayText(UndoDirection::Undo);
}

bool CZR_UndoAction_Vyrn::ReplayText(UndoDirection direction) {
  XmlStream text(m_text);
  Step step;
  if (!ReadStep(text, m_document, direction, step)) return false;
  const Uninterrupted scope;
  Apply(step.items, m_document, direction);
  Select(m_document, step.selected);
  return true;
}

bool CZR_UndoAction_Vyrn::ReplayFile(CZR_VyrnDocument& document, const CZR_Path& path, UndoDirection direction) {
  constexpr std::uintmax_t kLarge = 8 << 20;  // bytes; some tenths of a second
  std::error_code error;
  const bool isLarge = std::filesystem::file_size(path.GetPath().c_str(), error) > kLarge && !error;
  CZR_VyrnProgress* progress = nullptr;  // while a window shows how far the file is read
  XmlStream file(path, [&progress](std::uintmax_t done, std::uintmax_t of) {
    if (!progress) return ZR_StopIfAsked();
    if (progress->IsCancelled()) throw WorkStopped();
    progress->SetProgress(long(done), long(of));
  });
  Step step;
  const auto read = [&] { return ReadStep(file, document, direction, step); };
  const bool needsWindow = isLarge && !ZR_IsJobRunning();  // a job has one already
  const bool isSound = needsWindow ? ReadBehindWindow(read, progress) : read();
  if (!isSound) {
    spdlog::warn("The undo file {} is missing or damaged, and passed over", std::string_view(path.GetPath()));
    return false;
  }
  const Uninterrupted scope;
  Apply(step.items, document, direction);
  Select(document, step.selected);
  return true;
}
