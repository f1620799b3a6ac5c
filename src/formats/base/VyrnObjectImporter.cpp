#include "formats/base/VyrnObjectImporter.h"

#include <unordered_map>

#include "core/Expects.h"
#include "core/MessageBox.h"
#include "core/text/Ascii.h"
#include "core/text/Lengths.h"
#include "core/threads/Job.h"
#include "core/threads/MainQueue.h"
#include "document/objects/VyrnObject.h"
#include "document/style/VyrnStrokeManager.h"
#include "geometry/Lines.h"

namespace Text {
constexpr TextId kImportedInPart{11001};
constexpr TextId kTextsLeftOut{11002};
constexpr TextId kOthersLeftOut{11003};
constexpr TextId kPicturesMissing{11004};
constexpr TextId kLayersLeftOut{11007};
constexpr TextId kAssumedSize{11009};
constexpr TextId kSheetLeftOut{11014};
constexpr TextId kHowToOutline{11015};
constexpr TextId kUnseenLeftOut{11016};
}  // namespace Text

// Joins the items with commas. A message has room for eight of them.
template <class Items>
static CZR_String Enumerate(const Items& items) {
  constexpr int kMost = 8;
  CZR_String text;
  for (int count = 0; const auto& item : items) {
    if (++count > kMost + 1) break;
    text += (text.empty() ? "" : ", ") + (count > kMost ? CZR_String("…") : CZR_String(item));
  }
  return text;
}

CZR_String ZR_ListFaults(const CZR_Path& file, const ImportReport& report) {
  CZR_String details;
  if (report.problem != TextId{}) details += "\n" + CZR_String(report.problem);
  const auto add = [&details](TextId text, const auto& what) {
    details += "\n" + ZR_FormatText(CZR_String(text), what);
  };
  if (report.texts > 0) add(Text::kTextsLeftOut, report.texts);
  const CZR_String ending = ZR_Lower(file.GetExtension());
  if (report.texts > 0 && (ending == "pdf" || ending == "ai" || ending == "eps"))
    details += " " + CZR_String(Text::kHowToOutline);
  if (report.pictures > 0) add(Text::kPicturesMissing, report.pictures);
  if (!report.hiddenLayers.empty()) add(Text::kLayersLeftOut, Enumerate(report.hiddenLayers));
  if (report.hadSheet) details += "\n" + CZR_String(Text::kSheetLeftOut);
  const CZR_String kinds = Enumerate(report.kinds);
  if (report.others > 0)
    add(Text::kOthersLeftOut,
        kinds.empty() ? std::to_string(report.others) : ZR_FormatText("%d (%s)", report.others, kinds));
  return details;
}

CZR_String ZR_DescribeImport(const CZR_Path& file, const ImportReport& report) {
  ImportReport faults = report;
  faults.hadSheet = false;  // a sheet that was left out is no fault by itself: see ZR_NoteImport
  const CZR_String details = ZR_ListFaults(file, faults);
  if (details.empty()) return {};
  return ZR_FormatText(CZR_String(Text::kImportedInPart), file.GetFilename()) + details;
}

static CZR_String SayAssumedSize(double dpi, Point inches, Unit unit) {
  constexpr double kBrowsers = 96, kPoints = 72;
  const double other = dpi == kPoints ? kBrowsers : kPoints;
  const auto describe = [&](double factor) { return ZR_SaySize(inches.x * factor, inches.y * factor, unit); };
  return ZR_FormatText(CZR_String(Text::kAssumedSize), describe(1), dpi, describe(dpi / other), other);
}

CZR_String ZR_NoteImport(const ImportReport& report, Point inches, Unit unit) {
  CZR_String note;
  const auto add = [&note](const CZR_String& text) { note += (note.empty() ? "" : " · ") + text; };
  if (report.assumedDpi) add(SayAssumedSize(*report.assumedDpi, inches, unit));
  if (report.hadSheet) add(CZR_String(Text::kSheetLeftOut));
  if (report.hadUnseen) add(CZR_String(Text::kUnseenLeftOut));
  return note;
}

static std::weak_ptr<std::vector<CZR_String>> s_gathered;  // what was told within ZR_TellTogether; else expired

void ZR_TellTogether(const std::function<void()>& work) {
  if (!s_gathered.expired()) return work();
  const auto notes = std::make_shared<std::vector<CZR_String>>();
  s_gathered = notes;
  work();
  s_gathered.reset();
  ZR_TellImports(*notes);
}

// Makes one message of all notes. The first line of a note names a file, the others give the reason. Files with the
// same reason are listed together above it. After eight reasons, only the files are named.
static CZR_String JoinNotes(std::span<const CZR_String> notes) {
  constexpr std::size_t kReasons = 8, kNames = 32;
  struct Group {
    CZR_String reason, names;
  };
  std::vector<Group> groups;
  std::size_t count = 0;
  for (const CZR_String& note : notes) {
    if (note.empty() || ++count > kNames) continue;
    const std::size_t end = std::min(note.find('\n'), note.size());
    auto group = std::ranges::find(groups, note.substr(end), &Group::reason);
    // The files of all further reasons are in one group, without any.
    if (group == groups.end() && groups.size() >= kReasons) group = std::ranges::find(groups, "", &Group::reason);
    if (group == groups.end()) group = groups.insert(group, {groups.size() < kReasons ? note.substr(end) : "", {}});
    group->names += (group->names.empty() ? "" : "\n") + note.substr(0, end);
  }
  CZR_String text;
  for (const Group& group : groups) text += (text.empty() ? "" : "\n\n") + group.names + group.reason;
  return count > kNames ? text + "\n\n…" : text;
}

