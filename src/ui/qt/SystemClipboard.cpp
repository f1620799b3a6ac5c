#include "ui/qt/SystemClipboard.h"

#include <QBuffer>
#include <QClipboard>
#include <QGuiApplication>
#include <QImage>
#include <QUrl>

#include "core/files/ShownName.h"

CZR_PathList ZR_GetFiles(const QMimeData& data) {
  CZR_PathList files;
  for (const QUrl& url : data.urls())
    if (url.isLocalFile()) files.push_back(ZR_FindShownFile(url.toLocalFile().toStdString()));
  return files;
}

SystemClipboard::SystemClipboard() {
  QObject::connect(QGuiApplication::clipboard(), &QClipboard::dataChanged, [] { ZR_Clipboard().m_OnChange.Fire(0); });
}

std::vector<CZR_String> SystemClipboard::GetTypes() const {
  const QMimeData* const data = QGuiApplication::clipboard()->mimeData();
  if (!data) return {};
  std::vector<CZR_String> types;
  for (const QString& format : data->formats()) {
    // Pictures come in the formats of their programs; Qt reads them all.
    const bool isImage = data->hasImage() && (format.startsWith("image/") || format == "application/x-qt-image");
    const bool isText = format.startsWith(QString::fromLatin1(kText));  // also with a character set
    const CZR_String type = isImage ? CZR_String(kImage) : isText ? CZR_String(kText) : format.toStdString();
    if (type != kOwn || data == m_own) types.push_back(type);
  }
  return types;
}

Bytes SystemClipboard::Read(std::string_view type) const {
  const QMimeData* const data = QGuiApplication::clipboard()->mimeData();
  if (!data) return {};
  if (type == kText) return ZR_AsBytes(data->text().toStdString());
  QByteArray bytes;
  if (type == kImage) {
    QBuffer buffer(&bytes);
    buffer.open(QIODevice::WriteOnly);
    qvariant_cast<QImage>(data->imageData()).save(&buffer, "PNG");
  } else {
    bytes = data->data(QString::fromLatin1(type.data(), qsizetype(type.size())));
  }
  return Bytes(bytes.begin(), bytes.end());
}

CZR_PathList SystemClipboard::GetFiles() const {
  const QMimeData* const data = QGuiApplication::clipboard()->mimeData();
  return data ? ZR_GetFiles(*data) : CZR_PathList{};
}

bool SystemClipboard::Write(std::string_view type, std::string_view data) {
  auto* const content = new QMimeData;  // the clipboard's from now on
  const QString format = QString::fromLatin1(type.data(), qsizetype(type.size()));
  content->setData(format, QByteArray(data.data(), qsizetype(data.size())));
  m_own = content;
  QGuiApplication::clipboard()->setMimeData(content);
  return true;
}
