// Brands and their models are rows. A row names only what differs from a plain HPGL cutter.
#pragma once

#include <optional>
#include <span>

#include "cutting/marks/Layouts.h"
#include "cutting/models/CutterValues.h"
#include "cutting/models/VyrnBladePresetManager.h"
#include "document/cut/VyrnCutMaterialPreset.h"

struct CutFrame;
struct Dialect;
struct EngraverModel;
namespace Dialects {
extern const Dialect kHpgl;
}

// The dialogs that a cut may lead through. They end with Answer::kOk or a CutAnswer (CutSession.h); any other code
// cancels.
enum class CutDialog : unsigned {
  Cut = 0x1,      // with kSave, the jobs have their save path
  NextJob = 0x2,  // between jobs: kCutJob or kStop; any other one passes the job over
  Settings = 0x4,
  TestCut = 0x8,  // else its device has a test, which asks for nothing
  SetOrigin = 0x10,
  ReplaceTool = 0x20,
  PrintCut = 0x40,       // Answer::kOk, kNextSheet, kLaserPass or kCalibrate
  PrintCutMarks = 0x80,  // with the same codes, for cutters that find the marks
  CalibrateEdit = 0x100,
  Engrave = 0x200,  // in place of Cut: Answer::kOk or kSave
  Usual = Cut | NextJob | Settings | SetOrigin | PrintCut | PrintCutMarks | CalibrateEdit,
};

// The controls that the cut dialogs show for a model.
enum class ModelFlags : unsigned {
  ModelList = 0x1,
  PortChooser = 0x2,
  CutModeList = 0x8,
  BladeList = 0x10,
  MultiCutList = 0x20,
  SpeedAndForce = 0x40,
  BladeOffsetBox = 0x400,
  OvercutBox = 0x800,
  SoftwareSpeedBox = 0x1000,
  PrintAndCut = 0x2000,
  CenterCutMode = 0x8000,
  AfterCutList = 0x10000,
  CutSelectionBox = 0x20000,
  SettingsButton = 0x40000,
  PortKindList = 0x80000,
  TestButton = 0x100000,
  SaveButton = 0x200000,
  QualityList = 0x400000,
  BladeOffsetList = 0x800000,
  OvercutList = 0x1000000,
  SpeedSlider = 0x2000000,
  ForceSlider = 0x4000000,
  MirrorBoxes = 0x10000000,
  OriginButton = 0x20000000,
};

enum class ModelFlags2 : unsigned {
  DepthLists = 0x1,
  PlungeAndLiftLists = 0x2,
  SecondSpeedList = 0x4,
  SpeedList = 0x8,
  PagesBox = 0x10,
  SecondSpeedSlider = 0x20,
  NoDirectOutput = 0x80,
  MatBox = 0x1000,
  MixedJobs = 0x2000,  // the cutter itself asks for blade and pen: a job has the lines of both
};

// What the dialog of the cutter's settings shows.
enum class DialogGroups : unsigned {
  Resolution = 0x1,
  Baud = 0x2,
  Marks = 0x4,
  Language = 0x10,
  BladeWidth = 0x40,
  Overcut = 0x80,
  OriginOffset = 0x100,
  CurveResolution = 0x200,
  ScorePressure = 0x1000,
  SimpleSpeed = 0x4000,
  Jog = 0x8000,
  StepSize = 0x200000,
  SecondTool = 0x400000,
  OriginReset = 0x800000,
  Firmware = 0x1000000,
  Sensitivity = 0x2000000,
  SegmentY = 0x4000000,
  BothSegments = 0x8000000,
  ToolSurface = 0x10000000,
};

// The device that speaks to a model: devices/Devices.cpp has a line for each.
enum class DeviceKind {
  None,
  Plotter,
  PlainHpgl,  // as Plotter, as its own protocol is not known
  AmCoZa,
  Brother,
  Eclips,
  Engraver,
  Graphtec,
  KnkForce,
  Kov,
  KovDesk,
  Madrel,
  MadrelPrinter,
  Pazzles,
  Roland,
  Saga,
  Silhouette,
  SilhouetteCameo,
  SilhouettePortrait,
  Trelwick,
  Wessmar,
};

