/*
 * Asks for a replacement for each missing picture file and reloads the objects that use it.
 * Objects are grouped by file, and each group gets one window. OK means replaced, No ends the
 * questions for all remaining files, and another answer skips just this group.
 */
#include "raster/dialogs/VyrnImageMissingDialog.h"

#include "core/MessageBox.h"
#include "raster/VyrnObjectImage.h"
#include "raster/dialogs/ImageFilePanel.h"
#include "ui/Dialog.h"

namespace Text {
constexpr TextId kMissingImage{2241}, kNoPicture{12020};
}

namespace {

constexpr Code kReplace = "bRep"_code, kIgnoreAll = "bIgA"_code;

class CZR_VyrnImageMissingDialog : public CZR_Dialog {
 public:
  explicit CZR_VyrnImageMissingDialog(std::vector<CZR_VyrnObjectImage*> images) : m_images(std::move(images)) {}

  bool OnCommand(Code command) override {
    if (command == kReplace) {
      ChooseReplacement();
    } else if (command == kIgnoreAll) {
      EndDialog(Answer::kNo);
    } else {
      return CZR_Dialog::OnCommand(command);
    }
    return true;
  }

 protected:
  void InitControls() override { AttachControls({{"sFnt"_code, &m_name}}); }
  void UpdateControlsFromData() override {
    SetTitle(CZR_String(Text::kMissingImage));
    m_name.SetText(m_images.front()->GetSource().file.GetFilename());
  }

 private:
  void ChooseReplacement() {
    // If the panel is cancelled, the list is empty and the window stays open for another choice.
    for (const CZR_Path& file : ZR_ChooseImageFiles()) {
      if (!Reload(file)) return ZR_MessageBoxById(Text::kNoPicture, file.GetFilename());
      EndDialog(Answer::kOk);
    }
  }

  // Copies share what the first one has read.
  bool Reload(const CZR_Path& file) const {
    CZR_VyrnObjectImage& first = *m_images.front();
    if (!first.ReloadFromFile(file)) return false;
    for (CZR_VyrnObjectImage* const image : std::span(m_images).subspan(1)) {
      // The picture is shared between objects with the same crop; one with another crop has to
      // read the file itself.
      if (image->GetSource().crop == first.GetSource().crop) {
        image->Restore(first.GetPicture(), first.GetImageSize(), first.GetSource());
        image->ResetToImageSize();
      } else {
        image->ReloadFromFile(file);
      }
    }
    return true;
  }

  std::vector<CZR_VyrnObjectImage*> m_images;
  CZR_Control m_name;
};

}  // namespace

bool ZR_AskForMissingImages(std::span<CZR_VyrnObjectImage* const> images) {
  std::vector<CZR_VyrnObjectImage*> left(images.begin(), images.end());
  bool isReplaced = false;
  while (!left.empty()) {
    const auto isOther = [file = left.front()->GetSource().file](const auto* image) {
      return image->GetSource().file != file;
    };
    // Moves the objects of the first file to the end and returns that part: A, B, A becomes B, A,
    // A with both A in `same`. It holds at least the first object, so a window has an object to
    // name and the loop comes to an end.
    const auto same = std::ranges::stable_partition(left, isOther);
    const Code answer =
        CZR_VyrnImageMissingDialog({same.begin(), same.end()}).DoModal("CZRNS_VyrnImageMissingWindowController");
    // Replacements made for earlier files still count in the result.
    if (answer == Answer::kNo) break;
    isReplaced |= answer == Answer::kOk;
    left.erase(same.begin(), same.end());
  }
  return isReplaced;
}
