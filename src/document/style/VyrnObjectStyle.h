// The fill and stroke that new objects get. It keeps them in an object that is never shown.
#pragma once

#include <optional>

#include "document/objects/ObjectPtr.h"

class CZR_VyrnObjectStyle {
 public:
  CZR_VyrnObjectStyle();
  CZR_VyrnObject& Get() { return *m_values; }  // its setters change the style

  void ApplyTo(CZR_VyrnObject& object) const;
  void ApplyAsLineTo(CZR_VyrnObject& object) const;  // gives it the stroke, and no fill
  void ApplyFillTo(CZR_VyrnObject& object) const;    // a gradient is fitted to the object

  // As the user last left the switch for such objects; none: as the settings say.
  std::optional<bool> keepsProportions{};

 private:
  void ApplyStrokeTo(CZR_VyrnObject& object) const;

  ObjectPtr m_values;
};

// A project's looks for new objects: as the user last made a shape, and a text. A new project
// begins with the program's own.
struct NewLooks {
  NewLooks();

  CZR_VyrnObjectStyle shapes, texts;
};
