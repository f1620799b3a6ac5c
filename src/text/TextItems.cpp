#include "text/TextItems.h"

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"

LettersItem::LettersItem(const CZR_VyrnObjectGroupText& text, std::size_t index)
    : m_page(text.GetPage()->GetNumber()),
      m_text(text.GetId()),
      m_index(index),
      m_before{.matrix = text.GetTransform(), .cursor = text.GetCursor(), .name = text.GetOwn(Attributes::Name)} {
  m_recorded.Add(m_text);
}

void LettersItem::OnReplaced(const CZR_VyrnObjectGroupText& text, std::vector<ObjectPtr> old, std::size_t newCount) {
  m_before.letters = std::move(old);
  m_after = {.matrix = text.GetTransform(), .cursor = text.GetCursor(), .name = text.GetOwn(Attributes::Name)};
  for (const CZR_VyrnObjectGlyph& letter : text.GetLetters({m_index, m_index + newCount})) {
    m_after.letters.push_back(letter.Duplicate(DuplicateFlags::Geometry | DuplicateFlags::KeepId));
  }
}

void LettersItem::WriteXml(CZR_XmlWriter& writer, PageCodec& codec) {
  writer.WriteText("<item").WriteAttribute("t", kKind).WriteAttribute("pg", m_page);
  writer.WriteAttribute("p", m_text).WriteAttribute("i", m_index).WriteText(">\n");
  for (const UndoDirection direction : {UndoDirection::Undo, UndoDirection::Redo}) {
    const State& state = direction == UndoDirection::Undo ? m_before : m_after;
    writer.WriteText("<").WriteText(ZR_NameOfState(direction)).WriteAttribute("name", state.name);
    writer.WriteAttribute("anchor", state.cursor.anchor).WriteAttribute("caret", state.cursor.caret);
    if (m_before.matrix != m_after.matrix) ZR_WriteMatrix(writer, "m", state.matrix);
    writer.WriteText(">");
    for (const ObjectPtr& letter : state.letters) codec.WriteObjectsBegin(*letter, writer);
    writer.WriteText("</").WriteText(ZR_NameOfState(direction)).WriteText(">\n");
  }
  writer.WriteText("</item>\n");
}

bool LettersItem::ReadXml(const CZR_XmlElement& element, PageCodec& codec, UndoDirection direction) {
  m_page = element.GetAttribute("pg").GetLong(-1);
  m_text = element.GetAttribute("p").GetLong(-1);
  m_index = element.GetAttribute("i").GetULong();
  for (const CZR_XmlElement& side : element.GetChildren()) {
    if (side.GetName() != ZR_NameOfState(direction)) {
      // Of the state that is left, only the number of its letters is needed: they go.
      m_leaving = static_cast<std::size_t>(std::ranges::distance(side.GetChildren()));
      continue;
    }
    m_wanted.name = side.GetAttribute("name").GetText();
    const CZR_XmlElement matrix = side.GetAttribute("m");
    m_isMoved = bool(matrix);
    if (m_isMoved && !ZR_ReadMatrix(matrix, m_wanted.matrix)) return false;
    m_wanted.cursor = {side.GetAttribute("anchor").GetULong(), side.GetAttribute("caret").GetULong()};
    for (const CZR_XmlElement& each : side.GetChildren()) {
      const ObjectPtr& letter = m_wanted.letters.emplace_back(codec.ReadObjectOfKind(each.GetName(), each));
      if (!letter || letter->GetKind() != ObjectKind::Glyph) return false;
    }
  }
  return true;
}

void LettersItem::Apply(CZR_VyrnDocument& document) {
  CZR_VyrnPage* const page = document.FindPageByNumber(m_page);
  CZR_VyrnObjectGroupText* const text = page ? ZR_AsTextObject(page->FindObjectBySerial(m_text)) : nullptr;
  if (!text) return;
  const std::size_t first = std::min(m_index, text->GetLetterCount());
  text->ReplaceLetters({first, std::min(first + m_leaving, text->GetLetterCount())}, std::move(m_wanted.letters));
  if (m_isMoved) {
    text->SetMatrix(m_wanted.matrix, TransformFlags::Store | TransformFlags::MatrixOnly);
    text->UpdateTransform();
  }
  text->SetCursor(m_wanted.cursor);
  text->SetName(m_wanted.name);
}

std::unique_ptr<CZR_UndoActionItem_Vyrn> ZR_MakeTextItem(int kind) {
  return kind == LettersItem::kKind ? std::make_unique<LettersItem>() : nullptr;
}
