/*
 * Builds the windows that ask how a page is exported, one class for svg and pdf and another for
 * the picture formats and eps, and hooks them into the exporter table. A window works on its own
 * copy of the options, read from the settings when it is built and written back on OK. Ask must
 * put its proposals into that copy before the window opens, since the fields are filled from it.
 * The caller gets back just the parts to export; the other answers travel through the settings.
 */
#include "raster/dialogs/ExportOptionsDialogs.h"

#include "canvas/preview/VyrnControlPreview.h"
#include "core/MessageBox.h"
#include "core/settings/groups/FileSettings.h"
#include "core/settings/groups/ViewSettings.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/CutPlan.h"
#include "formats/base/Formats.h"
#include "output/CutLines.h"
#include "output/VyrnImageExporter.h"
#include "raster/dialogs/ListTexts.h"
#include "ui/FieldsDialog.h"
#include "ui/controls/ControlStaticText.h"
#include "workspace/DisplayUnit.h"

namespace Text {
constexpr TextId kExportOptions{2921}, kTooManyPixels{12021};
constexpr TextId kPatternFills{12207};
// Seven texts from 12200 on end at 12206, directly below kPatternFills, so an eighth resolution
// would need other numbers.
constexpr TextId kUnitsPerInch{12200}, kResolutions{12210}, kBackgrounds{12220};  // the first items of lists
constexpr TextId kNothingCutThrough{12022};
}  // namespace Text

namespace {

constexpr Code kResolution = "mDpi"_code, kRefreshPreview = "bPrv"_code;

// Gives `visit` each option with the setting that keeps it. The caller decides which of both takes over the other. The
// settings are named as in their file.
void ForEachSetting(auto& options, auto visit) {
  // Loading and storing share this list, so a new option needs one line here to be remembered.
  // Options without a line, such as selectionOnly, start afresh in the next window.
  FileSettings& settings = ZR_Settings<FileSettings>();
  visit(options.dpi, settings.export_dpi);
  visit(options.wantsRegMarks, settings.export_reg_marks);
  visit(options.designSpace, settings.export_svg_ds);
  visit(options.cutContour, settings.export_pdf_vw);
  visit(options.transparent, settings.export_bg_transparent);
  visit(options.background, settings.export_bg_color);
  visit(options.crop, settings.export_crop);
  visit(options.border.x, settings.export_crop_bx);
  visit(options.border.y, settings.export_crop_by);
  visit(options.hasShadow, settings.export_drop_shadow);
  visit(options.shadow.color, settings.export_drop_shadow_color);
  visit(options.shadow.offset.x, settings.export_drop_shadow_x);
  visit(options.shadow.offset.y, settings.export_drop_shadow_y);
  visit(options.shadow.opacity, settings.export_drop_shadow_opacity);
  visit(options.shadow.blur, settings.export_drop_shadow_blur);
  visit(options.shadow.perLayer, settings.export_drop_shadow_layers);
}

// The position in this array is also the item in the list, so the texts must keep the same order.
// Item 0 must stay 72, because FollowDesignSpace picks it by position.
constexpr long kResolutions[] = {72, 90, 96, 150, 172, 300, 600};

// What the windows for drawings and for pictures have in common.
class OptionsDialog : public FieldsDialog {
 public:
  // Gives nothing unless the window ends with OK. The options themselves are stored by
  // UpdateDataFromControls, not here.
  std::optional<ExportParts> Ask(std::string_view layout, const CZR_VyrnPage& page) {
    // Marks are ticked if the mat has them, whatever another drawing was exported with: a sheet without them cannot be
    // cut.
    m_options.wantsRegMarks = page.printed || page.GetDocument().GetCutPlan().showsMarks;
    // Must come after the marks are set, because the window for pictures looks at them for its
    // proposal. This replaces the resolution read from export_dpi.
    m_options.dpi = ProposeResolution();
    if (DoModal(layout) != Answer::kOk) return std::nullopt;
    return m_options.selectionOnly ? ExportParts::Selected : ExportParts::All;
  }

 protected:
  using FieldsDialog::FieldsDialog;

  // Drawings and pictures each remember a resolution of their own, so that a choice for one does
  // not turn up in the other.
  virtual long ProposeResolution() const = 0;

