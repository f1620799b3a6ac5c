// What the document asks of folders above it. main() fills it in, a test what it needs; an empty entry means "none".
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
  CZR_DoubleRect margins{};  // inches
  int originCorner = 0;
  CZR_String name{}, modelName{};  // as files call it
};

struct ShadowShape {
  double distance = 0;  // 96 units an inch
  ShadowType corner{};
  double limit = 8;  // of pointed corners
};

struct DocumentHooks {
  std::function<CutterFrame()> cutter;
  std::function<std::unique_ptr<PageCodec>(CZR_VyrnDocument&)> codec;
  std::function<bool(CZR_VyrnDocument&, const CZR_Path&)> saveProject;  // recovered documents
  std::function<ObjectPtr(const CZR_VyrnObject&, const ShadowShape&)> shadow;
  std::function<PenPtr(const CZR_Color&)> closestPen;
  std::function<std::unique_ptr<CZR_UndoActionItem_Vyrn>(int kind)> textItem;
  // Of the current cutter, from any thread: its registration marks, and the element that projects have of them.
  std::function<std::vector<ObjectPtr>(const CZR_VyrnPage&, bool withNumbers)> regMarks;
  std::function<void(CZR_XmlWriter&)> writeMarkSettings;
  // Its letters take its place. True: it is still there, to be deleted together with others.
  std::function<bool(CZR_VyrnObject& text)> ungroupText;
};
DocumentHooks& ZR_DocumentHooks();
