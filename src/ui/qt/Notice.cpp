#include "ui/qt/Notice.h"

#include <QElapsedTimer>
#include <QLabel>
#include <QLineEdit>
#include <QPointer>
#include <QTimer>
#include <QToolTip>
#include <algorithm>
#include <utility>

#include "ui/Notice.h"
#include "ui/qt/ControlPeers.h"

namespace {

using namespace std::chrono_literals;

// Part of the window: a tool tip would go with the next change of the focus, which is what ends most typing.
class Notice : public QLabel {
 public:
  Notice(QWidget& box, const QString& text, Confirming confirming)
      : QLabel(text, box.window()), m_holds(confirming == Confirming::Held) {
    constexpr int kMargin = 6, kWidest = 360;
    setObjectName("notice");
    setTextFormat(Qt::PlainText);
    setAttribute(Qt::WA_TransparentForMouseEvents);
    setPalette(QToolTip::palette());
    setForegroundRole(QPalette::ToolTipText);
    setBackgroundRole(QPalette::ToolTipBase);
    setAutoFillBackground(true);
    setFrameStyle(QFrame::Box | QFrame::Plain);
    setMargin(kMargin);
    const int room = std::min(kWidest, window()->width());
    setWordWrap(sizeHint().width() > room);
    resize(wordWrap() ? QSize(room, heightForWidth(room)) : sizeHint());
    PlaceAt(box);
    if (QLineEdit* const line = ZR_LineOf(&box)) connect(line, &QLineEdit::textEdited, this, &QObject::deleteLater);
    QTimer::singleShot(6s, this, &QObject::deleteLater);
    m_age.start();
    show();
    raise();
  }

  bool TakeRefusal() { return std::exchange(m_holds, false) && m_age.elapsed() < 500; }

 private:
  // Below the box, or above it where the window ends.
  void PlaceAt(const QWidget& box) {
    const QPoint corner = box.mapTo(window(), QPoint(0, 0));
    const int below = corner.y() + box.height() + 2, above = corner.y() - height() - 2;
    move(std::clamp(corner.x(), 0, std::max(0, window()->width() - width())),
         below + height() <= window()->height() ? below : std::max(0, above));
  }

  QElapsedTimer m_age;
  bool m_holds;
};

QPointer<Notice> g_notice;  // one at a time

}  // namespace

void ZR_ShowRefused(QWidget* box, std::string_view typed, Confirming confirming) {
  delete g_notice;
  if (!box || !box->isVisible()) return;
  const CZR_String text = ZR_FormatText(CZR_String(Text::kValueRefused), CZR_String(typed));
  g_notice = new Notice(*box, QString::fromUtf8(text), confirming);
}

bool ZR_TakeRefusal(const QWidget& window) {
  return g_notice && g_notice->window() == &window && g_notice->TakeRefusal();
}
