#include "pathops/VyrnObjectSweep.h"

#include "document/objects/VyrnObject.h"

ObjectPtr ZR_SweptOutline(const CZR_VyrnObject& object, double distance, Sweep::Join join) {
  constexpr double kFlatness = 0.03, kMiterLimit = 160;
  if (!ZR_IsInReach(object.GetPathList())) return nullptr;
  ObjectPtr result = ZR_NewShape();
  ZR_AddOutline(object, *result, RenderFlags::None);
  Sweep::Path path;
  for (const auto& each : result->GetPathList().GetPaths()) path.Add(*each);
  path.Convert(kFlatness);
  Sweep::Shape shape(path.GetPolylines());
  shape.SweepFrom(shape, Sweep::FillRule::EvenOdd);
  shape.BuildOffset(shape, join, distance, kMiterLimit);
  shape.SweepFrom(shape, Sweep::FillRule::Positive);
  shape.TraceToPath(path);
  result->ClearPaths();
  path.AddTo(result->GetPathList());
  return result->GetPathCount() > 0 ? std::move(result) : nullptr;
}
