// The lists in which colours, layers and tiles are ticked and put in order.
#pragma once

#include <map>

#include "canvas/preview/KeptPreview.h"
#include "core/MoveToGap.h"
#include "cutting/dialogs/cut/RowList.h"
#include "cutting/jobs/CutGroups.h"
#include "document/cut/VyrnTilingData.h"

class CZR_VyrnCutter;
class CZR_VyrnPage;

// Each row has a picture of its objects, which is drawn once.
class CutList : public RowList {
 public:
  void Refill() {  // its rows have changed
    m_pictures.clear();
    Reload();
  }

 protected:
  explicit CutList(long rowHeight) : RowList(rowHeight, TickedAndOrdered) {}
  virtual void AddObjectsOf(std::size_t row, CZR_VyrnObjectPreviewPainter& painter) const = 0;
  void DrawPicture(CZR_DrawContext& context, std::size_t row, const CZR_DoubleRect& frame);

  template <class Row>
  void Move(std::vector<Row>& rows, std::size_t from, std::size_t gap) {
    if (gap == from || gap == from + 1 || !ZR_MoveToGap(rows, from, gap)) return;
    m_pictures.clear();
    if constexpr (requires { &Row::isPlaced; }) {
      for (Row& row : rows) row.isPlaced = true;
    }
  }

 private:
  std::map<std::size_t, CZR_DrawContext> m_pictures;
};

class CZR_VyrnControlCutColors : public CutList {
 public:
  explicit CZR_VyrnControlCutColors(CUT_COLOR_GROUPS& colors) : CutList(32), m_groups(colors.groups) {}

 private:
  std::size_t GetRowCount() const override { return m_groups.size(); }
  bool IsTicked(std::size_t row) const override { return m_groups[row].selected; }
  void SetTicked(std::size_t row, bool isTicked) override { m_groups[row].selected = isTicked; }
  void MoveRow(std::size_t from, std::size_t gap) override { Move(m_groups, from, gap); }
  void DrawRow(CZR_DrawContext& context, std::size_t row, const CZR_DoubleRect& rect) override;
  void AddObjectsOf(std::size_t row, CZR_VyrnObjectPreviewPainter& painter) const override;

  std::vector<CUT_COLOR_GROUP>& m_groups;
};

class CZR_VyrnControlCutLayers : public CutList {
 public:
  CZR_VyrnControlCutLayers(CUT_MATERIAL_PRESET_GROUPS& layers, const CZR_VyrnCutter& cutter)
      : CutList(32), m_groups(layers.groups), m_cutter(cutter) {}

 private:
  std::size_t GetRowCount() const override { return m_groups.size(); }
  bool IsTicked(std::size_t row) const override { return m_groups[row].selected; }
  void SetTicked(std::size_t row, bool isTicked) override { m_groups[row].SetSelected(isTicked); }
  void MoveRow(std::size_t from, std::size_t gap) override { Move(m_groups, from, gap); }
  void DrawRow(CZR_DrawContext& context, std::size_t row, const CZR_DoubleRect& rect) override;
  void AddObjectsOf(std::size_t row, CZR_VyrnObjectPreviewPainter& painter) const override;

  std::vector<CUT_MATERIAL_PRESET_GROUP>& m_groups;
  const CZR_VyrnCutter& m_cutter;
};

// This list and the preview below change the page's tiles at once.
class CZR_VyrnControlCutTiles : public CutList {
 public:
  explicit CZR_VyrnControlCutTiles(CZR_VyrnPage& page);

 private:
  std::size_t GetRowCount() const override { return m_tiling.tiles.size(); }
  bool IsTicked(std::size_t row) const override { return m_tiling.tiles[row].active; }
  void SetTicked(std::size_t row, bool isTicked) override { m_tiling.tiles[row].active = isTicked; }
  void MoveRow(std::size_t from, std::size_t gap) override { Move(m_tiling.tiles, from, gap); }
  void DrawRow(CZR_DrawContext& context, std::size_t row, const CZR_DoubleRect& rect) override;
  void AddObjectsOf(std::size_t row, CZR_VyrnObjectPreviewPainter& painter) const override;

  const CZR_VyrnPage& m_page;
  CZR_VyrnTilingData& m_tiling;
};

// A click switches a tile on or off.
class CZR_VyrnControlCutTilePreview : public KeptPreview {
 public:
  CZR_VyrnControlCutTilePreview(CZR_VyrnTilingData& tiling, RowList& list) : m_tiling(tiling), m_list(list) {}
  void OnMouseDown(const MouseEvent& event) override;

 private:
  void DrawLive(CZR_DrawContext& context) override {
    ZR_DrawTiles(context, GetFit(), m_tiling, m_list.GetSelectedRow());
  }

  CZR_VyrnTilingData& m_tiling;
  RowList& m_list;
};
