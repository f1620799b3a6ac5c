#include "document/undo/TransformItem.h"

#include <algorithm>

#include "core/xml/XmlStream.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "draw/VyrnGradient.h"

CZR_UndoTransformState::CZR_UndoTransformState(const CZR_VyrnObject& object)
    : id(object.GetId()),
      matrix(object.GetTransform()),
      strokeWidth(object.GetOwn(Attributes::StrokeWidth)),
      rotationCenter(object.GetOwn(Attributes::RotationCenter)),
      layerColor(object.GetOwn(Attributes::LayerColor)),
      gradient(object.GetOwn(Attributes::Gradient)) {}

static void AddNumbers(std::vector<double>& numbers, const CZR_Matrix& matrix) {
  for (const auto& row : matrix.m) numbers.insert(numbers.end(), row, row + 3);
}

static constexpr Point GradientPoints::*kGradientPoints[] = {&GradientPoints::start, &GradientPoints::end,
                                                             &GradientPoints::startRadius, &GradientPoints::endRadius,
                                                             &GradientPoints::endSide};
static constexpr GradientPoints CZR_VyrnGradient::*kGradientSets[] = {
    &CZR_VyrnGradient::m_base, &CZR_VyrnGradient::m_applied, &CZR_VyrnGradient::m_displayed};
// The matrix, and x and y of each point in each set.
static constexpr std::size_t kGradientNumbers = 9 + std::size(kGradientSets) * std::size(kGradientPoints) * 2;

// All that moving an object changes of its gradient, in the order in which files have it.
static std::vector<double> GradientLines(const CZR_VyrnGradient& gradient) {
  std::vector<double> numbers;
  AddNumbers(numbers, gradient.m_mTransform);
  for (const auto set : kGradientSets) {
    for (const auto point : kGradientPoints) {
      const Point& at = gradient.*set.*point;
      numbers.insert(numbers.end(), {at.x, at.y});
    }
  }
  numbers.push_back(gradient.m_base.isOval);  // a line drawn over an oval gradient makes a circle of it
  return numbers;
}

static GradientPtr WithLines(const CZR_VyrnGradient& gradient, const std::vector<double>& numbers) {
  auto moved = std::make_shared<CZR_VyrnGradient>(gradient);
  auto at = numbers.begin();
  for (auto& row : moved->m_mTransform.m) {
    for (double& number : row) number = *at++;
  }
  for (const auto set : kGradientSets) {
    for (const auto point : kGradientPoints) {
      const double x = *at++, y = *at++;
      (*moved).*set.*point = {x, y};
    }
  }
  if (at != numbers.end()) {  // files of older versions end before this number
    for (const auto set : kGradientSets) ((*moved).*set).isOval = *at != 0;
  }
  return moved;
}

TransformItem::TransformItem(const CZR_VyrnPage& page) : m_document(page.GetDocument()), m_page(page.GetNumber()) {}

void TransformItem::Record(std::span<CZR_VyrnObject* const> objects) {
  for (const CZR_VyrnObject* object : objects) {
    object->Walk([this](const CZR_VyrnObject& each) {
      if (m_recorded.Add(each.GetId())) RecordOne(each);
    });
  }
}

void TransformItem::OnAttributesTaken(const CZR_VyrnObject& object) {
  if (m_recorded.Add(object.GetId())) return RecordOne(object);
  // Only its rotation centre and gradient may have changed before, as they do so by themselves when the object moves.
  if (m_rare.contains(object.GetId())) m_recorded.OnTaken(object.GetId());
}

// The place of a value in a list. Objects that follow each other often have the same value, and share it.
template <class T>
static std::uint32_t KeepShared(std::vector<T>& list, const T& value) {
  if (list.empty() || !(list.back() == value)) list.push_back(value);
  return static_cast<std::uint32_t>(list.size() - 1);
}

void TransformItem::RecordOne(const CZR_VyrnObject& object) {
  const std::int64_t id = object.GetId();
  const std::uint32_t matrix = KeepShared(m_matrices, object.GetTransform());
  const std::uint32_t color = KeepShared(m_colors, object.GetOwn(Attributes::LayerColor));
  const double strokeWidth = object.GetOwn(Attributes::StrokeWidth);
  const auto isLikeLast = [&] {
    const Before& last = m_before.back();
    return last.matrix == matrix && last.color == color && last.strokeWidth == strokeWidth;
  };
  if (m_before.empty() || !isLikeLast() || !m_before.back().ids.TakeNext(id)) {
    m_before.push_back({{id, id + 1}, matrix, color, strokeWidth});
  }
  const PivotPoint& pivot = object.GetOwn(Attributes::RotationCenter);
  const GradientPtr& gradient = object.GetOwn(Attributes::Gradient);
  if (pivot || gradient) m_rare[id] = {pivot, gradient};
}

