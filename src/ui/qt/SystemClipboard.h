// The system's clipboard, for portable code.
#pragma once

#include <QMimeData>
#include <QPointer>

#include "core/platform/Clipboard.h"

CZR_PathList ZR_GetFiles(const QMimeData& data);  // the files of this machine that were copied or dragged

class SystemClipboard : public ClipboardAccess {
 public:
  SystemClipboard();

  std::vector<CZR_String> GetTypes() const override;
  Bytes Read(std::string_view type) const override;
  CZR_PathList GetFiles() const override;
  bool Write(std::string_view type, std::string_view data) override;

 private:
  QPointer<QMimeData> m_own{};  // what this program has put there; null once something else is there
};
