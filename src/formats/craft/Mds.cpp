// Projects of My Digital Studio: an archive whose first member lists the pictures on the pages.

#include "core/files/WaitForFile.h"
#include "core/files/ZipArchive.h"
#include "core/xml/XmlReader.h"
#include "document/objects/ObjectShaping.h"
#include "formats/craft/Readers.h"
#include "formats/craft/ShapeBuilder.h"
#include "geometry/PageUnits.h"
#include "pathops/Inputs.h"
#include "raster/VyrnObjectImage.h"
#include "trace/PngCut.h"

namespace {

constexpr double kStepsPerInch = 50, kBackgroundDpi = 300;

std::vector<CZR_XmlElement> FindAll(CZR_XmlElement parent, std::string_view name) {
  std::vector<CZR_XmlElement> found;
  for (const CZR_XmlElement child : parent.GetChildren()) {
    if (ZR_IsEqualNoCase(child.GetName(), name)) found.push_back(child);
  }
  return found;
}

CZR_XmlElement Find(CZR_XmlElement parent, std::string_view name) {
  const std::vector<CZR_XmlElement> found = FindAll(parent, name);
  return found.empty() ? CZR_XmlElement() : found.back();
}

double GetNumber(CZR_XmlElement parent, std::string_view name) { return double(Find(parent, name).GetLong()); }

class MdsReader {
 public:
  MdsReader(CZR_XmlElement project, const CZR_Path& file, const CZR_VyrnProgress* progress, ShapeBuilder& out)
      : m_project(project), m_objects(CZR_Path(file).ReplaceFilename("objects")), m_progress(progress), m_out(out) {}

  void Read() {
    for (const CZR_XmlElement category : FindAll(m_project, "category")) {
      for (const CZR_XmlElement page : FindAll(category, "page")) {
        for (const CZR_XmlElement object : FindAll(page, "pageObject")) {
          if (!m_out.HasStopped()) Add(object);
        }
      }
    }
  }

 private:
  // Punches are shapes in the files of that program, which Linux does not have.
  void Add(CZR_XmlElement object) {
    CZR_String type;
    for (const char* const name : {"Type", "TYPE", "type"}) type = object.GetAttribute(name).GetText(type);
    type.MakeLower();
    if (type == "text") ++m_out.GetReport().texts;
    if (type == "shape") ++m_out.GetReport().others;
    if (type == "background") AddBackground(object);
    if (type == "stamp" || type == "embellishment") AddTraced(object, type == "stamp");
  }

  // The path is empty when there is no picture.
  CZR_Path FindPicture(CZR_XmlElement object) const {
    const CZR_Path beside = CZR_Path().SetInFolder(Find(object, "fileName").GetText(), m_objects);
    for (const CZR_Path& file : {beside, CZR_Path(Find(object, "originalFile").GetText())}) {
      if (ZR_IsPlainFile(file)) return file;
    }
    return {};
  }

  void AddBackground(CZR_XmlElement object) {
    auto picture = std::make_unique<CZR_VyrnObjectImage>();
    if (!picture->LoadFromFile(FindPicture(object))) {
      ++m_out.GetReport().others;
      return;
    }
    const Point size = Point{GetNumber(m_project, "maxOutputWidth"), GetNumber(m_project, "maxOutputHeight")} *
                       (kStepsPerInch / kBackgroundDpi);
    m_out.Fit(m_out.Add(std::move(picture)), {0, 0, size.x, size.y});
  }

  // Of a stamp, only the contour is imported; of an embellishment also the picture.
  void AddTraced(CZR_XmlElement object, bool isStamp) {
    ObjectPtr traced = ZR_ImportPngCut(FindPicture(object), !isStamp, m_progress);
    if (!traced) {
      ++m_out.GetReport().others;
      return;
    }
    if (isStamp) ZR_Rotate(*traced, -GetNumber(object, "rotation"));
    const double x = GetNumber(object, "startX"), y = GetNumber(object, "startY");
    m_out.Fit(m_out.Add(std::move(traced)), {x, y, x + GetNumber(object, "width"), y + GetNumber(object, "height")});
  }

  CZR_XmlElement m_project;
  CZR_Path m_objects;
  const CZR_VyrnProgress* m_progress;
  ShapeBuilder& m_out;
};

bool ParseFirstMember(const CZR_Path& archive, CZR_XmlReader& xml) {
  constexpr std::size_t kMostBytes = 64 << 20;
  const std::vector<CZR_String> members = ZR_ListArchive(archive);
  const auto text = members.empty() ? std::nullopt : ZR_ReadArchiveMember(archive, members[0], kMostBytes);
  return text && xml.ParseMemory(ZR_AsText(*text));
}

}  // namespace

ObjectPtr ZR_ReadMds(const CZR_Path& file, ImportFlags, CZR_VyrnObjectImporter& importer) {
  constexpr double kScale = kUnitsPerInch / kStepsPerInch;
  ShapeBuilder out(importer, ObjectKind::Group, CZR_Matrix::Scaling(kScale, kScale));
  CZR_XmlReader xml;
  if (ParseFirstMember(file, xml) && ZR_IsEqualNoCase(xml.GetRootElement().GetName(), "project")) {
    MdsReader(xml.GetRootElement(), file, importer.m_progress, out).Read();
  } else {
    out.Fail();
  }
  ObjectPtr group = out.Finish();
  if (group) group->SetName(Find(xml.GetRootElement(), "title").GetText());
  return group;
}