void ZR_TellImports(std::span<const CZR_String> notes) {
  if (const auto gathered = s_gathered.lock()) {
    gathered->insert(gathered->end(), notes.begin(), notes.end());
    return;
  }
  const CZR_String text = JoinNotes(notes);
  if (!text.empty()) CZR_MessageBox{ZR_MB_OK | ZR_MB_ICONWARNING, CZR_String(Text::kProduct), text}.Show();
}

void ZR_TellImport(TextId text, const CZR_String& name) {
  ZR_TellImports(std::array<CZR_String, 1>{ZR_FormatText(CZR_String(text), name)});
}

ObjectPtr CZR_VyrnObjectImporter::ImportPage(const CZR_Path& path, long page, ImportFlags flags) {
  return page == 0 ? Import(path, flags) : nullptr;
}

bool CZR_VyrnObjectImporter::IsCancelled() const { return m_progress && m_progress->IsCancelled(); }

// Adds the inner object's paths to the outer one, where they are seen now. The outer one's matrix will act on them,
// too.
static void TakePaths(CZR_VyrnObject& outer, const CZR_VyrnObject& inner) {
  CZR_VyrnPathList seen;
  seen.AddPathCopies(inner.GetPathList(), PathCopy::ResetOriginals);
  const CZR_Matrix matrix = outer.GetAccumulatedMatrix();
  seen.TransformOriginals(matrix.GetInverse());
  seen.TransformFromOriginals(matrix);
  seen.MovePathsTo(outer.GetPathList());
}

namespace {

struct Nested {
  CZR_VyrnObject *outer, *inner;
};

// Finds the members that lie in others, by their order in the group. The outer ones lie in no other themselves. Where
// several hold a member, it belongs to the first of them in the group.
std::map<std::size_t, Nested> FindNested(const CZR_VyrnObject& group) {
  struct Member {
    CZR_VyrnObject* object;
    CZR_DoubleRect box;
    std::size_t order;
  };
  std::vector<Member> members;
  for (const ObjectPtr& child : group.GetChildren()) {
    const bool takesPart = child->GetKind() != ObjectKind::Image && !child->IsGroup();
    if (takesPart && ZR_IsFinite(child->GetBounds()))
      members.push_back({child.get(), child->GetBounds(), members.size()});
  }
  // From left to right, so that a member comes after all that hold it.
  std::ranges::sort(members, {}, [](const Member& member) {
    return std::tuple(member.box.left, -member.box.right, member.box.top, -member.box.bottom, member.order);
  });
  std::vector<const Member*> outermost;  // that reach as far to the right as the present member begins
  std::map<std::size_t, Nested> nested;
  for (const Member& member : members) {
    std::erase_if(outermost, [&](const Member* outer) { return outer->box.right < member.box.left; });
    const Member* holder = nullptr;
    for (const Member* outer : outermost) {
      if (outer->box.Contains(member.box) && (!holder || outer->order < holder->order)) holder = outer;
    }
    if (holder) {
      nested[member.order] = {holder->object, member.object};
    } else {
      outermost.push_back(&member);
    }
  }
  return nested;
}

}  // namespace

void CZR_VyrnObjectImporter::MergeNestedShapes(CZR_VyrnObject& group) {
  std::vector<CZR_VyrnObject*> merged;
  for (const auto& [order, pair] : FindNested(group)) {
    TakePaths(*pair.outer, *pair.inner);
    merged.push_back(pair.inner);
  }
  group.RemoveChildren(merged, Leaving::WithOwnMatrix);
}

ObjectPtr CZR_VyrnObjectImporter::TakeFill(CZR_VyrnObject& shape) {
  if (shape.GetOwn(Attributes::FillType) == FillType::None) return nullptr;
  ObjectPtr fill = shape.Duplicate(DuplicateFlags::Geometry);
  fill->SetOwn(Attributes::DashPattern, nullptr);
  fill->SetOwn(Attributes::StrokeType, StrokeType::None);
  fill->SetOwn(Attributes::CutDrawType, CutDrawType::PrintCutPrint);
  shape.SetOwn(Attributes::FillType, FillType::None);
  shape.SetOwn(Attributes::Gradient, nullptr);
  return fill;
}

static void ShareDashPatterns(CZR_VyrnObject& object) {
  std::unordered_map<DashPtr, DashPtr> shared;
  object.Walk([&shared](CZR_VyrnObject& each) {
    const DashPtr own = each.GetOwn(Attributes::DashPattern);
    if (!own) return;
    DashPtr& known = shared[own];
    if (!known) known = ZR_GetStrokeManager().Share(*own);
    // A project restores only custom and built-in patterns, so any other becomes a custom one.
    if (!known) known = ZR_GetStrokeManager().Share(CZR_VyrnStrokePattern(own->GetAllLengths(), true));
    each.SetOwn(Attributes::DashPattern, known);
  });
}

void CZR_VyrnObjectImporter::TakeIn(CZR_VyrnObject& object, const CZR_Path& file, const ImportReport& report) {
  ZR_EXPECTS(ZR_IsMainThread());
  if (object.IsContainer()) object.SetLibrary(file.GetFilename());
  if (report.statesWidths) object.SetScalesStroke(true);
  ShareDashPatterns(object);
}
