// Asking and telling the user.
#pragma once

#include "core/Code.h"
#include "core/text/String.h"

// A message box takes one of these sets of buttons, and one icon.
inline constexpr unsigned ZR_MB_OK = 0x1, ZR_MB_OKCANCEL = 0x2, ZR_MB_RETRYCANCEL = 0x4, ZR_MB_YESNO = 0x8,
                          ZR_MB_YESNOCANCEL = 0x10, ZR_MB_SAVEDONTSAVE = 0x20,
                          ZR_MB_RETRYIGNOREABORT = 0x40;  // kOk, kCancel, kNo
inline constexpr unsigned ZR_MB_RETURNCANCELS = 0x80;     // Return means Cancel: the first button may spoil something
inline constexpr unsigned ZR_MB_ICONERROR = 0x100, ZR_MB_ICONWARNING = 0x200, ZR_MB_ICONINFO = 0x400;

struct CZR_MessageBox {
  unsigned flags = 0;                                // ZR_MB_YESNO | ZR_MB_ICONWARNING and so on
  CZR_String title{}, text{}, ok{}, no{}, cancel{};  // an empty button has its usual text
  Code Show() const;                                 // one of Answer
};

namespace Text {
inline constexpr TextId kProduct{10000};  // the usual title
}

// An error, with the arguments of its text.
template <class... Args>
void ZR_MessageBoxById(TextId text, const Args&... args) {
  CZR_MessageBox{.flags = ZR_MB_OK | ZR_MB_ICONERROR,
                 .title = CZR_String(Text::kProduct),
                 .text = ZR_FormatText(CZR_String(text), args...)}
      .Show();
}

// What is good to know, and no error.
template <class... Args>
void ZR_Inform(TextId title, TextId text, const Args&... args) {
  CZR_MessageBox{ZR_MB_OK | ZR_MB_ICONINFO, CZR_String(title), ZR_FormatText(CZR_String(text), args...)}.Show();
}

// Before something is lost. True: the user has said yes.
template <class... Args>
bool ZR_Ask(TextId title, TextId question, const Args&... args) {
  const CZR_String text = ZR_FormatText(CZR_String(question), args...);
  return CZR_MessageBox{ZR_MB_YESNO | ZR_MB_ICONWARNING, CZR_String(title), text}.Show() == Answer::kOk;
}
