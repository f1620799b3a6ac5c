#include "formats/svg/VyrnObjectImporterSvg.h"

#include "core/settings/groups/FileSettings.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "formats/svg/SvgBuilder.h"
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
  return heading.find("Adobe Illustrator") != heading.npos ? std::optional(kIllustrator) : std::nullopt;
}

// Of a file that this program wrote, and no other has saved since.
std::optional<double> FindOwnDpi(const CZR_SvgParser& tree) {
  if (!tree.GetRoot() || FindMakersDpi(tree)) return {};
  const std::optional<double> dpi = Scanner(tree.GetRoot()->Get("vyrn:dpi")).Number();
  return dpi >= 1 && dpi <= 100'000 ? dpi : std::nullopt;
}

double FindDpi(const CZR_SvgParser& tree, ImportFlags flags, double setting) {
  if (const std::optional<double> own = FindOwnDpi(tree)) return *own;
  if (HasAny(flags, ImportFlags::Dpi72)) return 72;
  if (HasAny(flags, ImportFlags::Dpi96)) return 96;
  return FindMakersDpi(tree).value_or(setting);
}

}  // namespace

CZR_VyrnObjectImporterSvg::CZR_VyrnObjectImporterSvg() : m_dpi(double(ZR_Settings<FileSettings>().GetSvgDpi())) {}

ObjectPtr CZR_VyrnObjectImporterSvg::Import(const CZR_Path& path, ImportFlags flags) {
  const std::optional<Bytes> bytes = path.ReadWholeFile();
  if (!bytes) return nullptr;
  const CZR_Path folder = path.GetFolder();
  ObjectPtr root = BuildObjects(ZR_AsText(*bytes), folder.IsEmpty() ? CZR_Path(".") : folder, flags);
  if (!root) return nullptr;
  root->SetName(path.GetFilename());
  root->SetLibrary(path.GetFilename());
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
  root->AddChildren(builder.Build(FindDpi(tree, flags, m_dpi)));
  if (root->GetChildren().empty()) {
    if (m_report.problem == TextId{}) m_report.problem = Text::kNothingToImport;
    return nullptr;
  }
  root->SetName(CZR_String(tree.GetRoot()->Get("id")));

  const CZR_DoubleRect drawing = root->GetBounds(), marks = builder.GetMarksBox().value_or(drawing);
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
