#include "project/elements/Geometry.h"

#include <fmt/format.h>
#include <algorithm>

#include "core/threads/Parallel.h"
#include "core/xml/XmlNumbers.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Lines.h"

namespace {

using enum Format;

constexpr std::string_view kCells[] = {"a", "b", "c", "d", "e", "f", "g", "h", "i"};
constexpr std::string_view kPathKinds[] = {"u", "e", "i"};
constexpr std::string_view kPointKinds[] = {"l", "", "co"};
constexpr std::string_view kNodeTypes = "pcsy";  // a letter for each NodeType

// The offsets that are added to the nodes in files: whole units from 0 to 7, so that no decimals are lost. The keys are
// made from the object's id, so that a document that is saved again gives the same file. Undo and autosave have no
// offsets. The factors here have no meaning, but saved files rely on them.
class Mask {
 public:
  Mask(Format format, unsigned long listKey, unsigned long pathKey, unsigned long pathIndex) {
    m_isOn = format != Exact && listKey != 0 && pathKey != 0;
    const unsigned long versions = HasAny(format, kOld) ? 1 : HasAny(format, V3 | V4) ? 2 : 3;
    m_base = (listKey + versions) * 31 + pathKey * 7 + pathIndex;
  }
  Point GetOffset(unsigned long node) const {
    if (!m_isOn) return {};
    const unsigned long mixed = (m_base + node * 5) * 0x9E3779B97F4A7C15u >> 58;
    return {double(mixed & 7), double(mixed >> 3)};
  }

  static unsigned long MakeKey(unsigned long seed) { return (seed * 0x9E3779B97F4A7C15u >> 48) + 1; }

 private:
  bool m_isOn;
  unsigned long m_base;
};

// Units: how far rounding may move a node on the page. With the roundings of the matrices it stays below 0.001 inch.
constexpr double kMostShift = 0.024;

// Whether six digits of its nodes are too few for the size at which the object is shown.
bool NeedsExactNodes(const CZR_VyrnObject& object) {
  const CZR_Matrix all = object.GetAccumulatedMatrix();
  const auto& m = all.m;
  const double stretch = std::max(std::abs(m[0][0]) + std::abs(m[1][0]), std::abs(m[0][1]) + std::abs(m[1][1]));
  const auto [left, top, right, bottom] = object.GetPathList().GetOriginalBounds();
  constexpr double kLargestOffset = 7;
  const double largest = std::max({std::abs(left), std::abs(top), std::abs(right), std::abs(bottom)}) + kLargestOffset;
  const double lastDigit = std::pow(10.0, std::floor(std::log10(largest)) - 5);  // the value of a 1 in the sixth digit
  return lastDigit / 2 * stretch > kMostShift;
}

// Whether rounded numbers of its matrix would shift the corners of its box too far.
bool NeedsExactMatrix(const CZR_VyrnObject& object) {
  CZR_Matrix rounded = object.GetTransform();
  if (rounded.IsIdentity()) return false;
  for (auto& row : rounded.m) {
    for (double& cell : row) {
      const NumberText text(cell, V5);
      std::from_chars(std::string_view(text).begin(), std::string_view(text).end(), cell);
    }
  }
  // Leads from where a point is on the page to where it would be after rounding.
  CZR_Matrix shift = object.GetAccumulatedMatrix().GetInverse();
  shift.Concat(rounded);
  shift.Concat(object.GetAncestorMatrix());
  const auto [left, top, right, bottom] = object.GetVisualBounds();
  return std::ranges::any_of(std::array<Point, 4>{{{left, top}, {right, top}, {right, bottom}, {left, bottom}}},
                             [&](Point at) { return ZR_Distance(at, shift.TransformPoint(at)) > kMostShift; });
}

char NodeLetter(const CZR_VyrnPathPoint& node) { return kNodeTypes[std::size_t(node.GetNodeType())]; }

// The nodes of a path as one text: "Mp:1,2 Lp:3,4 Cs:5,6,7,8,9,10 Z;". M, L, C and Z are as in SVG, and the second
// letter is the node's type. H, only in undo, is a control point without its curve.
class PointWriter {
 public:
  PointWriter(std::string& text, Format format, const Mask& mask, bool allDigits)
      : m_text(text), m_format(format), m_mask(mask), m_allDigits(allDigits) {}

