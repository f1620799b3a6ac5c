#include "ui/qt/CanvasView.h"

#include <cairo.h>

#include <QAbstractScrollArea>
#include <QBuffer>
#include <QCursor>
#include <QDrag>
#include <QDropEvent>
#include <QGuiApplication>
#include <QImageReader>
#include <QInputMethod>
#include <QKeyEvent>
#include <QMimeData>
#include <QMouseEvent>
#include <QPainter>
#include <QPixmap>
#include <QPointer>
#include <QScrollBar>
#include <QStyleHints>
#include <QUrl>
#include <cmath>

#include "draw/DrawContext.h"
#include "ui/qt/SystemClipboard.h"

namespace {

unsigned Modifiers(Qt::KeyboardModifiers held) {
  return (held & Qt::ShiftModifier ? kShift : 0) | (held & Qt::ControlModifier ? kCommand : 0) |
         (held & Qt::AltModifier ? kOption : 0);
}

MouseEvent Mouse(const QSinglePointEvent& event, int clicks) {
  const int button = event.button() == Qt::RightButton ? 1 : event.button() == Qt::MiddleButton ? 2 : 0;
  return {.at = {event.position().x(), event.position().y()},
          .modifiers = Modifiers(event.modifiers()),
          .button = button,
          .clicks = clicks};
}

KeyEvent KeyOf(const QKeyEvent& event) {
  static constexpr std::pair<int, Key> kKeys[] = {{Qt::Key_Escape, Key::Escape}, {Qt::Key_Return, Key::Return},
                                                  {Qt::Key_Enter, Key::Return},  {Qt::Key_Tab, Key::Tab},
                                                  {Qt::Key_Backtab, Key::Tab},   {Qt::Key_Space, Key::Space},
                                                  {Qt::Key_Delete, Key::Delete}, {Qt::Key_Backspace, Key::Backspace},
                                                  {Qt::Key_Left, Key::Left},     {Qt::Key_Right, Key::Right},
                                                  {Qt::Key_Up, Key::Up},         {Qt::Key_Down, Key::Down},
                                                  {Qt::Key_Home, Key::Home},     {Qt::Key_End, Key::End},
                                                  {Qt::Key_Shift, Key::Shift},   {Qt::Key_Control, Key::Command},
                                                  {Qt::Key_Alt, Key::Option}};
  KeyEvent key{.text = event.text().toStdString(), .modifiers = Modifiers(event.modifiers())};
  for (const auto& [code, ours] : kKeys)
    if (event.key() == code) key.key = ours;
  return key;
}

// The tools have Latin letters. On a Greek, Russian or Hebrew keyboard these are on the same keys; none otherwise.
std::string FindLatinLetter(const QKeyEvent& event) {
  constexpr char16_t kLastLatin = 0x24F;
  // The first key of each row, by its number on every keyboard.
  constexpr std::pair<unsigned, std::string_view> kRows[] = {{24, "qwertyuiop"}, {38, "asdfghjkl"}, {52, "zxcvbnm"}};
  if (event.text().isEmpty() || event.text()[0].unicode() <= kLastLatin) return {};
  for (const auto& [first, letters] : kRows) {
    const std::size_t place = event.nativeScanCode() - first;
    if (place < letters.size()) return {letters[place]};
  }
  return {};
}

DropEvent Drop(const QDropEvent& event) {
  const QMimeData& data = *event.mimeData();
  DropEvent drop{.at = {event.position().x(), event.position().y()}, .files = ZR_GetFiles(data)};
  if (!drop.files.empty() || data.formats().isEmpty()) return drop;
  if (data.hasImage()) {  // in whatever format
    QByteArray png;
    QBuffer file(&png);
    if (!qvariant_cast<QImage>(data.imageData()).save(&file, "PNG")) return drop;
    drop.type = "image/png";
    drop.data.assign(png.begin(), png.end());
    return drop;
  }
  drop.type = data.formats().first().toStdString();
  const QByteArray bytes = data.data(data.formats().first());
  drop.data.assign(bytes.begin(), bytes.end());
  return drop;
}

// After a move, as a file manager may propose it, the source would delete what it gave.
void TakeCopy(QDropEvent& event) {
  event.setDropAction(Qt::CopyAction);  // a copy, if the source offers it; else the proposed action stays
  if (event.type() == QEvent::Drop && event.dropAction() == Qt::MoveAction) event.setDropAction(Qt::IgnoreAction);
  event.accept();
}

}  // namespace

CanvasView::CanvasView(QWidget* parent) : QWidget(parent) {
  setFocusPolicy(Qt::StrongFocus);
  setMouseTracking(true);
  setAcceptDrops(true);
  setAttribute(Qt::WA_InputMethodEnabled);
}

