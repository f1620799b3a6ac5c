#include <QTextBrowser>

#include "ui/ControlHtmlView.h"

static QTextBrowser* BrowserOf(const CZRNS_Control_Impl& peer) { return qobject_cast<QTextBrowser*>(peer.GetWidget()); }

void CZR_ControlHtmlView::OnInit() {
  QTextBrowser* const browser = BrowserOf(m_impl);
  if (!browser) return;
  browser->setOpenExternalLinks(true);
  browser->document()->setDocumentMargin(10);
  QObject::connect(browser, &QTextBrowser::historyChanged, browser, [this, alive = std::weak_ptr(m_alive)] {
    if (!alive.expired()) m_OnPage.Fire(*this);
  });
  QObject::connect(browser, &QTextBrowser::anchorClicked, browser, [this, alive = std::weak_ptr(m_alive)](QUrl link) {
    if (!alive.expired()) m_OnLink.Fire(link.toEncoded().toStdString());
  });
}

bool CZR_ControlHtmlView::Open(const CZR_Path& file) {
  QTextBrowser* const browser = BrowserOf(m_impl);
  if (!browser || !file.FileExists()) return false;
  browser->setSource(QUrl::fromLocalFile(QString::fromStdString(file.GetPath())), QTextDocument::HtmlResource);
  return true;
}

void CZR_ControlHtmlView::SetHtml(std::string_view html) {
  QTextBrowser* const browser = BrowserOf(m_impl);
  if (!browser) return;
  browser->setOpenLinks(false);
  browser->setHtml(QString::fromUtf8(html.data(), qsizetype(html.size())));
}

void CZR_ControlHtmlView::GoBack() {
  if (QTextBrowser* const browser = BrowserOf(m_impl)) browser->backward();
}

void CZR_ControlHtmlView::GoForward() {
  if (QTextBrowser* const browser = BrowserOf(m_impl)) browser->forward();
}

bool CZR_ControlHtmlView::CanGoBack() const { return BrowserOf(m_impl) && BrowserOf(m_impl)->isBackwardAvailable(); }

bool CZR_ControlHtmlView::CanGoForward() const { return BrowserOf(m_impl) && BrowserOf(m_impl)->isForwardAvailable(); }
