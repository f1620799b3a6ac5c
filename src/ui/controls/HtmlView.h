// Pages of plain HTML that come with the program; in the layout a QTextBrowser. Links to other files are followed in
// it, those to the web in the user's browser. Its body is in ui/qt/.
#pragma once

#include <map>

#include "core/Bytes.h"
#include "core/events/Event.h"
#include "ui/controls/Control.h"

class HtmlView : public CZR_Control {
 public:
  // A page from outside. It reaches no file and no address, and shows only the pictures that come with it.
  struct Page {
    explicit Page(Bytes text);  // with a place for each picture that it names, up to a limit. Main thread
    Bytes html;
    std::map<CZR_String, Bytes> pictures;  // by their links
  };

  bool Open(const CZR_Path& file);  // false: there is none, and the page stays
  void SetPage(const Page& page);   // from then on a link to another page is not followed: m_OnLink is told
  void GoBack();
  void GoForward();
  bool CanGoBack() const;
  bool CanGoForward() const;

  TZR_Event<HtmlView&> m_OnPage;  // another one is shown, whoever asked for it
  TZR_Event<const CZR_String&> m_OnLink;

 protected:
  void OnInit() override;

 private:
  std::shared_ptr<bool> m_alive = std::make_shared<bool>();  // the widget outlives the control
};
