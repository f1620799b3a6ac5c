// The plain values of a model that its user can change. A model's row holds one with its defaults.
#pragma once

#include <array>
#include <optional>

#include "cutting/transports/VyrnDevicePort.h"
#include "geometry/Point.h"

using Steps = CZR_Point<long>;  // of a device

enum class CutMode : int { Wysiwyg, Origin, Center };  // as on the mat; from the origin on; around the origin
enum class CommandLanguage : int { Custom, Hpgl, Dmpl, Gpgl };
enum class AfterCut : int { Nothing, Rewind, Advance, AdvanceAndRewind, AdvanceAndCutOff };
enum class CurveResolution : int { Low, Normal, High };
enum class MeasuredOn : int { AnyMat, VerticalMat, HorizontalMat };
enum class JogStep : int { Tiny, Small, Normal, Fast, Inch };

// The values of cutters that turn a cylinder, and find their marks with a camera. Files keep them; no job uses them.
struct CylinderValues {
  enum Mode : int { Flat, Engrave, Cut };

  Mode mode = Flat;
  bool isAttached = false, hasMotorOn = false;
  double diameter = 1;  // inches
  bool isCalibrated = false;
  std::array<Steps, 2> zeroOffsets{{{-1638, 225}, {-1638, 225}}};
};

struct EcraftValues {
  enum Paper : int { Tray, Roll };
  enum Lines : int { AsSet, CutAll, DrawAll };
  enum Firmware : int { First, Second };

  Paper paper = Tray;
  Lines lines = AsSet;
  Firmware firmware = Second;
};

struct CutterValues {
  long nominalSteps = 1016;        // an inch: the chosen resolution
  Steps stepsPerInch{1016, 1016};  // along the mat's width and height
  MeasuredOn measuredOn =
      MeasuredOn::AnyMat;  // the mat on which the steps were measured: on a turned one they change places
  CommandLanguage language = CommandLanguage::Custom;
  CurveResolution curveResolution = CurveResolution::Normal;
  long bladeWidth = 28, leastAngle = 33;  // files keep them; blades are compensated for by the values of each tool

  std::optional<CutMode> cutMode = CutMode::Wysiwyg;  // none, on a roll: see CZR_VyrnCutterSettings::GetCutMode
  AfterCut afterCut = AfterCut::Rewind;
  double advance = 1;         // inches
  bool separatePens = false;  // a job for each pen
  bool useMat = true;

  Steps originOffset{};         // of the blade from the machine's origin
  Steps laserOffset{572, 952};  // of the pointer from the blade
  Steps secondToolOffset{};
  static constexpr long kDeepest = 670;  // where the tools of a KNK Force can go
  long toolSurfaceHeight = 300;          // on the way there: cuts can be as deep as what is left

  bool useSoftwareSpeed = false;  // speed and force are sent, not set on the cutter
  bool useSimpleSpeed = false, useMoveSpeed = false;
  long moveSpeed = 5, scorePressure = 5, previewSpeed = 5;
  long commSpeed = 2;                  // of the line, from 0 to 2: files keep it, and no job uses it
  long jogNormal = 50, jogFast = 300;  // steps

  PortKind portKind = PortKind::Usb;
  LineSettings line{};

  CylinderValues cylinder{};
  EcraftValues ecraft{};
  bool startsAtOnce = false;  // a laser does, without a key on it: only the laser itself says so, no project
};