  void Write(const CZR_VyrnPath& path) {
    const Nodes nodes = path.GetPoints();
    if (m_format == Exact && nodes.size() > 2 * kPart)
      WriteInParts(nodes);
    else
      WriteNodes(nodes, 0, nodes.size());
    m_text += path.IsClosed() ? " Z;" : " ;";
  }

 private:
  using Nodes = std::span<CZR_VyrnPathPoint* const>;
  static constexpr std::size_t kPart = 1 << 14;

  // Writes on all cores, as undo writes all nodes at each edit of an outline, and there may be a million. Files cannot
  // be written so: the offset of a node depends on how many came before it.
  void WriteInParts(Nodes nodes) {
    std::vector<std::size_t> ends{0};
    while (ends.back() < nodes.size()) {
      std::size_t end = std::min(ends.back() + kPart, nodes.size());
      while (end < nodes.size() && !nodes[end - 1]->IsAnchor()) ++end;  // a curve stays whole
      ends.push_back(end);
    }
    std::vector<std::string> parts(ends.size() - 1);
    ZR_RunInParallel(parts.size(), [&](std::size_t i) {
      PointWriter(parts[i], m_format, m_mask, m_allDigits).WriteNodes(nodes, ends[i], ends[i + 1]);
    });
    std::size_t size = m_text.size() + std::string_view(" Z;").size();
    for (const std::string& part : parts) size += part.size();
    m_text.reserve(size);
    for (const std::string& part : parts) m_text += part;
  }

  // A path begins with a node. Only at its end may a curve be a half one, which the pen has not finished.
  void WriteNodes(Nodes points, std::size_t from, std::size_t end) {
    for (std::size_t at = from; at < end;) {
      const CZR_VyrnPathPoint& node = *points[at];
      if (node.IsAnchor()) {
        Begin(at == 0 ? 'M' : 'L', node);
        Add(*points[at++]);
      } else if (at + 2 < end && points[at + 1]->IsControlPoint() && points[at + 2]->IsAnchor()) {
        Begin('C', *points[at + 2]);
        for (int i = 0; i < 3; ++i) Add(*points[at++]);
      } else {
        if (m_format == Exact) {
          Begin('H', node);
          Add(node);
        }
        ++at;  // files cannot hold half a curve
      }
    }
  }

  void Begin(char command, const CZR_VyrnPathPoint& node) {
    if (command != 'M') m_text += ' ';
    m_text += command;
    m_text += NodeLetter(node);
    m_separator = ':';
  }
  void Add(const CZR_VyrnPathPoint& node) {
    const Point at = node.original + m_mask.GetOffset(++m_node);
    Number(at.x);
    Number(at.y);
  }
  // Other programs read no exponents here. Six digits have none between the two limits; beyond them, the number is
  // rounded to a whole one.
  void Number(double value) {
    constexpr double kWithoutExponent = 1e-4, kWithExponent = 999999.5;
    m_text += std::exchange(m_separator, ',');
    if (m_format != Exact) value = std::isnan(value) ? 0 : std::clamp(value, -kLargestNumber, kLargestNumber);
    const double size = std::abs(value);
    if (m_format == Exact || (!m_allDigits && size >= kWithoutExponent && size < kWithExponent)) {
      m_text += NumberText(value, m_format);
    } else if (m_allDigits && size >= 1e-12) {
      char text[48];
      m_text.append(text, std::to_chars(text, std::end(text), value, std::chars_format::fixed).ptr);
    } else {
      m_text += fmt::format("{:.0f}", size < 1 ? 0 : value);
    }
  }

