// Pages and objects as XML for the tests of the document, which is built before the project files.
#pragma once

#include <string>

#include "document/DocumentHooks.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "document/objects/VyrnObjectShape.h"
#include "document/undo/PageCodec.h"
#include "document/undo/UndoActionItem_Vyrn.h"

class ExactCodec : public PageCodec {
 public:
  static void Install() {
    ZR_DocumentHooks().codec = [](CZR_VyrnDocument&) { return std::make_unique<ExactCodec>(); };
  }

  void WritePage(const CZR_VyrnPage& page, CZR_XmlWriter& writer) override {
    writer.WriteText("<page").WriteAttribute("name", page.GetName()).WriteAttribute("pg", page.GetNumber());
    ZR_WriteExactColor(writer, "color", page.GetColor());
    writer.WriteText(">");
    for (const ObjectPtr& object : page.GetRoot().GetChildren()) WriteObjectsBegin(*object, writer);
    writer.WriteText("</page>");
  }

  bool ReadPage(CZR_VyrnPage& page, const CZR_XmlElement& element) override {
    if (element.GetName() != "page") return false;
    page.SetNumber(element.GetAttribute("pg").GetLong());
    page.SetName(element.GetAttribute("name").GetText());
    page.SetColor(ZR_ReadExactColor(element.GetAttribute("color")));
    return ReadChildren(page.GetRoot(), element);
  }

  void WriteObjectsBegin(const CZR_VyrnObject& object, CZR_XmlWriter& writer) override {
    writer.WriteText("<object").WriteAttribute("id", object.GetId()).WriteAttribute("kind", int(object.GetKind()));
    ZR_WriteMatrix(writer, "matrix", object.GetTransform());
    ZR_ForEachAttribute([&]<class T>(const Attribute<T>& attribute) {
      const T& value = object.GetOwn(attribute);
      if constexpr (std::is_same_v<T, CZR_Color>) {
        ZR_WriteExactColor(writer, attribute.name, value);
      } else if constexpr (std::is_same_v<T, PivotPoint>) {
        ZR_WritePivot(writer, attribute.name, value);
      } else if constexpr (kIsRecord<T>) {
        if (value) writer.WriteAttribute(attribute.name, Records<T>().size());
        if (value) Records<T>().push_back(value);
      } else if constexpr (std::is_enum_v<T>) {
        writer.WriteAttribute(attribute.name, int(value));
      } else {
        writer.WriteAttribute(attribute.name, value);
      }
    });
    writer.WriteText(">");
    for (const auto& path : object.GetPathList().GetPaths()) {
      writer.WriteText("<path").WriteAttribute("closed", path->IsClosed());
      std::vector<double> numbers;
      for (const CZR_VyrnPathPoint* node : path->GetPoints()) {
        numbers.insert(numbers.end(), {double(node->IsAnchor()), double(node->GetNodeType()), double(node->shown),
                                       node->original.x, node->original.y});
      }
      ZR_WriteNumbers(writer, "nodes", numbers);
      writer.WriteText("/>");
    }
    for (const ObjectPtr& child : object.GetChildren()) WriteObjectsBegin(*child, writer);
    writer.WriteText("</object>");
  }

  ObjectPtr ReadObjectOfKind(std::string_view name, const CZR_XmlElement& element) override {
    if (name != "object") return nullptr;
    ObjectPtr object = Make(ObjectKind(element.GetAttribute("kind").GetLong()));
    ReadPaths(*object, element);
    if (!ReadChildren(*object, element)) return nullptr;
    object->SetId(element.GetAttribute("id").GetLong());
    CZR_Matrix matrix;
    if (!ZR_ReadMatrix(element.GetAttribute("matrix"), matrix)) return nullptr;
    object->SetMatrix(matrix, TransformFlags::Store | TransformFlags::MatrixOnly);
    ZR_ForEachAttribute([&]<class T>(const Attribute<T>& attribute) {
      const CZR_XmlElement value = element.GetAttribute(attribute.name);
      if constexpr (std::is_same_v<T, CZR_Color>) {
        object->SetOwn(attribute, ZR_ReadExactColor(value));
      } else if constexpr (std::is_same_v<T, PivotPoint>) {
        object->SetOwn(attribute, ZR_ReadPivot(value));
      } else if constexpr (kIsRecord<T>) {
        object->SetOwn(attribute, value ? Records<T>().at(value.GetLong()) : nullptr);
      } else if constexpr (std::is_same_v<T, CZR_String>) {
        object->SetOwn(attribute, value.GetText());
      } else if constexpr (std::is_same_v<T, bool>) {
        object->SetOwn(attribute, value.GetBool());
      } else {
        object->SetOwn(attribute, static_cast<T>(value.GetDouble()));
      }
    });
    return object;
  }

 private:
  template <class T>
  static constexpr bool kIsRecord = std::is_convertible_v<std::nullptr_t, T> && !std::is_same_v<T, CZR_String>;
  // Gradients, pens and the like are written as their place in this list of the process.
  template <class T>
  static std::vector<T>& Records() {
    static std::vector<T> records;
    return records;
  }

  static ObjectPtr Make(ObjectKind kind) {
    if (kind == ObjectKind::Group) return std::make_unique<CZR_VyrnObjectGroup>();
    if (kind == ObjectKind::Folder) return std::make_unique<CZR_VyrnObjectGroupFolder>();
    return std::make_unique<CZR_VyrnObjectShape>();
  }

  bool ReadChildren(CZR_VyrnObject& parent, const CZR_XmlElement& element) {
    std::vector<PlacedChild> children;
    for (const CZR_XmlElement& child : element.GetChildren()) {
      if (child.GetName() == "path") continue;
      children.push_back({children.size(), ReadObjectOfKind(child.GetName(), child)});
      if (!children.back().object) return false;
    }
    parent.PutBackChildren(std::move(children));  // which keeps the colours of their layers
    return true;
  }

  static void ReadPaths(CZR_VyrnObject& object, const CZR_XmlElement& element) {
    for (const CZR_XmlElement& child : element.GetChildren()) {
      if (child.GetName() != "path") continue;
      auto path = std::make_unique<CZR_VyrnPath>();
      const std::vector<double> n = ZR_ReadNumbers(child.GetAttribute("nodes"));
      for (std::size_t i = 0; i + 4 < n.size(); i += 5) {
        path->AddPoint({n[i + 3], n[i + 4]}, n[i] != 0 ? PointKind::Anchor : PointKind::Control,
                       NodeType(int(n[i + 1])))
            .shown = n[i + 2] != 0;
      }
      path->SetClosed(child.GetAttribute("closed").GetBool());
      path->RecomputeBounds();
      object.GetPathList().AddPath(std::move(path));
    }
  }
};