void CanvasView::SetClient(ViewClient* client) {
  m_client = client;
  if (focusPolicy() != Qt::TabFocus)  // a layout asks for that where a click is to leave the keys to the mat
    setFocusPolicy(m_client && !m_client->WantsFocus() ? Qt::NoFocus : Qt::StrongFocus);
  setAttribute(Qt::WA_OpaquePaintEvent, m_client && m_client->IsOpaque());
  if (m_client) m_client->OnSize(width(), height());
  update();
}

bool CanvasView::event(QEvent* event) {
  if (m_client && m_jobs.IsHeld()) return HandleHeld(event);
  // Typed text must not choose menu items.
  if (event->type() == QEvent::ShortcutOverride && m_client &&
      m_client->WantsKey(KeyOf(*static_cast<QKeyEvent*>(event)))) {
    event->accept();
    return true;
  }
  const bool mayMoveCaret = event->type() == QEvent::MouseButtonRelease || event->type() == QEvent::KeyRelease;
  if (mayMoveCaret)
    QMetaObject::invokeMethod(
        this, [this] { UpdateInputMethod(); }, Qt::QueuedConnection);
  return QWidget::event(event);
}

bool CanvasView::HandleHeld(QEvent* event) {
  m_hasResized |= event->type() == QEvent::Resize;
  m_hasLostFocus |= event->type() == QEvent::FocusOut;
  if (!std::exchange(m_catchesUp, true)) {
    m_jobs.CallWhenFree([view = QPointer(this)] {
      if (view) view->CatchUp();
    });
  }
  // Without a client, none of the handlers that Qt calls now tells it of the event.
  ViewClient* const client = std::exchange(m_client, nullptr);
  const bool isServed = QWidget::event(event);
  m_client = client;
  return isServed;
}

void CanvasView::CatchUp() {
  m_catchesUp = false;
  if (std::exchange(m_hasResized, false) && m_client) m_client->OnSize(width(), height());
  if (std::exchange(m_hasLostFocus, false) && m_client) m_client->OnFocusLost();
  update();
}

void CanvasView::UpdateInputMethod() {
  if (hasFocus()) QGuiApplication::inputMethod()->update(Qt::ImEnabled | Qt::ImCursorRectangle);
}

QVariant CanvasView::inputMethodQuery(Qt::InputMethodQuery query) const {
  const std::optional<CZR_Rect> place = m_client ? m_client->GetTypingPlace() : std::nullopt;
  if (query == Qt::ImEnabled) return place.has_value();
  if (query == Qt::ImCursorRectangle && place)
    return QRect(int(place->left), int(place->top), int(place->Width()), int(place->Height()));
  return QWidget::inputMethodQuery(query);
}

void CanvasView::inputMethodEvent(QInputMethodEvent* event) {
  if (m_client && !event->commitString().isEmpty()) m_client->OnKeyDown({.text = event->commitString().toStdString()});
}

void CanvasView::leaveEvent(QEvent*) {
  if (m_client) m_client->OnMouseLeave();
}

// A view that was reached by a key shows it, as widgets do. Not the mat, which has the focus most of the time.
void CanvasView::focusInEvent(QFocusEvent* event) {
  QWidget::focusInEvent(event);
  const Qt::FocusReason why = event->reason();
  if (why == Qt::ActiveWindowFocusReason) return;  // the window is active again, and its focus is as it was before
  const bool isMat = !window()->parentWidget() && testAttribute(Qt::WA_OpaquePaintEvent);
  const bool isHandedOn = why == Qt::OtherFocusReason && window()->testAttribute(Qt::WA_KeyboardFocusChange);
  const bool isByKey = why == Qt::TabFocusReason || why == Qt::BacktabFocusReason || why == Qt::ShortcutFocusReason;
  m_showsFocus = !isMat && (isByKey || isHandedOn || focusPolicy() == Qt::TabFocus);
  if (m_showsFocus) update();
}

void CanvasView::DrawFocusFrame(QPainter& painter) const {
  const QRectF seen = visibleRegion().boundingRect();
  painter.setPen(QPen(palette().highlight(), 2));
  painter.drawRect(seen.adjusted(1, 1, -1, -1));
  painter.setPen(QPen(palette().base(), 1));  // to be seen on any colour
  painter.drawRect(seen.adjusted(2.5, 2.5, -2.5, -2.5));
}

void CanvasView::focusOutEvent(QFocusEvent* event) {
  QWidget::focusOutEvent(event);
  if (m_showsFocus) update();
  if (m_client) m_client->OnFocusLost();
}

