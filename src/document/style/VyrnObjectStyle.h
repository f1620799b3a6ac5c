// The style that new objects take: fill and stroke of an object that is never shown.
#pragma once

#include "document/objects/ObjectPtr.h"

class CZR_VyrnObjectStyle {
 public:
  CZR_VyrnObjectStyle() { Reset(); }
  void Reset();
  CZR_VyrnObject& Get() { return *m_values; }  // its setters change the style

  void ApplyTo(CZR_VyrnObject& object) const;
  void ApplyStrokeTo(CZR_VyrnObject& object) const;
  void ApplyAsLineTo(CZR_VyrnObject& object) const;  // the stroke, and no fill
  void ApplyFillTo(CZR_VyrnObject& object) const;    // a gradient is fitted to the object

 private:
  ObjectPtr m_values;
};

CZR_VyrnObjectStyle& ZR_DefaultStyle();  // of new objects; the main thread changes it
