// A QR code as one outline: its dark modules, without a quiet zone.
#pragma once

#include "generators/Generated.h"

enum class QrKind : int { BizCard, MeCard, VCard, Email, Location, PlainText, Sms, Telephone, Url, Count };

struct CZR_VyrnQRContact {
  CZR_String firstName{}, lastName{}, title{}, company{}, workPhone{}, cellPhone{}, email{};
  CZR_String address{}, city{}, state{}, zip{}, country{}, website{};
};

struct CZR_VyrnQRCodeData {
  QrKind kind = QrKind::Url;
  CZR_VyrnQRContact contact{};   // for cards
  CZR_String first{}, second{};  // for other kinds: address, latitude, text, number or URL; and message or longitude
  double size = 1;               // inches: a code is square

  CZR_String BuildPayload() const;
};

Generated ZR_BuildQrCode(const CZR_VyrnQRCodeData& data);

CZR_String ZR_CodeField(std::string_view typed);  // what fits into a code: at most 511 bytes, in whole characters