bool CanvasView::StartDrag(const DragContent& content) {
  auto* const mime = new QMimeData;  // the drag's, which is Qt's
  QList<QUrl> files;
  for (const CZR_Path& file : content.files) files << QUrl::fromLocalFile(QString::fromStdString(file.GetPath()));
  if (!files.empty()) mime->setUrls(files);
  if (!content.type.empty()) {
    const std::string_view bytes = ZR_AsText(content.data);
    mime->setData(QString::fromStdString(content.type), QByteArray(bytes.data(), qsizetype(bytes.size())));
  }
  auto* const drag = new QDrag(this);
  drag->setMimeData(mime);
  return drag->exec(Qt::CopyAction) != Qt::IgnoreAction;
}

void CanvasView::paintEvent(QPaintEvent* event) {
  // While a job's window is in front, HandleHeld takes the client away, and the view shows what was painted last.
  const bool isHeld = !m_client && m_catchesUp;
  if (!m_client && !isHeld) return;
  QPainter painter(this);
  // m_pixels have what is in sight, from this corner on.
  const QPoint corner = (visibleRegion().boundingRect() | event->rect()).topLeft();
  if (isHeld) {
    // The view may have grown beyond m_pixels.
    if (testAttribute(Qt::WA_OpaquePaintEvent)) painter.fillRect(event->rect(), palette().base());
    return painter.drawImage(QRectF(corner, QSizeF(m_pixels.size()) / devicePixelRatioF()), m_pixels);
  }
  for (const QRect& dirty : event->region()) {
    const auto draw = [&](CZR_DrawContext& context) {
      m_client->Paint(context, {dirty.x(), dirty.y(), dirty.x() + dirty.width(), dirty.y() + dirty.height()});
    };
    ZR_PaintPart(painter, dirty, m_pixels, corner, draw, m_client->IsOpaque());
  }
  if (m_showsFocus && hasFocus()) DrawFocusFrame(painter);
}

// Qt shifts the pixels of an opaque view that is scrolled, but not all that it shows moves with them.
void CanvasView::moveEvent(QMoveEvent*) { update(); }

void CanvasView::resizeEvent(QResizeEvent*) {
  if (m_client) m_client->OnSize(width(), height());
}

void CanvasView::mousePressEvent(QMouseEvent* event) {
  const QStyleHints& hints = *QGuiApplication::styleHints();
  const quint64 last = std::exchange(m_doubleClickTime, 0);
  m_pressTime = event->timestamp();
  const bool isThird = last > 0 && event->timestamp() - last < quint64(hints.mouseDoubleClickInterval()) &&
                       (event->position() - m_doubleClickAt).manhattanLength() < hints.startDragDistance();
  if (m_client) m_client->OnMouseDown(Mouse(*event, isThird ? 3 : 1));
}

void CanvasView::mouseMoveEvent(QMouseEvent* event) {
  if (m_client && !m_isLateClick) m_client->OnMouseMove(Mouse(*event, 0));
}

void CanvasView::mouseReleaseEvent(QMouseEvent* event) {
  if (!std::exchange(m_isLateClick, false) && m_client) m_client->OnMouseUp(Mouse(*event, 1));
}

// A first click may have opened what now lies here, as on a recent project: the second one is not meant for it.
void CanvasView::mouseDoubleClickEvent(QMouseEvent* event) {
  const auto interval = quint64(QGuiApplication::styleHints()->mouseDoubleClickInterval());
  m_isLateClick = event->timestamp() - m_pressTime > interval;
  if (m_isLateClick) return;
  m_doubleClickTime = event->timestamp();
  m_doubleClickAt = event->position();
  if (m_client) m_client->OnMouseDown(Mouse(*event, 2));
}

void CanvasView::wheelEvent(QWheelEvent* event) {
  event->ignore();
  const auto tell = [&](int turned, unsigned modifiers) {
    const MouseEvent wheel{.at = {event->position().x(), event->position().y()},
                           .modifiers = Modifiers(event->modifiers()) | modifiers,
                           .wheel = turned / 120.0};
    if (turned != 0 && m_client && m_client->OnWheel(wheel)) event->accept();
  };
  const QPoint turned = event->angleDelta();
  // Qt has swapped the two directions.
  if (event->modifiers() & Qt::AltModifier) return tell(turned.x() + turned.y(), 0);
  tell(turned.y(), 0);
  tell(turned.x(), kShift);  // sideways
}

