// Undo of typing: letters that take the place of others. The rest of the text is laid out again, and not written; one
// that grows to its left is moved.
#pragma once

#include "document/undo/UndoActionItem_Vyrn.h"
#include "text/VyrnObjectGroupText.h"

class LettersItem : public CZR_UndoActionItem_Vyrn {
 public:
  static constexpr int kKind = 11;

  LettersItem() = default;
  LettersItem(const CZR_VyrnObjectGroupText& text, std::size_t index);  // before the change
  void OnReplaced(const CZR_VyrnObjectGroupText& text, std::vector<ObjectPtr> old, std::size_t newCount);

  void WriteXml(CZR_XmlWriter& writer, PageCodec& codec) override;
  bool ReadXml(const CZR_XmlElement& element, PageCodec& codec, UndoDirection direction) override;
  void Apply(CZR_VyrnDocument& document) override;

 private:
  struct State {
    std::vector<ObjectPtr> letters{};
    CZR_Matrix matrix{};  // of the text
    TextCursor cursor{};
    CZR_String name{};
  };

  std::int64_t m_page = -1, m_text = -1;
  std::size_t m_index = 0;
  State m_before, m_after;    // recorded
  State m_wanted;             // read
  bool m_isMoved = false;     // read
  std::size_t m_leaving = 0;  // read
};

std::unique_ptr<CZR_UndoActionItem_Vyrn> ZR_MakeTextItem(int kind);  // for DocumentHooks::textItem