enum class PadKind { Hpgl, Eclips, Eclips1, Eclips2, Silhouette, BlackCat };  // how the user moves the head

enum class MarkKind { None, ByHand, ByCutter };   // who finds the registration marks
enum class OvercutStyle { PastStart, BothEnds };  // PastStart: closed paths go on there; BothEnds: every path grows

struct SliderRange {
  long least = 1, most = 10;
};
enum class ToolRange { Speeds, Forces, Passes, Listed, Depths, Qualities };  // Listed: speeds from a list

struct SimpleStep {
  long value, upTo;  // the value that the step stands for, and the greatest value that is shown as this step
};

// How a speed or a force reads, and what the device is told.
struct ValueScale {
  FormatFor<long> format = "%d";
  long shownFactor = 1;
  long (*toDevice)(long value) = nullptr;        // null: the value itself
  CZR_String (*describe)(long value) = nullptr;  // in place of the format
  std::span<const SimpleStep> simple{};          // what sliders offer with useSimpleSpeed, counted from 1

  CZR_String Format(long value) const {
    return describe ? describe(value) : ZR_FormatText(format, value * shownFactor);
  }
  long ToDevice(long value) const { return toDevice ? toDevice(value) : value; }
  long ToSimple(long value) const;
  long FromSimple(long step) const;
};

struct UsualEffort {
  long speed, pressure;
};

struct MaterialRow {
  const char* name;
  long speed, pressure;
  ToolKind type = ToolKind::Cut;
  bool isDefault = false;
  // What it defines beside speed and force. With Blade it takes the custom pen, and with Abt that is switched on.
  PresetValues more = PresetValues::None;
  long multiCut = 1, plungeSpeed = 0, startDepth = 0, endDepth = 0, secondPressure = 0;
  std::optional<TextId> text{};  // in place of the name
};

struct BladeRow {
  const char* name;
  long offset, overcut;  // steps, or places in the model's lists
  BladeValues defined = BladeValues::Offset | BladeValues::Overcut;
  ToolKind type = ToolKind::Cut;
  bool isDefault = false;
};

struct StepSize {
  long steps;  // an inch
  const char* title;
};

struct LanguageRow {
  CommandLanguage language;
  const Dialect* dialect;
};

// Which of the values that only some makers have a model keeps in its file.
enum class ExtraValues { None, Cylinder, Orbit, KnkForce, Ecraft, Laser };

// Abt and Crs are options that files of presets have always had. No cutter is told of them.
inline constexpr PresetValues kUsualPresetValues = [] {
  using enum PresetValues;
  return Speed | Pressure | Blade | BladeOffset | Overcut | MultiCut | Abt | Crs | BladeDepth;
}();

// All that tells models apart but their names and ranges.
struct ModelTraits {
  DeviceKind device = DeviceKind::Plotter;
  const Dialect* dialect = &Dialects::kHpgl;
  CutDialog dialogs = CutDialog::Usual;
  ModelFlags flags{};
  ModelFlags2 flags2{};
  DialogGroups dialogGroups{};
  PortKinds portKinds = PortKinds::Usb;
  CutterValues defaults{};

  int originCorner = 3;  // of an upright mat: top left, top right, bottom left, bottom right
  Point (*axes)(const CutFrame& frame, Point steps) = nullptr;  // from the page's directions; null: those of HPGL
  bool copiesRunAlongX = false;                                 // a row of copies; else along the device's y
  bool allowsNegative = false;                                  // else coordinates below 0 are sent as 0
  bool compensatesItself = false;                               // for blade offset and overcut
  OvercutStyle overcutStyle = OvercutStyle::PastStart;
  bool takesMatSideways = false;  // a vertical mat as it is, and a horizontal one turned
  Point largestMat{};             // inches, upright; none: there is no limit, or the user sees it
  double widestMat = 0;           // inches that it takes across; 0: not known
  bool feedsRoll = false;         // of film, which is cut off behind the job; else it takes a mat or a sheet
  long squareMat = 0;             // who adds the cutter gets a mat with this side: thousandths of an inch; 0: keeps it

  PadKind pad = PadKind::Hpgl;
  bool keepsOrigin = false;   // the cutter knows where the user has put its origin; else the program does
  bool isSimplified = false;  // in its maker's edition the cut dialog has few pages, and each object a material
  bool secondHolderTakesPens = true;
  const char* notFoundWindow = "CZRNS_VyrnCutterNotFoundWindowController";  // which tells what to check

