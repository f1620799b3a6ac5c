// Pages of plain HTML that come with the program; in the layout a QTextBrowser. Links to other files are followed in
// it, those to the web in the user's browser. Its body is in ui/qt/.
#pragma once

#include <map>

#include "core/Bytes.h"
#include "core/events/Event.h"
#include "ui/controls/Control.h"

class HtmlView : public CZR_Control {
 public:
  // A page that comes from outside. It reaches no file and no address, and shows only the pictures that come with it.
  struct Page {
    explicit Page(Bytes text);  // gives each picture that it names an empty place, up to a limit. Main thread
    Bytes html;
    std::map<CZR_String, Bytes> pictures;  // each by its address in the page
  };

  bool Open(const CZR_Path& file);  // false: there is no such file, and the view keeps its page
  void SetPage(const Page& page);   // links in such a page are not followed: m_OnLink gets them
  void GoBack();
  void GoForward();
  bool CanGoBack() const;
  bool CanGoForward() const;

  TZR_Event<HtmlView&> m_OnPage;  // another page is shown, by a link or by a call
  TZR_Event<const CZR_String&> m_OnLink;

 protected:
  void OnInit() override;

 private:
  std::shared_ptr<bool> m_alive = std::make_shared<bool>();  // the widget outlives the control
};
