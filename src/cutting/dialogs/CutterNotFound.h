// Tells that no cutter answers, and what to check for that kind of connection.
#pragma once

#include "ui/Dialog.h"

class CZR_VyrnCutterNotFoundDialog : public CZR_Dialog {
 public:
  // Port: where it was looked for; empty: none was chosen.
  CZR_VyrnCutterNotFoundDialog(int family, CZR_String port) : m_family(family), m_port(std::move(port)) {}
  void Run(bool isOnNetwork);

 private:
  void InitControls() override;

  const int m_family;
  const CZR_String m_port;
  CZR_Control m_message, m_where;
};