  void AddCommonFields(TextId resolutions) {
    SetTitle(CZR_String(Text::kExportOptions));
    // A resolution that is not in the list falls back to the first item: 96 selects item 2, but
    // 120 selects item 0 and becomes 72.
    const auto found = std::ranges::find(kResolutions, m_options.dpi);
    ChooseResolution(found == std::end(kResolutions) ? 0 : int(found - kResolutions));
    AddList(kResolution, m_resolution, ZR_TextsFrom(resolutions, std::size(kResolutions)),
            [this] { ChooseResolution(m_resolution); });
    AddCheck("cRgm"_code, m_options.wantsRegMarks);
    AddCheck("cSel"_code, m_options.selectionOnly);
  }
  // Keeps the list item and the resolution in step; setting one without the other would export
  // with a value that the list does not show. The item must lie from 0 to 6.
  void ChooseResolution(int item) {
    m_resolution = item;
    m_options.dpi = kResolutions[item];
  }
  // The fields are taken over first. If one is refused, the shared options are not stored.
  bool UpdateDataFromControls() override {
    if (!FieldsDialog::UpdateDataFromControls()) return false;
    ZR_KeepExportOptions(m_options);
    return true;
  }

  // A copy, so that cancelling leaves the stored options as they were. Being in the base class, it
  // is filled before the constructors of derived windows read or change it.
  CZR_VyrnImageExportOptions m_options = ZR_GetExportOptions();

 private:
  int m_resolution = 0;
};

enum class VectorFormat { Svg, Pdf };

// One layout serves both formats: the box for design space belongs to svg, the one for cut
// contours to pdf.
class CZR_VyrnExportImageOptionsDialog : public OptionsDialog {
 public:
  explicit CZR_VyrnExportImageOptionsDialog(VectorFormat format) : m_format(format) {}

 protected:
  long ProposeResolution() const override { return ZR_Settings<FileSettings>().export_drawing_dpi; }
  bool UpdateDataFromControls() override {
    // Kept beside export_dpi, which the base class overwrites with the resolution of whichever
    // window was confirmed last.
    ZR_Settings<FileSettings>().export_drawing_dpi = m_options.dpi;
    return OptionsDialog::UpdateDataFromControls();
  }
  void InitControls() override {
    const bool isSvg = m_format == VectorFormat::Svg;
    // Both lists stand for the same numbers in kResolutions; just the wording differs between the
    // formats.
    AddCommonFields(isSvg ? Text::kUnitsPerInch : Text::kResolutions);
    AttachControls({{"sDpi"_code, &m_resolutionLabel}});
    if (!isSvg) m_resolutionLabel.SetText(CZR_String(Text::kPatternFills));
    AddCheck("cDsp"_code, m_options.designSpace, [this] { FollowDesignSpace(); });
    ShowWhen("cDsp"_code, [this] { return m_format == VectorFormat::Svg; });
    AddCheck("cCtc"_code, m_options.cutContour);
    ShowWhen("cCtc"_code, [this] { return m_format == VectorFormat::Pdf; });
    // While design space is ticked the resolution is locked, so that nobody can choose one other
    // than 72.
    EnableWhen(kResolution, [this] { return !IsForDesignSpace(); });
    // The box may be ticked already from the last export, so the resolution must follow at once: a
    // proposed 300 becomes 72 before the window is used.
    FollowDesignSpace();
  }

 private:
  // The format is checked too, because designSpace may still be set from an earlier svg export and
  // must not force a pdf to 72.
  bool IsForDesignSpace() const { return m_format == VectorFormat::Svg && m_options.designSpace; }
  void FollowDesignSpace() {  // programs for design space read 72 dots an inch
    if (IsForDesignSpace()) ChooseResolution(0);
  }

  VectorFormat m_format;
  CZR_ControlStaticText m_resolutionLabel;
};

// Opaque formats offer no transparent background. Eps turns off the choices of background, crop
// and shadow.
enum class PictureFormat { Opaque, WithAlpha, Eps };

class CZR_VyrnExportImageOptionsDialog4 : public OptionsDialog {
 public:
  CZR_VyrnExportImageOptionsDialog4(const CZR_VyrnPage& page, PictureFormat format)
      : OptionsDialog(ZR_GetDisplayUnit(page.GetDocument())),
        m_page(page),
        m_format(format),
        m_isTransparent(format == PictureFormat::WithAlpha && m_options.transparent) {
    // Runs after the base class has read the stored colour and replaces it, so OK also stores the
    // colour of the mat.
    if (ZR_Settings<ViewSettings>().use_mat_bg_color) m_options.background = page.GetColor();  // as on the mat
  }

  // Works whether or not the preview follows changes by itself.
  bool OnCommand(Code command) override {
    if (command != kRefreshPreview) return OptionsDialog::OnCommand(command);
    RefreshPreview();
    return true;
  }

