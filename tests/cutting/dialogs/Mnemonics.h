// Controls that no model shows together share their keys: only a model's own window can tell whether two collide.
#pragma once

#include <QKeySequence>
#include <QVariant>
#include <QWidget>
#include <set>

inline std::vector<std::string> FindKeysTakenTwice(const QWidget& window) {
  std::set<QKeySequence> keys;
  std::vector<std::string> texts;
  for (const QWidget* const widget : window.findChildren<QWidget*>()) {
    const QString text = widget->isVisible() ? widget->property("text").toString() : QString();
    const QKeySequence key = QKeySequence::mnemonic(text);
    if (!key.isEmpty() && !keys.insert(key).second) texts.push_back(text.toStdString());
  }
  return texts;
}
