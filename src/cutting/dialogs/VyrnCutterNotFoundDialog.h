// Tells that no cutter answers, and what to check for that kind of connection.
#pragma once

#include "ui/Dialog.h"

class CZR_VyrnCutterNotFoundDialog : public CZR_Dialog {
 public:
  // Port: where it was looked for; empty: none was chosen.
  CZR_VyrnCutterNotFoundDialog(bool isEclips, CZR_String port) : m_isEclips(isEclips), m_port(std::move(port)) {}
  void Run(const char* window) { DoModal(window); }

 private:
  void InitControls() override;

  const bool m_isEclips;
  const CZR_String m_port;
  CZR_Control m_message, m_where;
};
