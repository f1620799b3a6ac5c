#include "formats/svg/VyrnObjectImporterSvg.h"

#include "document/VyrnPage.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "formats/svg/SvgBuilder.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"

using namespace zrsvgparser;

namespace {

// Pixels an inch, where another program says that it wrote the file, and that program's are known.
std::optional<double> FindMakersDpi(const CZR_SvgParser& tree) {
  constexpr double kBefore092 = 90, kSince = 96, kIllustrator = 72;
  const std::string_view heading = tree.GetHeading();
  Scanner version(tree.GetRoot() ? tree.GetRoot()->Get("inkscape:version") : "");  // "0.48.4 r9939"
  if (const std::optional<double> number = version.Number()) return *number < 0.92 ? kBefore092 : kSince;
  if (heading.find("Created with Inkscape") != heading.npos) return kSince;
  if (heading.find("Created with Sodipodi") != heading.npos) return kBefore092;
  return heading.find("Adobe Illustrator") != heading.npos ? std::optional(kIllustrator) : std::nullopt;
}

// The resolution of a file that this program wrote, and that no other has saved since.
std::optional<double> FindOwnDpi(const CZR_SvgParser& tree) {
  if (!tree.GetRoot() || FindMakersDpi(tree)) return {};
  const std::optional<double> dpi = Scanner(tree.GetRoot()->Get("vyrn:dpi")).Number();
  return dpi >= 1 && dpi <= 100'000 ? dpi : std::nullopt;
}

// Whether something in it is placed or measured in millimetres or the like.
bool HasRealLengths(const CZR_SvgParser& tree) {
  constexpr std::string_view kPlaces[] = {"x",  "y",  "width", "height", "cx", "cy", "r",
                                          "rx", "ry", "x1",    "y1",     "x2", "y2"};
  return std::ranges::any_of(tree.GetNodes(), [&](const SvgNode& node) {
    return node.parent && SvgIsDrawn(node.kind) && std::ranges::any_of(node.attributes, [&](const SvgAttribute& each) {
             return std::ranges::count(kPlaces, each.name) > 0 &&
                    Scanner(each.value).Length().value_or(SvgLength{}).IsReal();
           });
  });
}

bool StatesSide(const CZR_SvgParser& tree, std::string_view side) {
  const std::optional<SvgLength> length = Scanner(tree.GetRoot()->Get(side)).Length();
  return length && !length->IsPercent() && length->value > 0;
}

// Whether the file says how large the drawing is. A view box alone and sides in pixels say nothing of inches.
bool StatesSize(const CZR_SvgParser& tree) {
  const auto isReal = [&tree](std::string_view side) {
    return StatesSide(tree, side) && Scanner(tree.GetRoot()->Get(side)).Length()->IsReal();
  };
  const bool isFitted = SvgParseViewBox(tree.GetRoot()->Get("viewBox")) && (isReal("width") || isReal("height"));
  return isFitted || FindMakersDpi(tree) || FindOwnDpi(tree) || HasRealLengths(tree);
}

bool StatesFrame(const CZR_SvgParser& tree) {
  return SvgParseViewBox(tree.GetRoot()->Get("viewBox")) || (StatesSide(tree, "width") && StatesSide(tree, "height"));
}

// How many pixels make an inch. The setting only counts if the file has no millimetres or the like, which must fit the
// pixels, and if its maker is unknown.
SvgBuilder::Scale FindScale(const CZR_SvgParser& tree, ImportFlags flags, double setting) {
  constexpr double kStandard = 96;
  if (const std::optional<double> own = FindOwnDpi(tree)) return {*own, *own};
  const std::optional<double> makers = FindMakersDpi(tree);
  const double userUnits = makers.value_or(kStandard);
  if (HasAny(flags, ImportFlags::Dpi72)) return {72, userUnits};
  if (HasAny(flags, ImportFlags::Dpi96)) return {96, userUnits};
  return {makers || HasRealLengths(tree) ? userUnits : setting, userUnits};
}

// Whether an object has no paint. One whose name says what the cutter does with it counts as seen.
bool IsUnseen(const CZR_VyrnObject& object) {
  const bool isFilled = object.GetOwn(Attributes::FillType) != FillType::None &&
                        object.GetOwn(Attributes::FillAlpha) > 0 && SvgHasArea(object.GetPathList());
  return object.GetKind() != ObjectKind::Image && !isFilled &&
         object.GetOwn(Attributes::StrokeType) == StrokeType::None && !object.GetOwn(Attributes::DashPattern) &&
         object.GetOwn(Attributes::CutDrawType) == CutDrawType::Cut;
}

// The members of a group without the frontmost one, if that clips the others.
std::span<const ObjectPtr> GetClipped(const CZR_VyrnObject& group) {
  const std::span<const ObjectPtr> all = group.GetChildren();
  return group.GetOwn(Attributes::ClipMode) == ClipMode::None ? all : all.first(all.size() - 1);
}

bool ShowsAny(const CZR_VyrnObject& object) {
  if (!object.IsGroup()) return !IsUnseen(object);
  return std::ranges::any_of(GetClipped(object), [](const ObjectPtr& each) { return ShowsAny(*each); });
}

// Drops the objects that pass the test, and the groups that held nothing else.
template <class Test>
void Drop(CZR_VyrnObject& group, Test test) {
  std::vector<CZR_VyrnObject*> dropped;
  const std::span<const ObjectPtr> clipped = GetClipped(group);
  for (const ObjectPtr& member : clipped) {
    const bool wasEmpty = member->GetChildren().empty();
    if (member->IsGroup()) Drop(*member, test);
    const bool isEmptied = !wasEmpty && member->GetChildren().empty();
    if (member->IsGroup() ? isEmptied : test(*member)) dropped.push_back(member.get());
  }
  if (dropped.empty()) return;
  if (dropped.size() == clipped.size() && clipped.size() < group.GetChildren().size())
    dropped.push_back(group.GetChildren().back().get());  // the shape that clips the members
  group.RemoveChildren(dropped, Leaving::WithOwnMatrix);
}

// Drops what lies beside the drawing's frame, which no viewer shows. It stays when the mat has room for all, as some of
// it may be meant, and when there is nothing else.
long DropOutside(CZR_VyrnObject& root, const CZR_DoubleRect& frame, Point room) {
  const CZR_DoubleRect all = root.GetBounds();
  if (all.Width() <= room.x * kUnitsPerInch && all.Height() <= room.y * kUnitsPerInch) return 0;
  long inside = 0, outside = 0;
  const auto isOutside = [&](const CZR_VyrnObject& object) {
    const CZR_DoubleRect box = object.GetBounds();
    return box.right < frame.left || box.left > frame.right || box.bottom < frame.top || box.top > frame.bottom;
  };
  root.Walk([&](const CZR_VyrnObject& object) {
    if (object.IsGroup()) return;
    long& count = isOutside(object) ? outside : inside;
    ++count;
  });
  if (inside == 0 || outside == 0) return 0;
  Drop(root, isOutside);
  return outside;
}

}  // namespace

