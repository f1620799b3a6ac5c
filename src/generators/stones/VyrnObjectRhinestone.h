// Rhinestones: an object with a round hole for each stone, which is drawn with the stones in the holes. It is the
// result of an object's rhinestone effect, or a finished template from a file.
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
  void SetRhinestoneSettings(const CZR_VyrnRhinestoneSettings& settings);  // does not change the holes
  void AddStones(std::span<const Point> centers);

  bool CanBeCut() const override;
  void Transform(const CZR_Matrix& matrix, TransformFlags flags) override;  // if stretched, stones stay round
  void Draw(CZR_DrawContext& context, DrawFlags flags, const DrawColors& colors) const override;

  bool isSingle = false;  // true: a project says that this is a single stone, which is always there to be cut

 private:
  CZR_VyrnRhinestoneSettings m_settings;
  const StoneShape* m_shape = nullptr;
};