 protected:
  void InitControls() override {
    AddCommonFields(Text::kResolutions);
    AttachControls({{"uPrv"_code, &m_preview}, {"sPix"_code, &m_pixels}});
    m_pixels.Show(HasPixels());
    // This tick is not stored, so each new window starts with the automatic preview on.
    AddCheck("cPrv"_code, m_isAutoPreview);
    // Only PNGs can be transparent. In the windows of other formats, m_options.transparent keeps the answer for PNGs.
    AddList("mBgt"_code, m_isTransparent,
            ZR_TextsFrom(Text::kBackgrounds, m_format == PictureFormat::WithAlpha ? 2 : 1),
            [this] { m_options.transparent = m_isTransparent; });
    AddColor("bBgc"_code, m_options.background);
    ShowWhen("bBgc"_code, [this] { return !m_isTransparent; });

    // `min` is where the arrows stop, and `least` the least that may be typed.
    constexpr FieldRange kBorder{.min = 0, .step = 0.5, .least = 0, .reverts = true};
    AddCheck("cCrp"_code, m_options.crop);
    AddLength("eBrx"_code, m_options.border.x, kBorder);
    AddLength("eBry"_code, m_options.border.y, kBorder);
    // A border is measured around the cropped artwork, so without cropping its fields are off.
    for (const Code code : {"eBrx"_code, "eBry"_code})
      EnableWhen(code, [this] { return HasPixels() && m_options.crop; });

    DropShadow& shadow = m_options.shadow;
    AddCheck("cShd"_code, m_options.hasShadow);
    AddCheck("cLay"_code, shadow.perLayer);
    AddLength("eShx"_code, shadow.offset.x, {.step = 0.1});
    AddLength("eShy"_code, shadow.offset.y, {.step = 0.1});
    AddPercent("eSha"_code, shadow.opacity, {.min = 0, .decimals = 1, .least = 0, .most = 100, .reverts = true});
    AddNumber("eShb"_code, shadow.blur, {.min = 0, .decimals = 2, .least = 0, .reverts = true});
    AddColor("bShc"_code, shadow.color);
    for (const Code code : {"cLay"_code, "eShx"_code, "eShy"_code, "eSha"_code, "eShb"_code, "bShc"_code})
      EnableWhen(code, [this] { return HasPixels() && m_options.hasShadow; });
    // For eps these four are off, and with them the fields that depend on cropping and shadow.
    for (const Code code : {"mBgt"_code, "bBgc"_code, "cCrp"_code, "cShd"_code})
      EnableWhen(code, [this] { return HasPixels(); });
  }

  void SetupControls() override {
    ShowPixels();
    RefreshPreview();
  }

  void OnValueChanged(Code code) override {
    ShowPixels();
    // The size in pixels follows the resolution, but the preview has a resolution of its own, so
    // drawing it again would show nothing new.
    if (m_isAutoPreview && code != kResolution) RefreshPreview();
  }

  long ProposeResolution() const override {
    // Marks raise a lower resolution to 300 and leave a higher one alone: 150 becomes 300, while
    // 600 stays. Without marks, or for eps, the kept value is proposed as it is.
    constexpr long kSharpPrint = 300;
    const long kept = ZR_Settings<FileSettings>().export_picture_dpi;
    return HasPixels() && m_options.wantsRegMarks ? std::max(kept, kSharpPrint) : kept;
  }

  bool UpdateDataFromControls() override {
    // The size is checked before anything is stored, so a refused resolution is not remembered.
    // Eps skips the check, as its size in pixels does not matter.
    const CZR_VyrnImageExporter exporter(m_page, m_options);
    if (!HasPixels() || !exporter.IsTooLarge()) {
      ZR_Settings<FileSettings>().export_picture_dpi = m_options.dpi;
      return OptionsDialog::UpdateDataFromControls();
    }
    const auto [width, height] = exporter.GetPixelSize();
    ZR_MessageBoxById(Text::kTooManyPixels, width, height, exporter.kLongestSide);
    return false;
  }

 private:
  bool HasPixels() const { return m_format != PictureFormat::Eps; }

  // Measures with the chosen options, not with the reduced ones of the preview, so the text tells
  // the size of the file.
  void ShowPixels() {
    const auto [width, height] = CZR_VyrnImageExporter(m_page, m_options).GetPixelSize();
    m_pixels.SetText(ZR_FormatText("%d × %d px", width, height));
  }