  std::string& m_text;
  Format m_format;
  const Mask& m_mask;
  bool m_allDigits;
  char m_separator = ':';
  unsigned long m_node = 0;
};

class PointReader {
 public:
  PointReader(std::string_view text, Format format, const Mask& mask) : m_text(text), m_format(format), m_mask(mask) {}

  // Gives false when the text is damaged. A second 'M' begins a further path.
  bool Read(CZR_VyrnPathList& list, PathKind kind) {
    m_kind = kind;
    while (!m_text.empty()) {
      const char command = Take();
      const bool known = command == 'M' || command == 'L' || command == 'C' || (command == 'H' && m_format == Exact);
      if (known && !ReadNodes(list, command)) {
        EndPath(list, false);
        return false;
      }
      if (command == 'Z' || command == ';') {
        EndPath(list, command == 'Z');
        return true;
      }
    }
    EndPath(list, false);
    return true;
  }

 private:
  char Take() {
    const char next = m_text.empty() ? '\0' : m_text.front();
    m_text.remove_prefix(!m_text.empty());
    return next;
  }

  bool ReadNodes(CZR_VyrnPathList& list, char command) {
    const std::size_t type = kNodeTypes.find(Take());
    const std::size_t colon = m_text.find(':');
    if (type == kNodeTypes.npos || colon == m_text.npos) return false;
    m_text.remove_prefix(colon + 1);
    Point points[3];
    const int count = command == 'C' ? 3 : 1;
    for (int i = 0; i < count; ++i) {
      if (!TakeNumber(points[i].x) || !TakeNumber(points[i].y)) return false;
      points[i] = points[i] - m_mask.GetOffset(++m_node);
    }
    if (command == 'M') EndPath(list, false);
    if (!m_path) {
      if (command == 'C') return false;
      m_path = std::make_unique<CZR_VyrnPath>();
    }
    for (int i = 0; i + 1 < count; ++i) m_path->AddPoint(points[i], PointKind::Control);
    m_path->AddPoint(points[count - 1], command == 'H' ? PointKind::Control : PointKind::Anchor, NodeType(type));
    return true;
  }

  bool TakeNumber(double& number) {
    while (!m_text.empty() && m_text.front() == ' ') m_text.remove_prefix(1);
    const auto [next, error] = std::from_chars(m_text.data(), m_text.data() + m_text.size(), number);
    if (error != std::errc() || !(std::abs(number) <= kLargestNumber || m_format == Exact)) return false;
    m_text.remove_prefix(next - m_text.data());
    const char end = Take();
    return end == ',' || end == ' ';
  }

  void EndPath(CZR_VyrnPathList& list, bool closes) {
    if (!m_path) return;
    m_path->kind = m_kind;
    Finish(*m_path, closes, m_format);
    list.AddPath(std::move(m_path));
  }

  // Sets the type of corners again, now that their handles are there: this hides them. If a closed path's ends have
  // come apart by rounding, they meet again.
  static void Finish(CZR_VyrnPath& path, bool closes, Format format) {
    for (CZR_VyrnPathPoint* node : path.GetPoints()) {
      if (node->IsAnchor() && node->GetNodeType() == NodeType::Corner) node->SetNodeType(NodeType::Corner);
    }
    if (!closes) return;
    const CZR_VyrnPathPoint& first = *path.GetFirstPoint();
    CZR_VyrnPathPoint& last = *path.GetLastPoint();
    const Point apart = last.original - first.original;
    const double rounding = std::max({std::abs(first.original.x), std::abs(first.original.y), 100.0}) * 1e-4;
    if (format != Exact && path.GetPointCount() > 2 && std::max(std::abs(apart.x), std::abs(apart.y)) <= rounding) {
      last.Place(first.original);
    }
    if (format == Exact)
      path.SetClosed(true);
    else
      path.Close();
  }

