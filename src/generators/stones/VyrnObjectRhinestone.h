// Holes for stones, a sub-path each, which are shown with their stones in them. It is the result of an object's
// rhinestone settings, or a finished template that a file has brought.
#pragma once

#include "document/objects/VyrnObjectShape.h"
#include "generators/stones/Settings.h"

class StoneShape;

class CZR_VyrnObjectRhinestone : public CZR_VyrnObjectShape {
 public:
  CZR_VyrnObjectRhinestone() : CZR_VyrnObjectShape(ObjectKind::Stones) {}
  ObjectPtr CreateInstance() const override { return std::make_unique<CZR_VyrnObjectRhinestone>(); }
  ObjectPtr Duplicate(DuplicateFlags what, CopyFlags properties = CopyFlags::All) const override;

  const CZR_VyrnRhinestoneSettings& GetRhinestoneSettings() const { return m_settings; }
  void SetRhinestoneSettings(const CZR_VyrnRhinestoneSettings& settings);  // the holes stay
  void AddStones(std::span<const Point> centers);

  bool CanBeCut() const override;
  void Transform(const CZR_Matrix& matrix, TransformFlags flags) override;  // stretched, stones stay round
  void Draw(CZR_DrawContext& context, DrawFlags flags, const DrawColors& colors) const override;

  bool isSingle = false;  // it stands for one stone

 private:
  CZR_VyrnRhinestoneSettings m_settings;
  const StoneShape* m_shape = nullptr;
};
