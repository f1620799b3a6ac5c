// What the document needs of folders above it. The start fills it in, and a test what it needs; an
// empty entry is not there.
#pragma once

#include <functional>
#include <memory>

#include "core/files/Path.h"
#include "core/text/String.h"
#include "document/objects/Attributes.h"
#include "document/objects/ObjectPtr.h"
#include "geometry/Point.h"

class CZR_UndoActionItem_Vyrn;
class CZR_VyrnDocument;
class CZR_VyrnObject;
class CZR_VyrnPage;
class CZR_XmlWriter;
class PageCodec;

struct CutterFrame {
  CZR_DoubleRect margins{};        // inches
  int originCorner = 0;            // of an upright mat: 0 top left, 1 top right, 2 bottom left, 3 bottom right
  CZR_String name{}, modelName{};  // as files call the cutter
};

struct ShadowShape {
  double distance = 0;  // 96 units an inch
  ShadowType corner{};
  double limit = 8;  // a pointed corner reaches at most so many times the distance beyond the shape's own
};

struct DocumentHooks {
  std::function<CutterFrame()> cutter;
  std::function<std::unique_ptr<PageCodec>(CZR_VyrnDocument&)> codec;
  std::function<bool(CZR_VyrnDocument&, const CZR_Path&)> saveProject;  // for documents that are recovered
  std::function<ObjectPtr(const CZR_VyrnObject&, const ShadowShape&)> shadow;
  std::function<PenPtr(const CZR_Color&)> closestPen;
  std::function<PenPtr(const CZR_VyrnPen&)> findPen;  // the user's own pen of that set, name and color; null: none
  std::function<std::unique_ptr<CZR_UndoActionItem_Vyrn>(int kind)> textItem;
  // These ask the current cutter, from any thread: for its registration marks, with the numbers that are printed beside
  // some of them, and for the element that projects keep of them.
  std::function<std::vector<ObjectPtr>(const CZR_VyrnPage&, bool withNumbers)> regMarks;
  std::function<void(CZR_XmlWriter&)> writeMarkSettings;
  // Puts a text's letters in its place. True: the empty text is still there, for the caller to delete with others.
  std::function<bool(CZR_VyrnObject& text)> ungroupText;
};
DocumentHooks& ZR_DocumentHooks();
