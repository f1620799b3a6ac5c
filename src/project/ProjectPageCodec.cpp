#include "project/ProjectPageCodec.h"

#include <algorithm>
#include <mutex>

#include "project/elements/CutPlanElement.h"
#include "project/elements/ObjectTree.h"
#include "project/elements/PageElements.h"

namespace {

// Whether an object can be read on any thread: it needs no fonts, pictures or other objects.
bool IsPlainShape(CZR_XmlElement element) {
  return element.GetName() == "shape" && std::ranges::all_of(element.GetChildren(), [](CZR_XmlElement part) {
           return part.GetName() == "transform" || part.GetName() == "path_list";
         });
}

class ProjectPageCodec : public PageCodec {
 public:
  void WritePage(const CZR_VyrnPage& page, CZR_XmlWriter& writer) override {
    FieldWriter fields(writer, Format::Exact);
    ZR_WritePage(page, fields);
  }
  bool ReadPage(CZR_VyrnPage& page, const CZR_XmlElement& element) override {
    CZR_VyrnVyrpState state(Format::Exact);
    ZR_ReadPage(page, element, state);
    return state.leftOut == 0;
  }
  void WriteObjectsBegin(const CZR_VyrnObject& object, CZR_XmlWriter& writer) override {
    FieldWriter fields(writer, Format::Exact);
    ZR_WriteObject(object, fields);
  }
  ObjectPtr ReadObjectOfKind(std::string_view, const CZR_XmlElement& element) override {
    std::unique_lock others(m_others, std::defer_lock);
    if (!IsPlainShape(element)) others.lock();
    CZR_VyrnVyrpState state(Format::Exact);
    ObjectPtr object = ZR_ReadObject(element, state);
    return state.leftOut == 0 ? std::move(object) : nullptr;
  }
  CZR_String WriteCutPlan(const CutPlan& plan) override { return ZR_WriteCutPlan(plan); }
  void ReadCutPlan(const CZR_String& text, CutPlan& plan) override { ZR_ReadCutPlan(text, plan); }

 private:
  std::mutex m_others;  // objects other than plain shapes are read one at a time
};

}  // namespace

std::unique_ptr<PageCodec> ZR_MakePageCodec(CZR_VyrnDocument&) { return std::make_unique<ProjectPageCodec>(); }