ObjectPtr CZR_VyrnObjectImporterSvg::Import(const CZR_Path& path, ImportFlags flags) {
  const std::optional<Bytes> bytes = path.ReadWholeFile();
  if (!bytes) return nullptr;
  const CZR_Path folder = path.GetFolder();
  ObjectPtr root = BuildObjects(ZR_AsText(*bytes), folder.IsEmpty() ? CZR_Path(".") : folder, flags);
  if (!root) return nullptr;
  root->SetName(path.GetFilename());
  return root;
}

ObjectPtr CZR_VyrnObjectImporterSvg::ImportData(std::string_view text, ImportFlags flags) {
  return BuildObjects(text, {}, flags);
}

ObjectPtr CZR_VyrnObjectImporterSvg::BuildObjects(std::string_view text, const CZR_Path& folder, ImportFlags flags) {
  using enum CZR_SvgParser::Result;
  m_report = {};
  m_frame.reset();
  CZR_SvgParser tree;
  const CZR_SvgParser::Result result = tree.ParseMemory(text, [this] { return IsCancelled(); });
  if (result != Whole) m_report.problem = result == TooLarge ? Text::kTooComplex : Text::kFileDamaged;
  if (result == TooLarge || result == Cancelled) return nullptr;

  SvgBuilder builder(tree, *this, folder, flags);
  auto root = std::make_unique<CZR_VyrnObjectGroupFolder>();
  root->AddChildren(builder.Build(FindScale(tree, flags, m_dpi)));
  const bool isOurs = FindOwnDpi(tree).has_value();
  const auto isLeftOut = [this](const CZR_VyrnObject& object) {
    const bool isUnseen = IsUnseen(object);
    m_report.hadUnseen |= isUnseen;
    return isUnseen;
  };
  // Our own files may have unseen shapes on purpose. Where a drawing has nothing else, they are meant to be cut.
  if (!isOurs && ShowsAny(*root)) Drop(*root, isLeftOut);
  if (root->GetChildren().empty()) {
    if (m_report.problem == TextId{}) m_report.problem = Text::kNothingToImport;
    return nullptr;
  }
  if (!isOurs && StatesFrame(tree)) m_report.AddBesideFrame(DropOutside(*root, builder.GetFrame(), m_place.room));
  root->SetName(CZR_String(tree.GetRoot()->Get("id")));

  const CZR_DoubleRect drawing = root->GetBounds(), marks = builder.GetMarksBox().value_or(drawing);
  if (!StatesSize(tree)) m_report.assumedDpi = FindScale(tree, flags, m_dpi).pixels;
  // The room between the drawing and its registration marks, in inches.
  if (builder.GetMarksBox() && !HasAny(flags, ImportFlags::DropMarks)) {
    m_frame = {(drawing.left - marks.left) / kUnitsPerInch, (drawing.top - marks.top) / kUnitsPerInch,
               (marks.right - drawing.right) / kUnitsPerInch, (marks.bottom - drawing.bottom) / kUnitsPerInch};
  }
  const Point corner{std::min(drawing.left, marks.left), std::min(drawing.top, marks.top)};
  if (!HasAny(flags, ImportFlags::KeepPlace) && corner != Point{}) {
    root->Transform(CZR_Matrix::Translation(-corner.x, -corner.y), TransformFlags::Store);
  }
  return root;
}

void CZR_VyrnObjectImporterSvg::AdjustPage(CZR_VyrnPage& page) const {
  PageRegMarks marks = page.GetRegMarks();
  marks.kind = m_frame ? PageRegMarks::Rectangle : PageRegMarks::None;
  if (m_frame) marks.rectangle = *m_frame;
  page.SetRegMarks(marks);
}
