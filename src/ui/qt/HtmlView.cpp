// The native side of the view of pages in HTML.
#include <QBuffer>
#include <QImageReader>
#include <QStringDecoder>
#include <QTextBrowser>

#include "ui/controls/HtmlView.h"
#include "ui/qt/ForeignHtml.h"

namespace {

constexpr int kMargin = 10, kWidestPicture = 600;  // as wide as the windows that show them
// Counts different links; a picture beyond them shows as the blank point.
constexpr std::size_t kMostPictures = 200;
constexpr qint64 kMostPixels = 64'000'000;  // all pictures together

// Qt's own would read whatever file a page names.
class ForeignDocument : public QTextDocument {
 public:
  // The pictures are read before setHtml, so that they are there when Qt asks loadResource for
  // them.
  ForeignDocument(const HtmlView::Page& page, QObject* parent) : QTextDocument(parent) {
    qint64 pixelsLeft = kMostPixels;
    for (const auto& [link, bytes] : page.pictures) {
      QBuffer file;
      file.setData(ZR_AsText(bytes).data(), int(bytes.size()));
      QImageReader reader(&file);
      // The size is known before the picture is decoded, so one that is too large costs no memory
      // for its pixels.
      const qint64 pixels = qint64(reader.size().width()) * reader.size().height();
      // After one of 10000 x 5000, 14 million pixels are left: one of 4000 x 4000 is passed over,
      // but a smaller one after it still comes in.
      if (!reader.size().isValid() || pixels > pixelsLeft) continue;
      pixelsLeft -= pixels;
      // One of 1200 x 800 is read as 600 x 400. The pixels counted above are those of the full
      // size.
      if (reader.size().width() > kWidestPicture)
        reader.setScaledSize(reader.size().scaled(kWidestPicture, reader.size().height(), Qt::KeepAspectRatio));
      m_pictures[QUrl(QString::fromStdString(link))] = reader.read();
    }
    const QByteArrayView html(page.html.data(), qsizetype(page.html.size()));
    // The encoding that the page itself declares, or else UTF-8.
    QStringDecoder decoder(QStringDecoder::encodingForHtml(html).value_or(QStringDecoder::Utf8));
    setHtml(ZR_TakeForeignHtml(decoder.decode(html)));
  }

 private:
  QVariant loadResource(int type, const QUrl& link) override {
    if (type != ImageResource) return QString("");
    if (const QImage picture = m_pictures.value(link); !picture.isNull()) return picture;
    QImage blank(1, 1, QImage::Format_ARGB32);  // for none at all, Qt would look on the disk
    blank.fill(Qt::transparent);
    return blank;
  }

  QHash<QUrl, QImage> m_pictures;
};

}  // namespace

// Builds the page once without pictures, just to learn which it names. Each link gets an entry
// without bytes; these must be filled in before SetPage, which decodes them.
HtmlView::Page::Page(Bytes text) : html(std::move(text)) {
  for (const QTextFormat& format : ForeignDocument(*this, nullptr).allFormats()) {
    if (format.isImageFormat() && pictures.size() < kMostPictures)
      pictures[format.toImageFormat().name().toStdString()];
  }
}

// Null when the widget is of another kind; the methods below then do nothing or return false.
static QTextBrowser* BrowserOf(const CZRNS_Control_Impl& peer) { return qobject_cast<QTextBrowser*>(peer.GetWidget()); }

void HtmlView::OnInit() {
  QTextBrowser* const browser = BrowserOf(m_impl);
  if (!browser) return;
  browser->setOpenExternalLinks(true);
  browser->document()->setDocumentMargin(kMargin);
  // The handlers hold a bare `this`. Once m_alive has gone, they no longer touch the view.
  QObject::connect(browser, &QTextBrowser::historyChanged, browser, [this, alive = std::weak_ptr(m_alive)] {
    if (!alive.expired()) m_OnPage.Fire(*this);
  });
  QObject::connect(browser, &QTextBrowser::anchorClicked, browser,
                   [=, this, alive = std::weak_ptr(m_alive)](QUrl link) {
                     // A link within the page needs only the browser, so it works without asking
                     // whether the view is alive.
                     if (link.toString().startsWith('#'))
                       browser->scrollToAnchor(link.fragment());
                     else if (!alive.expired())
                       m_OnLink.Fire(link.toEncoded().toStdString());
                   });
}

bool HtmlView::Open(const CZR_Path& file) {
  QTextBrowser* const browser = BrowserOf(m_impl);
  if (!browser || !file.FileExists()) return false;
  // The type is given, so Qt does not guess it from the file's name.
  browser->setSource(QUrl::fromLocalFile(QString::fromStdString(file.GetPath())), QTextDocument::HtmlResource);
  return true;
}

void HtmlView::SetPage(const Page& page) {
  QTextBrowser* const browser = BrowserOf(m_impl);
  if (!browser) return;
  // From now on Qt follows no link by itself, not even to the outside: each click arrives at the
  // handler in OnInit, which scrolls or fires m_OnLink.
  browser->setOpenLinks(false);
  // The browser still uses the old document until setDocument, so it is deleted later. The
  // browser's own first document is of another class and is left to Qt.
  if (auto* const before = dynamic_cast<ForeignDocument*>(browser->document())) before->deleteLater();
  auto* const document = new ForeignDocument(page, browser);
  // The margin belongs to the document, so what OnInit has set does not carry over.
  document->setDocumentMargin(kMargin);
  browser->setDocument(document);
}

void HtmlView::GoBack() {
  if (QTextBrowser* const browser = BrowserOf(m_impl)) browser->backward();
}

void HtmlView::GoForward() {
  if (QTextBrowser* const browser = BrowserOf(m_impl)) browser->forward();
}

bool HtmlView::CanGoBack() const { return BrowserOf(m_impl) && BrowserOf(m_impl)->isBackwardAvailable(); }

bool HtmlView::CanGoForward() const { return BrowserOf(m_impl) && BrowserOf(m_impl)->isForwardAvailable(); }
