// Add a QR code, and a bar code.
#include "core/settings/RoundLengths.h"
#include "generators/Barcode.h"
#include "generators/QrCode.h"
#include "generators/dialogs/Dialogs.h"
#include "generators/dialogs/Fields.h"
#include "generators/dialogs/PlacingDialog.h"
#include "ui/controls/ControlEditBox.h"

namespace Text {
constexpr TextId kError{23012};
constexpr TextId kBizCard{23020}, kMeCard{23021}, kVCard{23022}, kEmail{23023}, kLocation{23024};
constexpr TextId kPlainText{23025}, kSms{23026}, kTelephone{23027}, kUrl{23028};
constexpr TextId kAddressLabel{23030}, kMessageLabel{23031}, kLatitudeLabel{23032}, kLongitudeLabel{23033};
constexpr TextId kTextLabel{23034}, kNumberLabel{23035}, kUrlLabel{23036};
constexpr TextId kCode39{23040}, kCode128{23041}, kEan{23042}, kEan128{23043}, kUpc{23044}, kUpcE{23045};
}  // namespace Text

namespace {

void AddSize(FieldsDialog& dialog, double& width, double& height) {
  const FieldRange side = ZR_LengthRange(dialog.GetUnit(), Arrows{0.1, 99999, 1}, 0.01);
  for (double* const length : {&width, &height}) *length = ZR_RoundIn(dialog.GetUnit(), *length);
  dialog.AddLength("eWid"_code, width, side);
  dialog.AddLength("eHei"_code, height, side);
}

using Contact = CZR_VyrnQRContact;

constexpr struct {
  Code label, box;
  CZR_String Contact::*field;
} kContactRows[] = {
    {"sVfn"_code, "eVfn"_code, &Contact::firstName}, {"sVln"_code, "eVln"_code, &Contact::lastName},
    {"sVcm"_code, "eVcm"_code, &Contact::company},   {"sVjt"_code, "eVjt"_code, &Contact::title},
    {"sVad"_code, "eVad"_code, &Contact::address},   {"sVci"_code, "eVci"_code, &Contact::city},
    {"sVst"_code, "eVst"_code, &Contact::state},     {"sVzp"_code, "eVzp"_code, &Contact::zip},
    {"sVcn"_code, "eVcn"_code, &Contact::country},   {"sVpw"_code, "eVpw"_code, &Contact::workPhone},
    {"sVpc"_code, "eVpc"_code, &Contact::cellPhone}, {"sVem"_code, "eVem"_code, &Contact::email},
    {"sVwb"_code, "eVwb"_code, &Contact::website},
};

// The fields for each QrKind. Cards have none here.
constexpr struct {
  TextId title, first{}, second{};
} kQrKinds[] = {
    {Text::kBizCard},
    {Text::kMeCard},
    {Text::kVCard},
    {Text::kEmail, Text::kAddressLabel, Text::kMessageLabel},
    {Text::kLocation, Text::kLatitudeLabel, Text::kLongitudeLabel},
    {Text::kPlainText, Text::kTextLabel},
    {Text::kSms, Text::kNumberLabel, Text::kMessageLabel},
    {Text::kTelephone, Text::kNumberLabel},
    {Text::kUrl, Text::kUrlLabel},
};

class CZR_VyrnQRCodeGeneratorDialog : public PlacingDialog {
 public:
  explicit CZR_VyrnQRCodeGeneratorDialog(CZR_VyrnWorkspaceUI& workspace) : PlacingDialog(workspace) {}

 private:
  struct Row {
    void Show(bool shown) {
      label.Show(shown);
      box.Show(shown);
    }
    void Show(TextId title) {
      Show(title != TextId{});
      if (title != TextId{}) label.SetText(CZR_String(title));
    }
    CZR_Control label;
    CZR_ControlEditBox box;
  };

  void InitControls() override {
    AddSize(*this, m_data.size, m_data.size);  // each box follows the other
    std::vector<TextId> titles;
    for (const auto& kind : kQrKinds) titles.push_back(kind.title);
    AddList("mDat"_code, m_data.kind, titles, [this] { LayoutForKind(); });
    AttachControls({{"sVl1"_code, &m_first.label},
                    {"eVl1"_code, &m_first.box},
                    {"sVl2"_code, &m_second.label},
                    {"eVl2"_code, &m_second.box}});
    for (Row* row = m_contact; const auto& [label, box, field] : kContactRows) {
      AttachControls({{label, &row->label}, {box, &row->box}});
      ++row;
    }
  }
  void UpdateControlsFromData() override {
    PlacingDialog::UpdateControlsFromData();
    LayoutForKind();
    UpdatePreview();
  }

  void LayoutForKind() {
    const auto& [title, first, second] = kQrKinds[int(m_data.kind)];
    m_first.Show(first);
    m_second.Show(second);
    const bool isCard = m_data.kind == QrKind::BizCard || m_data.kind == QrKind::MeCard || m_data.kind == QrKind::VCard;
    for (Row* row = m_contact; const auto& [label, box, field] : kContactRows) {
      const bool isLeftOut =
          m_data.kind == QrKind::MeCard && (field == &Contact::title || field == &Contact::cellPhone);
      row++->Show(isCard && !isLeftOut);
    }
  }

  Generated Build() override {
    m_data.first = m_first.box.GetText();
    m_data.second = m_second.box.GetText();
    for (const Row* row = m_contact; const auto& contactRow : kContactRows)
      m_data.contact.*contactRow.field = row++->box.GetText();
    return ZR_BuildQrCode(m_data);
  }

  CZR_VyrnQRCodeData m_data;
  Row m_first, m_second, m_contact[std::size(kContactRows)];
};

class CZR_VyrnBarCodeGeneratorDialog : public PlacingDialog {
 public:
  explicit CZR_VyrnBarCodeGeneratorDialog(CZR_VyrnWorkspaceUI& workspace) : PlacingDialog(workspace) {}

 private:
  void InitControls() override {
    AddSize(*this, m_settings.width, m_settings.height);
    AddList("mDat"_code, m_settings.symbology,
            {Text::kCode39, Text::kCode128, Text::kEan, Text::kEan128, Text::kUpc, Text::kUpcE});
    AttachControls({{"eVl1"_code, &m_text}});
  }
  bool UpdateDataFromControls() override {
    return !m_text.GetText().empty() && PlacingDialog::UpdateDataFromControls();
  }
  TextId GetErrorTitle() const override { return Text::kError; }
  Generated Build() override {
    m_settings.text = m_text.GetText();
    return ZR_BuildBarcode(m_settings);
  }

  CZR_VyrnBarCodeSettings m_settings;
  CZR_ControlEditBox m_text;
};

}  // namespace

void ZR_RunQrCodeDialog(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnQRCodeGeneratorDialog(workspace).DoModal("CZRNS_VyrnQRCodeWindowController");
}

void ZR_RunBarCodeDialog(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnBarCodeGeneratorDialog(workspace).DoModal("CZRNS_VyrnBarCodeWindowController");
}