  std::string_view m_text;
  Format m_format;
  const Mask& m_mask;
  PathKind m_kind = PathKind::Outer;
  std::unique_ptr<CZR_VyrnPath> m_path;
  unsigned long m_node = 0;
};

// The oldest form has an element for each node, and does not say whether a path is closed.
void WriteNodes(const CZR_VyrnPath& path, FieldWriter& fields, const Mask& mask, bool allDigits) {
  FieldWriter numbers(fields.GetWriter(), allDigits ? Exact : fields.GetFormat());
  unsigned long index = 0;
  for (const CZR_VyrnPathPoint* node : path.GetPoints()) {
    const Point at = node->original + mask.GetOffset(++index);
    fields.GetWriter().WriteText("<pt");
    fields("i", index);
    numbers("x", at.x);
    numbers("y", at.y);
    fields("t", int(node->GetKind()), Words(kPointKinds));
    fields("a", std::string_view(&kNodeTypes[std::size_t(node->GetNodeType())], 1));
    fields.GetWriter().WriteText(" />\n");
  }
}

// Null: a node has no place. One without a known type is a cusp, whose letter is "p".
std::unique_ptr<CZR_VyrnPath> ReadNodes(CZR_XmlElement element, Format format, const Mask& mask) {
  auto path = std::make_unique<CZR_VyrnPath>();
  std::vector<Point> handles;
  for (const CZR_XmlElement node : element.GetChildren()) {
    if (node.GetName() != "pt") continue;
    FieldReader fields(node, format);
    unsigned long index = 0;
    Point at;
    fields("i", index);
    fields("x", at.x);
    fields("y", at.y);
    // What is no number has been read as 0.
    if (at.x * at.y == 0 && (ZR_IsNoNumber(fields.Find("x")) || ZR_IsNoNumber(fields.Find("y")))) return nullptr;
    at = at - mask.GetOffset(index);
    if (fields.Find("t").GetText() == "co") {
      handles.push_back(at);
      continue;
    }
    const std::size_t type = kNodeTypes.find(fields.Find("a").GetText("p")[0]);
    // A curve has two handles, and begins at a node. Otherwise the node is left out with them.
    const bool fits = handles.empty() || (handles.size() == 2 && path->GetPointCount() > 0);
    if (fits) {
      for (const Point handle : handles) path->AddPoint(handle, PointKind::Control);
      path->AddPoint(at, PointKind::Anchor, type == kNodeTypes.npos ? NodeType::Cusp : NodeType(type));
    }
    handles.clear();
  }
  path->CloseIfEndsMeet();
  return path;
}

std::string_view ListName(Format format) { return HasAny(format, kOld) ? "outlines" : "path_list"; }
std::string_view PathName(Format format) { return HasAny(format, kFrom5) ? "pth" : "path"; }

// Whether an element has nodes, but a name that no version knows. Other unknown elements may come from newer versions,
// and are passed over.
bool IsDamagedPath(CZR_XmlElement element) {
  return element.GetAttribute("pts") && element.GetName() != PathName(V4) && element.GetName() != PathName(V5);
}

}  // namespace

void ZR_WriteMatrixElement(std::string_view name, const CZR_Matrix& matrix, FieldWriter& fields) {
  fields.GetWriter().WriteText("<").WriteText(name);
  for (int i = 0; i < 9; ++i) fields(kCells[i], matrix.m[i / 3][i % 3]);
  fields.GetWriter().WriteText(" />\n");
}

CZR_Matrix ZR_ReadMatrixElement(CZR_XmlElement element, CZR_Matrix matrix, Format format) {
  FieldReader fields(element, format);
  for (int i = 0; i < 9; ++i) fields(kCells[i], matrix.m[i / 3][i % 3]);
  return matrix;
}

void ZR_WriteTransform(const CZR_VyrnObject& object, FieldWriter& fields) {
  const CZR_Matrix& matrix = object.GetTransform();
  if (fields.IsExact() && matrix.IsIdentity()) return;
  FieldWriter cells(fields.GetWriter(), fields.IsExact() || NeedsExactMatrix(object) ? Exact : fields.GetFormat());
  ZR_WriteMatrixElement("transform", matrix, cells);
}

