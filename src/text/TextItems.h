// Undo of typing: an item for letters that replace others. The rest of the text is not written, but laid out again. A
// text that grows to its left is moved, and so its matrix is recorded.
#pragma once

#include "document/undo/UndoActionItem_Vyrn.h"
#include "text/VyrnObjectGroupText.h"

class LettersItem : public CZR_UndoActionItem_Vyrn {
 public:
  static constexpr int kKind = 11;  // in the files of undo

  LettersItem() = default;
  LettersItem(const CZR_VyrnObjectGroupText& text, std::size_t index);  // call it before the change
  // Call it after the change.
  void OnReplaced(const CZR_VyrnObjectGroupText& text, std::vector<ObjectPtr> old, std::size_t newCount);

  void WriteXml(CZR_XmlWriter& writer, PageCodec& codec) override;
  bool ReadXml(const CZR_XmlElement& element, PageCodec& codec, UndoDirection direction) override;
  void Apply(CZR_VyrnDocument& document) override;

 private:
  struct State {
    std::vector<ObjectPtr> letters{};
    CZR_Matrix matrix{};  // the text's
    TextCursor cursor{};
    CZR_String name{};
  };

  std::int64_t m_page = -1, m_text = -1;
  std::size_t m_index = 0;
  State m_before, m_after;  // while the edit is recorded
  State m_wanted;           // this and the next two: when the step is read
  bool m_isMoved = false;
  std::size_t m_leaving = 0;
};

std::unique_ptr<CZR_UndoActionItem_Vyrn> ZR_MakeTextItem(int kind);  // for DocumentHooks::textItem
