#include "ui/qt/MessagePanel.h"

#include <QIcon>
#include <QMessageBox>
#include <QPointer>
#include <QPushButton>
#include <algorithm>
#include <iterator>
#include <optional>
#include <vector>

#include "core/resources/Resources.h"
#include "core/text/SharedTexts.h"
#include "ui/qt/ControlPeers.h"
#include "ui/qt/DialogKeys.h"
#include "ui/qt/ModalRun.h"
#include "ui/qt/ThemedIcon.h"

namespace Text {
constexpr TextId kYes{10024};
constexpr TextId kNo{10025};
constexpr TextId kCancel{10027};
}  // namespace Text

namespace {

struct Button {
  TextId textId{};                            // what it says
  const char* text = nullptr;                 // the same for texts without a number
  CZR_String CZR_MessageBox::*own = nullptr;  // the caller's own text, if it gives one
  Code answer = 0;
};

// The first button is the default, unless the caller says otherwise.
struct ButtonSet {
  unsigned flag = 0;
  std::vector<Button> buttons;
  Code escape = 0;
};

const std::vector<ButtonSet>& ButtonSets() {
  using Box = CZR_MessageBox;
  static const std::vector<ButtonSet> sets = {
      {ZR_MB_OK, {{.textId = Text::kOk, .answer = Answer::kOk}}, Answer::kOk},
      {ZR_MB_OKCANCEL,
       {{.textId = Text::kOk, .own = &Box::ok, .answer = Answer::kOk},
        {.textId = Text::kCancel, .own = &Box::cancel, .answer = Answer::kCancel}},
       Answer::kCancel},
      {ZR_MB_RETRYCANCEL,
       {{.text = "&Retry", .answer = Answer::kOk}, {.textId = Text::kCancel, .answer = Answer::kCancel}},
       Answer::kCancel},
      {ZR_MB_YESNO,
       {{.textId = Text::kNo, .own = &Box::no, .answer = Answer::kNo},
        {.textId = Text::kYes, .own = &Box::ok, .answer = Answer::kOk}},
       Answer::kNo},
      {ZR_MB_YESNOCANCEL,
       {{.textId = Text::kYes, .own = &Box::ok, .answer = Answer::kOk},
        {.textId = Text::kCancel, .own = &Box::cancel, .answer = Answer::kCancel},
        {.textId = Text::kNo, .own = &Box::no, .answer = Answer::kNo}},
       Answer::kCancel},
      {ZR_MB_SAVEDONTSAVE,
       {{.text = "&Save", .answer = Answer::kOk},
        {.text = "Cancel", .answer = Answer::kCancel},
        {.text = "&Don't Save", .answer = Answer::kNo}},
       Answer::kCancel},
      // The answers go by the buttons' places, as in the sets above: the third one has always been kNo.
      {ZR_MB_RETRYIGNOREABORT,
       {{.text = "&Retry", .answer = Answer::kOk},
        {.text = "&Ignore", .answer = Answer::kCancel},
        {.text = "&Abort", .answer = Answer::kNo}},
       Answer::kNo},
  };
  return sets;
}

const ButtonSet& SetOf(unsigned flags) {
  const auto set = std::ranges::find_if(ButtonSets(), [flags](const ButtonSet& each) { return flags & each.flag; });
  return set == ButtonSets().end() ? ButtonSets().front() : *set;
}

// Names an icon of our own: Qt's are not sharp on screens with large scales.
const char* IconOf(unsigned flags) {
  if (flags & ZR_MB_ICONERROR) return "message_error.svg";
  const bool isInfo = flags & ZR_MB_ICONINFO && !(flags & ZR_MB_ICONWARNING);
  return isInfo ? "message_info.svg" : "message_warning.svg";
}

CZR_String TextOf(const Button& button, const CZR_MessageBox& box) {
  if (button.own && !(box.*button.own).empty()) return box.*button.own;
  return button.text ? ZR_TranslateText(button.text) : CZR_String(button.textId);
}

}  // namespace

Code ZR_ShowMessageBox(const CZR_MessageBox& box) {
  const ButtonSet& set = SetOf(box.flags);
  const QPointer<QMessageBox> panel = new QMessageBox(ZR_FrontWindow());
  panel->setIconPixmap(ZR_LoadIcon(IconOf(box.flags)).pixmap(QSize(40, 40), panel->devicePixelRatioF()));
  panel->setTextFormat(Qt::PlainText);                        // names of files may look like HTML
  panel->setTextInteractionFlags(Qt::TextSelectableByMouse);  // a command that it names wants to be copied
  panel->setWindowTitle(QString::fromUtf8(box.title));
  panel->setText(QString::fromUtf8(box.text.empty() ? box.title : box.text));

  ZR_ArrangeButtons(*panel);  // sorts the buttons by their roles
  const auto run = std::make_shared<ModalRun>([&] {
    panel->reject();
    return true;
  });
  std::vector<QPushButton*> buttons;
  for (const Button& button : set.buttons) {
    const QMessageBox::ButtonRole role = button.answer == Answer::kOk       ? QMessageBox::AcceptRole
                                         : button.answer == Answer::kCancel ? QMessageBox::RejectRole
                                                                            : QMessageBox::DestructiveRole;  // No
    QPushButton* const native = panel->addButton(QString::fromUtf8(TextOf(button, box)), role);
    ZR_HearReturn(*native);
    QObject::connect(native, &QPushButton::clicked, panel, [run, answer = button.answer] { run->End(answer); });
    if (button.answer == set.escape) panel->setEscapeButton(native);
    buttons.push_back(native);
  }
  const auto first = box.flags & ZR_MB_RETURNCANCELS ? std::ranges::find(set.buttons, set.escape, &Button::answer)
                                                     : set.buttons.begin();
  panel->setDefaultButton(buttons[std::size_t(first - set.buttons.begin())]);
  QObject::connect(panel, &QDialog::rejected, panel, [run, escape = set.escape] { run->End(escape); });

  // Qt deletes the panel together with its owner.
  QObject::connect(panel, &QObject::destroyed, [run, escape = set.escape] { run->End(escape); });

  panel->setWindowModality(Qt::ApplicationModal);
  panel->show();
  const Code answer = run->Run();
  if (panel) panel->deleteLater();
  return answer;
}