void ZR_ReadTransform(CZR_VyrnObject& object, CZR_XmlElement element, Format format) {
  constexpr CZR_Matrix kNone{{{-1, -1, -1}, {-1, -1, -1}, {-1, -1, -1}}};  // how older files say "no matrix"
  const CZR_Matrix matrix = ZR_ReadMatrixElement(element, object.GetTransform(), format);
  object.SetMatrix(matrix == kNone ? CZR_Matrix{} : matrix, TransformFlags::Store | TransformFlags::MatrixOnly);
}

void ZR_WritePathList(const CZR_VyrnObject& object, FieldWriter& fields) {
  const auto paths = object.GetPathList().GetPaths();
  if (fields.IsExact() && paths.empty()) return;
  CZR_XmlWriter& writer = fields.GetWriter();
  const unsigned long listKey = Mask::MakeKey(object.GetId());
  writer.WriteText("<").WriteText(ListName(fields.GetFormat()));
  fields("emw", object.GetOwn(Attributes::EmWidth));
  fields("emh", object.GetOwn(Attributes::EmHeight));
  fields("emx", listKey);
  writer.WriteText(" >\n");
  const bool allDigits = !fields.IsExact() && NeedsExactNodes(object);
  std::string text;
  unsigned long index = 0;
  for (const auto& path : paths) {
    const unsigned long pathKey = Mask::MakeKey(listKey + ++index);
    const Mask mask(fields.GetFormat(), listKey, pathKey, index);
    writer.WriteText("<").WriteText(PathName(fields.GetFormat()));
    fields("i", index);
    fields("t", int(path->kind), Words(kPathKinds));
    fields("s", pathKey);
    if (fields.Has(kOld)) {
      writer.WriteText(" >\n");
      WriteNodes(*path, fields, mask, allDigits);
      writer.WriteText("</path>\n");
      continue;
    }
    if (path->pierce) fields("pierce", true);  // else the holes would be read as a line to cut
    if (path->GetPointCount() > 0) {
      text = " pts=\"";
      PointWriter(text, fields.GetFormat(), mask, allDigits).Write(*path);
      text += '"';
      writer.WriteText(text);
    }
    writer.WriteText("/>\n");
  }
  writer.WriteText("</").WriteText(ListName(fields.GetFormat())).WriteText(">\n");
}

bool ZR_ReadPathList(CZR_VyrnObject& object, CZR_XmlElement element, Format format) {
  CZR_VyrnPathList& list = object.GetPathList();
  if (HasAny(format, kFrom5)) list.Clear();  // before that, a second list has always been added to the first
  FieldReader listFields(element, format);
  double width = object.GetOwn(Attributes::EmWidth), height = object.GetOwn(Attributes::EmHeight);
  unsigned long listKey = 0;
  listFields("emw", width);
  listFields("emh", height);
  listFields("emx", listKey);
  object.SetOwn(Attributes::EmWidth, width);
  object.SetOwn(Attributes::EmHeight, height);
  bool whole = true;
  for (const CZR_XmlElement child : element.GetChildren()) {
    if (child.GetName() != PathName(format)) {
      whole &= !IsDamagedPath(child);
      continue;
    }
    FieldReader fields(child, format);
    unsigned long index = 0, pathKey = 0;
    int kind = 0;
    fields("i", index);
    fields("t", kind, Words(kPathKinds));
    fields("s", pathKey);
    const Mask mask(format, listKey, pathKey, index);
    if (HasAny(format, kOld)) {
      auto path = ReadNodes(child, format, mask);
      whole &= path != nullptr;
      if (!path || path->GetPointCount() == 0) continue;
      path->kind = PathKind(kind);
      list.AddPath(std::move(path));
      continue;
    }
    bool pierce = false;
    fields("pierce", pierce);
    const CZR_String text = fields.Find("pts").GetText();
    const std::size_t before = list.GetPaths().size();
    whole &= PointReader(text, format, mask).Read(list, PathKind(kind));
    if (pierce && list.GetPaths().size() > before) list.GetPaths().back()->pierce = true;
  }
  return whole;
}
