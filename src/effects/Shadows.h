// Shadows: each makes one new object that goes behind the selection. Settings are in inches.
#pragma once

#include <array>
#include <functional>
#include <optional>

#include "core/color/Color.h"
#include "effects/Warp.h"
#include "pathops/Inputs.h"

struct Backdrop {
  ObjectPtr object{};
  Fx::Fault fault = Fx::Fault::None;  // why there is no object
};

// The visible parts of some objects, which must not change while it lives.
class Foreground {
 public:
  explicit Foreground(ObjectSpan objects);

  ObjectSpan GetPieces() const { return m_pieces; }
  const CZR_DoubleRect& GetBounds() const { return m_bounds; }  // units
  const CZR_VyrnObject* GetArea();                              // the area of all in one shape; null: there is none
  const CZR_VyrnObject* GetGrownArea(double distance);          // units; null: there is none
  ObjectPtr RemoveFrom(const CZR_VyrnObject& shape);            // the shape without that area; null: nothing is left
  // Keeps what `make` gave for these values, and gives it again while they stay: most changes in
  // a dialog are to colours.
  using Values = std::array<double, 4>;
  const Backdrop& GetSolid(const Values& values, const std::function<Backdrop()>& make);

 private:
  std::vector<ObjectPtr> m_parts;  // visible parts of clipped objects
  ObjectList m_pieces;
  CZR_DoubleRect m_bounds{};
  ObjectPtr m_area, m_grown;
  double m_grownBy = 0;
  Backdrop m_solid;
  std::optional<Values> m_solidOf;
};

enum class Purpose { Preview, Result };  // a preview keeps the foreground, and all its nodes

struct CZR_VyrnFxDropShadowSettings {
  double xOffset = 0.1, yOffset = 0.1;
  double inset = 0;  // a gap between the artwork and its shadow
  CZR_Color color{0.5, 0.5, 0.5};
  bool removeForeground = false;
};

// The artwork stands on its bottom edge, and a lamp casts its shadow on the ground.
struct CZR_VyrnFxCastShadowSettings {
  double lightX = 2, lightY = 2;  // the lamp, from the middle of the artwork's top edge, to the right and upwards
  double lightZ = 2;  // how far the lamp is in front of the artwork; if not above 0, the shadow is folded down
  double viewZ = 2;   // how far the eye is in front of the artwork
  CZR_Color color{0.5, 0.5, 0.5};
  bool removeForeground = true;
};

Backdrop ZR_MakeBackdrop(const CZR_VyrnFxDropShadowSettings& shadow, Foreground& foreground, Purpose purpose);
Backdrop ZR_MakeBackdrop(const CZR_VyrnFxCastShadowSettings& shadow, Foreground& foreground, Purpose purpose);
PointMap ZR_MakeProjection(const CZR_VyrnFxCastShadowSettings& shadow, const CZR_DoubleRect& box);

// Puts the object directly behind the backmost selected object or, if that is in a group, behind the group. Something
// must be selected, and an edit open.
void ZR_PutBehindSelection(CZR_VyrnPage& page, ObjectPtr object);
