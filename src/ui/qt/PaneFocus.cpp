#include <QWidget>

#include "ui/Dialog.h"
#include "ui/Focus.h"

bool ZR_FocusFirstControl(CZR_Dialog& pane) {
  const QWidget* const widget = pane.GetNative().GetWidget();
  if (!widget) return false;
  const QWidget* const window = widget->window();
  for (QWidget* each = window->nextInFocusChain(); each != window; each = each->nextInFocusChain()) {
    if (widget->isAncestorOf(each) && each->focusPolicy() & Qt::TabFocus && each->isEnabled() && each->isVisible()) {
      each->setFocus(Qt::TabFocusReason);
      return true;
    }
  }
  return false;
}
