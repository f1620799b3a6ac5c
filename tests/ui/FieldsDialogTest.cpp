/*
 * Types millimetres into a length field that stores inches and checks what happens to an entry
 * above its limit. Each round runs the whole dialog modally, once with a field that keeps the
 * refused text and once with one that goes back to the last good value.
 */
#include "ui/FieldsDialog.h"

#include <gmock/gmock.h>

#include <QMessageBox>

#include "tests/ui/Modal.h"

using namespace std::chrono_literals;

namespace {

class WidthDialog : public FieldsDialog {
 public:
  explicit WidthDialog(bool reverts) : FieldsDialog(Unit::Millimetre), m_reverts(reverts) {}
  QWidget* Find(Code code) { return m_impl.FindWidget(code); }

  double inches = 1;

 private:
  void InitControls() override {
    // The limits are in inches like the value: 0.5 to 2 is 12.7 to 50.8 mm, so 50.8 just fits and
    // 60 does not.
    AddLength("eWid"_code, inches, {.decimals = 1, .least = 0.5, .most = 2, .reverts = m_reverts});
  }

  bool m_reverts;
};

}  // namespace

TEST(FieldsDialog, WhatIsRefusedStaysOrGivesWayAndOkSaysSo) {
  for (const bool reverts : {false, true}) {
    SCOPED_TRACE(reverts);
    WidthDialog dialog(reverts);
    int messages = 0;
    const auto confirm = [&] {
      // Posted before the click because the message box blocks inside it; this then runs in the
      // box's own loop and closes it.
      ZR_PostToMain([&messages] {
        auto* const box = qobject_cast<QMessageBox*>(QApplication::activeModalWidget());
        if (!box) return;
        ++messages;
        EXPECT_THAT(box->text().toStdString(), testing::HasSubstr("60"));
        box->close();
      });
      Click(dialog.Find("ok  "_code));
    };
    dialog.After(0ms, [&] {
      QWidget* const box = dialog.Find("eWid"_code);
      Enter(box, "50.8");
      Enter(box, "60");
      EXPECT_THAT(ZR_LineOf(box)->text().toStdString(), testing::StartsWith(reverts ? "50.8" : "60"));
      confirm();
      EXPECT_EQ(messages, 1);
      // A field that reverted holds 50.8 again, so there the second ok goes through without new
      // input.
      if (!reverts) Enter(box, "50.8");
      Click(dialog.Find("ok  "_code));
    });
    EXPECT_EQ(dialog.DoModal(ZR_FIXTURES "/Size"), "ok  "_code);
    EXPECT_DOUBLE_EQ(dialog.inches, 2);
  }
}
