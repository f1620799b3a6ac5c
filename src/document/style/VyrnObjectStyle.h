// The look that new objects take: fill and stroke of an object that is never shown.
#pragma once

#include <optional>

#include "document/objects/ObjectPtr.h"

class CZR_VyrnObjectStyle {
 public:
  CZR_VyrnObjectStyle();
  CZR_VyrnObject& Get() { return *m_values; }  // its setters change the style

  void ApplyTo(CZR_VyrnObject& object) const;
  void ApplyAsLineTo(CZR_VyrnObject& object) const;  // the stroke, and no fill
  void ApplyFillTo(CZR_VyrnObject& object) const;    // a gradient is fitted to the object

  std::optional<bool> keepsProportions{};  // as it was left; none: as the preferences have it

 private:
  void ApplyStrokeTo(CZR_VyrnObject& object) const;

  ObjectPtr m_values;
};

// Of a project: as the user last made a shape, or a text. It begins with the program's own.
struct NewLooks {
  NewLooks();

  CZR_VyrnObjectStyle shapes, texts;
};
