#include <QLabel>

#include "ui/controls/ControlStaticParts.h"

// The click is told after the label has handled it: the listener may set other parts.
void CZR_ControlStaticParts::OnInit() {
  if (auto* const label = qobject_cast<QLabel*>(m_impl.GetWidget()))
    QObject::connect(
        label, &QLabel::linkActivated, label, [this](const QString& part) { m_OnPick.Fire(part.toUInt()); },
        Qt::QueuedConnection);
}

void CZR_ControlStaticParts::SetParts(std::span<const LabelPart> parts) {
  auto* const label = qobject_cast<QLabel*>(m_impl.GetWidget());
  if (!label) return;
  constexpr int kLongest = 55;  // letters that stay in one row
  // Room for two rows: the window must not jump when a second one comes.
  label->setMinimumHeight(2 * label->fontMetrics().lineSpacing());
  const QString usual = label->palette().color(QPalette::WindowText).name();
  const QString warning = ZR_IsDarkDesktop() ? "#ff9a76" : "#b3300b";
  QString html, tip;
  for (std::size_t i = 0; i < parts.size(); ++i) {
    const LabelPart& part = parts[i];
    const QString color = part.warns ? warning : usual;
    QString words = QString::fromStdString(part.text).toHtmlEscaped();
    if (words.size() < kLongest) words.replace(' ', QChar::Nbsp);
    if (part.click != LabelPart::None)
      words = QString("<a href=\"%1\" style=\"color: %2; text-decoration: %3\">%4</a>")
                  .arg(i)
                  .arg(color, part.click == LabelPart::Acts ? "underline" : "none", words);
    if (part.warns) words = QString("<b style=\"color: %1\">%2</b>").arg(color, words);
    const bool endsWarnings = i > 0 && parts[i - 1].warns && !part.warns;
    if (i > 0) html += part.startsRow || endsWarnings ? "<br>" : "\u00a0\u00a0·\u00a0 ";
    html += words;
    if (!part.tip.empty()) tip = QString::fromStdString(part.tip);
  }
  label->setToolTip(tip);
  label->setTextFormat(Qt::RichText);
  label->setTextInteractionFlags(Qt::LinksAccessibleByMouse | Qt::LinksAccessibleByKeyboard);
  label->setText(html);
}