// Tab belongs to the view, but not while one of the controls in it has the focus: they ask it, too.
bool CanvasView::focusNextPrevChild(bool next) {
  const QWidget* const focus = window()->focusWidget();
  return focus != this && isAncestorOf(focus) && QWidget::focusNextPrevChild(next);
}

void CanvasView::keyPressEvent(QKeyEvent* event) {
  KeyEvent key = KeyOf(*event);
  if (m_client && m_client->OnKeyDown(key)) return;
  key.text = FindLatinLetter(*event);
  if (m_client && !key.text.empty() && m_client->OnKeyDown(key)) return;
  const bool isBack = event->key() == Qt::Key_Backtab;
  if (isBack || event->key() == Qt::Key_Tab)
    PassFocusOn(!isBack);  // the view has no use for it
  else
    QWidget::keyPressEvent(event);
}

// Qt scrolls a scroll area to the middle of the view that loses the focus: its old position is put back.
void CanvasView::PassFocusOn(bool toNext) {
  const auto* const area =
      parentWidget() ? qobject_cast<QAbstractScrollArea*>(parentWidget()->parentWidget()) : nullptr;
  const QPoint before = pos();
  QWidget::focusNextPrevChild(toNext);
  if (!area || isAncestorOf(window()->focusWidget())) return;
  area->horizontalScrollBar()->setValue(-before.x());
  area->verticalScrollBar()->setValue(-before.y());
}

void CanvasView::keyReleaseEvent(QKeyEvent* event) {
  if (event->isAutoRepeat()) return;  // the key is still held
  if (!m_client || !m_client->OnKeyUp(KeyOf(*event))) QWidget::keyReleaseEvent(event);
}

void CanvasView::dragEnterEvent(QDragEnterEvent* event) { TakeCopy(*event); }

void CanvasView::dropEvent(QDropEvent* event) {
  if (m_client && m_client->OnDrop(Drop(*event))) TakeCopy(*event);
}

void ZR_PaintPart(QPainter& painter, const QRect& part, QImage& pixels, QPoint corner,
                  const std::function<void(CZR_DrawContext&)>& draw, bool isOpaque) {
  const double scale = painter.device()->devicePixelRatioF();
  const QPoint at = (QPointF(part.topLeft() - corner) * scale).toPoint();
  const QSize needed(int(std::ceil(part.width() * scale)), int(std::ceil(part.height() * scale)));
  const QSize all = pixels.size().expandedTo({at.x() + needed.width(), at.y() + needed.height()});
  if (pixels.isNull()) pixels = QImage(all, QImage::Format_ARGB32_Premultiplied);
  if (all != pixels.size()) pixels = pixels.copy(QRect(QPoint(), all));

  uchar* const bytes = pixels.scanLine(at.y()) + std::ptrdiff_t(at.x()) * 4;
  cairo_surface_t* const surface = cairo_image_surface_create_for_data(bytes, CAIRO_FORMAT_ARGB32, needed.width(),
                                                                       needed.height(), int(pixels.bytesPerLine()));
  cairo_surface_set_device_scale(surface, scale, scale);
  cairo_surface_set_device_offset(surface, -part.x() * scale, -part.y() * scale);
  cairo_t* const cairo = cairo_create(surface);
  {
    CZR_DrawContext context(cairo);
    if (!isOpaque) context.Clear();
    draw(context);
  }
  cairo_destroy(cairo);
  cairo_surface_flush(surface);
  cairo_surface_destroy(surface);
  // Qt only copies pixels that it knows to be opaque.
  const QImage shown(bytes, needed.width(), needed.height(), pixels.bytesPerLine(),
                     isOpaque ? QImage::Format_RGB32 : QImage::Format_ARGB32_Premultiplied);
  painter.drawImage(QRectF(part.topLeft(), QSizeF(needed) / scale), shown, QRectF(QPointF(), needed));
}

QCursor ZR_LoadCursor(const CZR_Cursor& cursor) {
  const CZR_Path cursors = CZR_Path().SetInFolder("cursors", CZR_Path().SetToResourceFolder());
  QImageReader reader(QString::fromStdString(CZR_Path().SetInFolder(cursor.picture, cursors).GetPath()));
  const double scale = qApp->devicePixelRatio();
  reader.setScaledSize(reader.size() * scale);  // a drawing is sharp in every size
  QPixmap picture = QPixmap::fromImage(reader.read());
  picture.setDevicePixelRatio(scale);
  // Qt 6.4 hands X11 the hot spot as it is, where it means pixels of the picture.
  const double pixels = QGuiApplication::platformName() == "xcb" ? scale : 1;
  return picture.isNull() ? QCursor() : QCursor(picture, qRound(cursor.x * pixels), qRound(cursor.y * pixels));
}