  // The preview has always been that of a file with 96 dots an inch, also in its blur. That of a long mat has fewer
  // dots, since it is shown shrunk anyway, but looks the same.
  void RefreshPreview() {
    constexpr long kDpi = 96, kLongestSide = 2400;
    // Changes below go to a copy; otherwise the lower resolution and the blur of the preview would
    // end up in the export.
    CZR_VyrnImageExportOptions options = m_options;
    // Outside the window for PNGs, the option may still hold the answer for a PNG, so the item
    // shown in this window counts.
    options.transparent = m_isTransparent;
    options.dpi = kDpi;
    if (!HasPixels()) {  // the file has the artwork alone
      options.background = CZR_Color(StandardColor::White);
      options.hasShadow = false;
      options.crop = true;
      options.border = {};
    }
    // Optional, so that the exporter can be built anew once its first size turns out too large.
    std::optional<CZR_VyrnImageExporter> exporter(std::in_place, m_page, options);
    if (const auto [width, height] = exporter->GetPixelSize(); std::max(width, height) > kLongestSide) {
      // A longest side of 4800 dots gives 96 * 2400 / 4800 = 48 dots an inch. The division rounds
      // down, and the lower limit keeps an extremely long page from getting 0.
      options.dpi = std::max(1L, kDpi * kLongestSide / std::max(width, height));
      // At 48 dots an inch a blur of 4 becomes 2, so it covers the same part of the smaller
      // picture.
      options.shadow.blur *= static_cast<double>(options.dpi) / kDpi;
      exporter.emplace(m_page, options);
    }
    // If nothing could be rendered, the preview is emptied rather than left with a picture of
    // older options.
    const std::optional<CZR_Image> image = exporter->Render();
    if (image)
      m_preview.SetImage(*image);
    else
      m_preview.Clear();
  }

  // Held by reference, so the page must outlive the window.
  const CZR_VyrnPage& m_page;
  PictureFormat m_format;
  bool m_isAutoPreview = true;
  int m_isTransparent;  // the item of the list of backgrounds
  CZR_VyrnControlPreview m_preview;
  CZR_ControlStaticText m_pixels;
};

// The format is a template argument, so that each instance is a plain function which fits the
// table in ZR_AddExportQuestions.
template <VectorFormat kFormat>
std::optional<ExportParts> AskForVectors(const CZR_VyrnPage& page) {
  return CZR_VyrnExportImageOptionsDialog(kFormat).Ask("CZRNS_VyrnExportImageOptionsWindowController", page);
}

template <PictureFormat kFormat>
std::optional<ExportParts> AskForPicture(const CZR_VyrnPage& page) {
  return CZR_VyrnExportImageOptionsDialog4(page, kFormat).Ask("CZRNS_VyrnExportImageOptions4WindowController", page);
}

}  // namespace

CZR_VyrnImageExportOptions ZR_GetExportOptions() {
  // This option belongs to the view settings, so ZR_KeepExportOptions does not write it back.
  CZR_VyrnImageExportOptions options{.openPathsApart = ZR_Settings<ViewSettings>().fill_closed_only};
  ForEachSetting(options, [](auto& option, const auto& setting) { option = setting; });
  return options;
}

void ZR_KeepExportOptions(const CZR_VyrnImageExportOptions& options) {
  ForEachSetting(options, [](const auto& option, auto& setting) { setting = option; });
}

void ZR_AddExportQuestions() {
  constexpr std::pair<const char*, std::optional<ExportParts> (*)(const CZR_VyrnPage&)> kQuestions[] = {
      {"svg", AskForVectors<VectorFormat::Svg>},        {"pdf", AskForVectors<VectorFormat::Pdf>},
      {"png", AskForPicture<PictureFormat::WithAlpha>}, {"bmp", AskForPicture<PictureFormat::Opaque>},
      {"jpg", AskForPicture<PictureFormat::Opaque>},    {"tiff", AskForPicture<PictureFormat::Opaque>},
      {"eps", AskForPicture<PictureFormat::Eps>}};
  // Formats without a row are passed over, so the rows must have been registered before this runs.
  for (const auto& [ending, ask] : kQuestions)
    if (const auto row = ZR_Exporters().find(ending); row != ZR_Exporters().end()) row->second.ask = ask;
  // Must follow the loop, which would otherwise put the plain question back. The setting is read
  // after the window has closed, when OK has already stored the new tick. The message is just a
  // notice: the answer is returned and the export goes on.
  ZR_Exporters()["pdf"].ask = [ask = AskForVectors<VectorFormat::Pdf>](const CZR_VyrnPage& page) {
    const auto answer = ask(page);
    if (answer && ZR_Settings<FileSettings>().export_pdf_vw &&
        CutLines(page, answer == ExportParts::Selected).IsEmpty())
      ZR_MessageBoxById(Text::kNothingCutThrough);
    return answer;
  };
}