CZR_UndoTransformState TransformItem::GetState(const Before& before, std::int64_t id) const {
  CZR_UndoTransformState state;
  state.id = id;
  state.matrix = m_matrices[before.matrix];
  state.layerColor = m_colors[before.color];
  state.strokeWidth = before.strokeWidth;
  if (const auto rare = m_rare.find(id); rare != m_rare.end()) {
    state.rotationCenter = rare->second.rotationCenter;
    state.gradient = rare->second.gradient;
  }
  return state;
}

bool TransformItem::HasOnlyMoved(const Before& before, const CZR_VyrnObject& object) const {
  return object.GetOwn(Attributes::StrokeWidth) == before.strokeWidth &&
         object.GetOwn(Attributes::LayerColor) == m_colors[before.color] &&
         !object.GetOwn(Attributes::RotationCenter) && !object.GetOwn(Attributes::Gradient) &&
         (m_rare.empty() || !m_rare.contains(object.GetId()));
}

namespace {

// Which values of two states are written: those that differ, or all.
struct Written {
  Written(const CZR_UndoTransformState& before, const CZR_UndoTransformState& after, bool all)
      : matrix(all || before.matrix != after.matrix),
        stroke(all || before.strokeWidth != after.strokeWidth),
        pivot(all || before.rotationCenter != after.rotationCenter),
        color(all || !(before.layerColor == after.layerColor)) {
    if (before.gradient && after.gradient && (all || before.gradient != after.gradient)) {
      lines[0] = GradientLines(*before.gradient);
      lines[1] = GradientLines(*after.gradient);
    }
    gradient = lines[0] != lines[1] || (all && before.gradient);
  }
  bool HasAny() const { return matrix || stroke || pivot || color || gradient; }

  bool matrix, stroke, pivot, color, gradient;
  std::vector<double> lines[2];  // the gradient's lines, before and after
};

// Objects whose ids follow each other, and that have moved alike, are written as one.
class MovedRun {
 public:
  explicit MovedRun(CZR_XmlWriter& writer) : m_writer(writer) {}

  void Add(std::int64_t id, const CZR_Matrix& before, const CZR_Matrix& after) {
    if (m_count == 0 || id != m_first + m_count || m_before != before || m_after != after) {
      Write();
      m_first = id;
      m_before = before;
      m_after = after;
    }
    ++m_count;
  }

  void Write() {
    if (m_count == 0) return;
    m_writer.WriteText("<o").WriteAttribute("i", m_first).WriteAttribute("n", m_count);
    ZR_WriteMatrix(m_writer, "m0", m_before);
    ZR_WriteMatrix(m_writer, "m1", m_after);
    m_writer.WriteText("/>\n");
    m_count = 0;
  }

 private:
  CZR_XmlWriter& m_writer;
  std::int64_t m_first = 0, m_count = 0;
  CZR_Matrix m_before, m_after;
};

}  // namespace

// If the object was deleted later in the edit, there is no state after it, and the whole state before it is written.
static void WriteChange(CZR_XmlWriter& writer, const CZR_UndoTransformState& before, const CZR_VyrnObject* object,
                        bool mustWrite) {
  const CZR_UndoTransformState after = object ? CZR_UndoTransformState(*object) : before;
  const Written written(before, after, !object || mustWrite);
  if (!written.HasAny()) return;
  writer.WriteText("<o").WriteAttribute("i", before.id);
  if (written.matrix) {
    ZR_WriteMatrix(writer, "m0", before.matrix);
    ZR_WriteMatrix(writer, "m1", after.matrix);
  }
  if (written.stroke) writer.WriteAttribute("w0", before.strokeWidth).WriteAttribute("w1", after.strokeWidth);
  if (written.pivot) {
    ZR_WritePivot(writer, "r0", before.rotationCenter);
    ZR_WritePivot(writer, "r1", after.rotationCenter);
  }
  if (written.color) {
    ZR_WriteExactColor(writer, "c0", before.layerColor);
    ZR_WriteExactColor(writer, "c1", after.layerColor);
  }
  if (written.gradient) {
    ZR_WriteNumbers(writer, "g0", written.lines[0]);
    ZR_WriteNumbers(writer, "g1", written.lines[1]);
  }
  writer.WriteText("/>\n");
}

void TransformItem::WriteXml(CZR_XmlWriter& writer, PageCodec&) {
  CZR_VyrnPage* const page = m_document.FindPageByNumber(m_page);
  writer.WriteText("<item").WriteAttribute("t", int(UndoItemKind::Transforms)).WriteAttribute("pg", m_page);
  writer.WriteText(">\n");
  std::ranges::sort(m_before, {}, [](const Before& before) { return before.ids.first; });
  MovedRun run(writer);
  for (const Before& before : m_before) {
    const CZR_Matrix& old = m_matrices[before.matrix];
    for (std::int64_t id = before.ids.first; id < before.ids.end; ++id) {
      const CZR_VyrnObject* const object = page ? page->FindObjectBySerial(id) : nullptr;
      const bool mustWrite = m_recorded.MustWrite(id);
      if (!object || mustWrite || !HasOnlyMoved(before, *object)) {
        WriteChange(writer, GetState(before, id), object, mustWrite);
      } else if (old != object->GetTransform()) {
        run.Add(id, old, object->GetTransform());
      }
    }
  }
  run.Write();
  writer.WriteText("</item>\n");
}

