#include "canvas/MatCursors.h"

#include <array>

const CZR_Cursor* ZR_GetMatCursor(MatCursor cursor) {
  // By the numbers of MatCursor. Each picture is followed by its hot spot.
  static constexpr std::array<CZR_Cursor, 32> cursors{{
      {},
      {"cursor_arrowmove.svg", 1, 1},
      {"cursor_arrownode.svg", 1, 1},
      {"cursor_nodeedge.svg", 1, 1},
      {"cursor_nodemove.svg", 1, 1},
      {"cursor_cross.svg", 12, 12},
      {"cursor_bez.svg", 5, 0},
      {"cursor_bezadd.svg", 5, 0},
      {"cursor_bezminus.svg", 5, 0},
      {"cursor_beznode2.svg", 5, 0},
      {"cursor_beznode.svg", 5, 0},
      {"cursor_bezx.svg", 5, 0},
      {"cursor_hand.svg", 8, 8},
      {"cursor_arrowdrag.svg", 1, 1},
      {"cursor_ns.svg", 8, 8},
      {"cursor_we.svg", 8, 8},
      {"cursor_nw_se.svg", 8, 8},
      {"cursor_ne_sw.svg", 8, 8},
      {"cursor_text.svg", 8, 8},
      {"cursor_textvert.svg", 8, 8},
      {"cursor_textpath.svg", 8, 8},
      {"cursor_zoomin.svg", 8, 8},
      {"cursor_zoomout.svg", 8, 8},
      {"cursor_dropper.svg", 1, 16},
      {"cursor_rotatetl.svg", 8, 8},
      {"cursor_skewt.svg", 8, 8},
      {"cursor_rotatetr.svg", 8, 8},
      {"cursor_skewr.svg", 8, 8},
      {"cursor_rotatebr.svg", 8, 8},
      {"cursor_skewb.svg", 8, 8},
      {"cursor_rotatebl.svg", 8, 8},
      {"cursor_skewl.svg", 8, 8},
  }};
  const CZR_Cursor& found = cursors[static_cast<std::size_t>(cursor)];
  return found.picture ? &found : nullptr;
}