  MarkKind markKind = MarkKind::None;
  const MarkLayout* markLayout = &MarkLayouts::kPlain;
  bool scansWithJob = false;                     // the cutter is told of the marks at the head of the job
  std::optional<MarkPlacement> markPlacement{};  // none: that of the layout
  bool originAtPointer = false;                  // the user sets the origin with the laser, and not with the blade
  bool mapsInPerspective = false;                // from all four marks
  const char* scanHint = nullptr;  // the window with hints for scans that begin at the origin set on the cutter
  bool hasCamera = false;          // of its own
  bool printsSheets = false;       // and cuts them
  bool repeatsSheets = false;      // a job is sent once for each page that was asked for
  bool offersNextSheet = false;    // after each sheet; else the user begins anew

  long toolCount = 1;
  std::span<const char* const> toolNames{};
  bool gathersCuts = false;  // all that a tool cuts is one job
  long bladeOffset = 12, overcut = 40;
  UsualEffort cut{20, 10}, draw{10, 8};
  std::optional<long> secondPressure{};  // for scoring, where the model has one
  ValueScale speed{}, pressure{};

  std::span<const MaterialRow> materials{};  // none: "Cut" and "Pen", of the values above
  std::span<const BladeRow> blades{};        // none: "Blade" and "Pen"
  PresetValues presetValues = kUsualPresetValues;
  bool bladeListShowsOffsets = true;

  std::span<const StepSize> stepSizes{};     // to choose from, for both axes alike
  std::span<const LanguageRow> languages{};  // to choose from; the dialect above is for any other
  ExtraValues extras = ExtraValues::None;
  const char* address = nullptr;  // where it is on the network until the user says otherwise
  PortKind addressKind = PortKind::Tcp;

  bool IsEclips() const { return pad == PadKind::Eclips || pad == PadKind::Eclips1 || pad == PadKind::Eclips2; }
  bool Shows(const auto& row) const { return HasAny(flags, row.flag) || HasAny(flags2, row.flag2); }
};

struct CutterModel {
  const char* name;  // as users read it
  const ModelTraits* traits;
  SliderRange speeds{}, pressures{};
  const char* fileName = nullptr;           // null: its name. Models with the same one share their settings
  std::span<const UsbId> usbIds{};          // besides those of its brand
  const char* presetName = nullptr;         // in the names of its preset files; null: as in other files
  const EngraverModel* engraver = nullptr;  // a laser's

  const char* GetFileName() const { return fileName ? fileName : name; }
};

inline constexpr UsbId kFtdiBridge[] = {{0x0403, 0x6001}};

// How the cut dialog draws the machine around its material.
enum class Housing { None, Usual, Kov, KovDesk, Engraver };

// The colours and marks of its mat: canvas/mat/Makers.cpp has a row for each.
enum class MatLook {
  Plain,
  Grey,  // lines as the settings say
  GreyWithoutArrow,
  Koala,
  MyDigiDi,
  Gazelle,
  BlackCat,
  SilverBullet,
  Nalbrook,
  SkyBlue,
  Pazzles,
  Silhouette,  // with the model's name
  Eclips,
};

struct CutterMat {
  MatLook look;
  const char* name = nullptr;  // the name in the mat's corners; null: the company's
};

// The numbers by which CZR_VyrnCutterList::FindById knows a brand.
struct BrandIds {
  int id = 0, family = 0;
};

struct CutterBrand {
  const char* company;    // as users read it
  const char* shortName;  // in files; no two brands have the same
  BrandIds ids{};
  std::span<const CutterModel> models;
  CutterMat mat{MatLook::Grey};
  Housing housing = Housing::None;
  std::size_t firstModel = 0;
  std::span<const UsbId> usbIds = kFtdiBridge;  // in the order in which they are looked for
  CZR_DoubleRect margins{};                     // of the mat, which it cannot reach: inches
  const char* prefsName = nullptr;              // of its preference file; null: the company's

  bool IsLaser() const { return !models.empty() && models[0].traits->device == DeviceKind::Engraver; }
};