bool TransformItem::ReadXml(const CZR_XmlElement& element, PageCodec&, UndoDirection direction) {
  m_page = element.GetAttribute("pg").GetLong(-1);
  bool isSound = true;
  XmlStream::TakeChildren(element, [&](CZR_XmlElement each) { isSound = isSound && ReadChange(each, direction); });
  return isSound;
}

bool TransformItem::ReadChange(CZR_XmlElement element, UndoDirection direction) {
  Change& change = m_changes.emplace_back();
  if (!ZR_ReadIds(element, change.id, change.count)) return false;
  const auto attribute = [&element, direction](const char* before, const char* after) {
    return element.GetAttribute(direction == UndoDirection::Undo ? before : after);
  };
  if (const CZR_XmlElement matrix = attribute("m0", "m1")) {
    change.hasMatrix = true;
    if (!ZR_ReadMatrix(matrix, change.state.matrix)) return false;
  }
  if (const CZR_XmlElement width = attribute("w0", "w1")) {
    change.hasStroke = true;
    change.state.strokeWidth = width.GetDouble();
  }
  if (const CZR_XmlElement pivot = attribute("r0", "r1")) {
    change.hasPivot = true;
    change.state.rotationCenter = ZR_ReadPivot(pivot);
  }
  if (const CZR_XmlElement color = attribute("c0", "c1")) {
    change.hasColor = true;
    change.state.layerColor = ZR_ReadExactColor(color);
  }
  if (const CZR_XmlElement lines = attribute("g0", "g1")) {
    change.gradientLines = ZR_ReadNumbers(lines);
    if (change.gradientLines.size() < kGradientNumbers) return false;
  }
  return true;
}

// Whether an object only moves from one matrix to the other. Then the result of its effect moves along as it is.
static bool OnlyMoves(const CZR_Matrix& a, const CZR_Matrix& b) {
  return a.m[0][0] == b.m[0][0] && a.m[0][1] == b.m[0][1] && a.m[1][0] == b.m[1][0] && a.m[1][1] == b.m[1][1];
}

// Sets all but the gradient, and shows nothing yet.
void TransformItem::ApplyTo(CZR_VyrnObject& object, const Change& change) {
  const CZR_UndoTransformState& state = change.state;
  if (change.hasStroke) object.SetOwn(Attributes::StrokeWidth, state.strokeWidth);
  if (change.hasPivot) object.SetOwn(Attributes::RotationCenter, state.rotationCenter);
  if (change.hasColor) object.SetOwn(Attributes::LayerColor, state.layerColor);
  if (change.hasMatrix) {
    if (!OnlyMoves(object.GetTransform(), state.matrix)) m_stale.Add(object, StaleResults::Which::Effect);
    object.SetMatrix(state.matrix, TransformFlags::Store | TransformFlags::MatrixOnly);
  }
  object.SetModified();
}

// Shows each object once: those below another one that has moved are shown with it.
static void ShowMoved(std::span<CZR_VyrnObject* const> moved) {
  for (CZR_VyrnObject* object : moved) object->SetMarked(true);
  for (CZR_VyrnObject* object : moved) {
    const CZR_VyrnObject* above = object->GetParent();
    while (above && !above->IsMarked()) above = above->GetParent();
    if (!above) object->UpdateTransform();
  }
  for (CZR_VyrnObject* object : moved) object->SetMarked(false);
}

// All matrices are set before anything is shown, since what is seen of an object follows from those above it, too.
void TransformItem::Apply(CZR_VyrnDocument& document) {
  CZR_VyrnPage* const page = document.FindPageByNumber(m_page);
  if (!page) return;
  std::vector<CZR_VyrnObject*> moved;
  for (const Change& change : m_changes) {
    for (std::int64_t id = change.id; id < change.id + change.count; ++id) {
      CZR_VyrnObject* const object = page->FindObjectBySerial(id);
      if (!object) break;  // it was deleted later in the edit; or the file is damaged, and tells of very many
      ApplyTo(*object, change);
      if (change.hasMatrix) moved.push_back(object);
    }
  }
  ShowMoved(moved);
  // Showing an object moves its gradient along, so this comes last.
  for (const Change& change : m_changes) {
    CZR_VyrnObject* const object = change.gradientLines.empty() ? nullptr : page->FindObjectBySerial(change.id);
    if (!object || !object->GetOwn(Attributes::Gradient)) continue;
    object->SetOwn(Attributes::Gradient, WithLines(*object->GetOwn(Attributes::Gradient), change.gradientLines));
  }
}
