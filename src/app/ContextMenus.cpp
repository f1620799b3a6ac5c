#include "app/ContextMenus.h"

#include <algorithm>
#include <string_view>

namespace {

class Rows {
 public:
  Rows& Item(Code code) { return Copy(std::ranges::find(m_bar, code, &MenuRow::code)); }
  Rows& Items(std::initializer_list<Code> codes) {
    for (const Code code : codes) Item(code);
    return *this;
  }
  Rows& Line() { return Add({}); }
  Rows& Add(MenuRow row) {
    m_rows.push_back(row);
    return *this;
  }
  // Adds a whole submenu of the menu bar.
  Rows& Menu(std::string_view text) {
    return Copy(std::ranges::find_if(m_bar, [text](const MenuRow& row) { return row.text && row.text == text; }));
  }
  std::vector<MenuRow> Take() { return std::move(m_rows); }

 private:
  using Place = std::span<const MenuRow>::iterator;
  Rows& Copy(Place from) {
    if (from == m_bar.end()) return *this;
    const int depth = from->depth;
    for (Place at = from; at == from || (at != m_bar.end() && at->depth > depth); ++at) {
      m_rows.push_back(*at);
      m_rows.back().depth -= depth;
      m_rows.back().shortcut = "";  // the menu bar's item has the key already
    }
    return *this;
  }

  const std::span<const MenuRow> m_bar = ZR_MenuRows();
  std::vector<MenuRow> m_rows;
};

}  // namespace

std::vector<MenuRow> ZR_MatMenuRows() {
  std::vector<MenuRow> rows = Rows()
                                  .Menu("Mat &Size")
                                  .Add({0, "&Orientation"})
                                  .Add({1, "&Horizontal", "mMoH"_code})
                                  .Add({1, "&Vertical", "mMoV"_code})
                                  .Line()
                                  .Items({"past"_code, "sall"_code})  // Paste, Select All
                                  .Line()
                                  .Items({"mZmi"_code, "mZmo"_code, "mZmf"_code})  // Zoom In, Zoom Out, Fit
                                  .Line()
                                  .Items({"mSrl"_code, "mGrd"_code})  // Rulers, Grid
                                  .Menu("G&uide Lines")
                                  .Line()
                                  .Menu("&Units")
                                  .Take();
  // This menu has always gone without these two sizes, which the menu bar offers.
  static constexpr Code kSixByTwelve = "mSz1"_code, kLetter = "mSz4"_code;
  std::erase_if(rows, [](const MenuRow& row) { return row.code == kSixByTwelve || row.code == kLetter; });
  return rows;
}

std::vector<MenuRow> ZR_ObjectMenuRows() {
  return Rows()
      .Items({"cut "_code, "copy"_code, "past"_code, "mLyd"_code})  // the last one: Delete
      .Menu("&Path")
      .Line()
      .Items({"mObg"_code, "mObu"_code})  // Group, Ungroup
      .Menu("O&rder")
      .Menu("&Align")
      .Line()
      .Items({"mObh"_code, "mObl"_code})  // Hide, Lock
      .Take();
}

std::vector<MenuRow> ZR_PageMenuRows() {
  constexpr Code kPages = 6500;  // the list of all pages
  // New, Duplicate, Properties, Delete.
  return Rows().Items({"mPgn"_code, "mPgc"_code, "mPgp"_code, "mPgd"_code}).Line().Item(kPages).Take();
}
